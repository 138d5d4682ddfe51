import { Injectable } from '@angular/core';
import { PaintSysPaintSysFilterOpt } from '../../../data/entities/catalog';
import { RemoteModelService } from '../../../sync/remote-model.service';

@Injectable({ providedIn: 'root' })
export class PsPsFilterOptionService extends RemoteModelService<PaintSysPaintSysFilterOpt> {
  readonly modelType = PaintSysPaintSysFilterOpt;
  readonly tableAlias = 'paint_sys_paint_sys_filter_opt';
  readonly modelApiPath = 'paint-sys-paint-sys-filter-opt';
  override readonly modelStorageKey = 'paint-sys-paint-sys-filter-opt';
}
