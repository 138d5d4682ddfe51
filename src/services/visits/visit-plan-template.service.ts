import { Injectable } from '@angular/core';
import { toJsonText } from '../../core/json';
import { VisitPlanTemplate } from '../../data/entities/visits';
import { RemoteModelService } from '../../sync/remote-model.service';
import type { Row } from '../../sync/remote-resource';

/** Which accounts to visit on which weekday: visit plans are filled from them. */
@Injectable({ providedIn: 'root' })
export class VisitPlanTemplateService extends RemoteModelService<VisitPlanTemplate> {
  readonly modelType = VisitPlanTemplate;
  readonly tableAlias = 'visit_plan_template';
  readonly modelApiPath = 'visit-plan-templates';
  override readonly modelStorageKey = 'visit-plan-templates';

  /** The server sends the weekdays as a list; the device keeps their text. */
  override adaptRemoteRows(rows: Row[]): Row[] {
    return rows.map(row => (row['details'] ? { ...row, details: toJsonText(row['details']) } : row));
  }
}
