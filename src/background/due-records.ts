import { Injectable, Injector, inject, type ProviderToken } from '@angular/core';
import { environment } from '../core/environment';
import type { BaseModel } from '../data/base.model';
import { DatabaseService } from '../data/database.service';
import { DUE, isDue, isHidden } from '../data/row-stamps';
import { quote } from '../data/sql/identifiers';
import { RemoteModelService } from '../sync/remote-model.service';
import { crmGroups } from './crm-sync-steps';

export type UploadingService = RemoteModelService<BaseModel>;

/** What goes both ways for anybody goes up for everybody; parents come first. */
export const uploadingServices: ProviderToken<unknown>[] = [
  ...new Set(crmGroups.flatMap(({ steps }) => steps.filter(step => step.uploads).map(({ service }) => service))),
];

/** The changes that the server has not seen. */
@Injectable({ providedIn: 'root' })
export class DueRecords {
  private readonly injector = inject(Injector);
  private readonly databaseService = inject(DatabaseService);

  /** By the service that sends them. Only tables that hold something due are asked by its own, dearer rules. */
  async find(): Promise<Map<UploadingService, BaseModel[]>> {
    const services = uploadingServices
      .map(token => this.injector.get(token))
      .filter(service => service instanceof RemoteModelService);
    const parts = [...new Set(services.map(service => service.getTableName()))].map(
      name => `SELECT '${name}' AS name WHERE EXISTS (SELECT 1 FROM ${quote(name)} WHERE ${DUE} = 1)`,
    );
    const found: { name: string }[] = await this.databaseService.getConnection().query(parts.join(' UNION ALL '));
    const due = new Map<UploadingService, BaseModel[]>();
    for (const service of services.filter(each => found.some(({ name }) => name === each.getTableName()))) {
      const changed = await service.getLocalDataP(environment.synchronisation.initialDate);
      due.set(
        service,
        changed.filter(row => isDue(row) && !isHidden(row)),
      );
    }
    return due;
  }
}
