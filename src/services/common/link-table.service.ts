import { asList, LocalModelService, type OneOrMany, type Writable } from '../../data/local-model.service';
import { missingPairs } from './missing-pairs';

/** A table of pairs of server ids that exists only on the device. Each pair is stored once and never changed. */
export abstract class LinkTableService<T extends object> extends LocalModelService<T> {
  abstract readonly linkColumns: [keyof T & string, keyof T & string];

  /** Answers the stored row of one pair; of a list, the rows that were new. */
  override async upsertLocalP<D extends OneOrMany<Writable<T>>>(data: D): Promise<D extends unknown[] ? T[] : T> {
    const pairs = asList<Writable<T>>(data) as T[];
    const missing = await missingPairs(this.databaseService, this.modelType, this.linkColumns, pairs);
    const added = await super.upsertLocalP(missing as Writable<T>[]);
    if (Array.isArray(data)) return added as never;
    return (await this.findOneLocalP(
      Object.fromEntries(this.linkColumns.map(name => [name, pairs[0][name]])),
    )) as never;
  }
}
