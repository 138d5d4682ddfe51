import { Injectable } from '@angular/core';
import { PaintingSystemFilter } from '../../../data/entities/catalog';
import { RemoteModelService } from '../../../sync/remote-model.service';

@Injectable({ providedIn: 'root' })
export class PaintingSystemFilterService extends RemoteModelService<PaintingSystemFilter> {
  readonly modelType = PaintingSystemFilter;
  readonly tableAlias = 'painting_system_filter';
  readonly modelApiPath = 'painting-system-filters';
  override readonly modelStorageKey = 'painting-system-filters';
}
