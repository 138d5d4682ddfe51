import { addressBelow } from '../../core/address';
import type { HttpNativeService } from '../../core/http-native.service';
import type { BaseModel } from '../../data/base.model';
import { writeColumns } from '../../data/record-writer';
import type { RemoteModelService } from '../../sync/remote-model.service';
import type { Row } from '../../sync/remote-resource';

export interface ActionAnswer<T> {
  /** The record as the server has it after the action. */
  row: Row;
  /** Stores it with the flags that asked for the action cleared. */
  store(cleared: Partial<T>): Promise<T | null>;
}

/** The record as stored, without what only the server decides. */
export const columnsToSend = <T extends BaseModel>(service: RemoteModelService<T>, record: T): object =>
  Object.fromEntries(
    service
      .getTableColumns()
      .filter(name => !service.neverUploaded.includes(name))
      .map(name => [name, record[name as keyof T]]),
  );

/** Asks the server to act on one record; an answer without a body gives null. */
export async function requestAction<T extends BaseModel>(
  http: HttpNativeService,
  service: RemoteModelService<T>,
  { uuid, action, body }: { uuid: string; action: string; body: object },
): Promise<ActionAnswer<T> | null> {
  const { headers } = await service.getRequestOptionsHeaderObject();
  const seen = await service.readStored([{ uuid }]);
  const { data } = await http.put(addressBelow(service.getEndpointUrl(), uuid, action), body, headers);
  if (!data) return null;
  const row: Row = JSON.parse(data).data;
  return {
    row,
    async store(cleared) {
      await service.storeFromServer([{ ...row, ...cleared }], { guarded: false, seen });
      // A record edited meanwhile keeps the edit, but the action is done and must not be asked for again.
      const settled = { uuid, ...cleared, approval_status_id: row['approval_status_id'] };
      await writeColumns(service.getEntityManager().connection, service.modelType, [settled]);
      return service.findOneLocalP({ uuid });
    },
  };
}
