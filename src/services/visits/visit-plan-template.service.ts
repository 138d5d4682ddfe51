import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { toJsonText } from '../../core/json';
import { VisitPlanTemplate } from '../../data/entities/visits';
import type { OneOrMany, Writable } from '../../data/local-model.service';
import { RemoteModelService } from '../../sync/remote-model.service';

/** The server sends the weekdays as a list; the device keeps their text. */
const withDetailsText = (template: Writable<VisitPlanTemplate>): Writable<VisitPlanTemplate> =>
  template.details ? { ...template, details: toJsonText(template.details) } : template;

/** Which accounts to visit on which weekday: visit plans are filled from them. */
@Injectable({ providedIn: 'root' })
export class VisitPlanTemplateService extends RemoteModelService<VisitPlanTemplate> {
  readonly modelType = VisitPlanTemplate;
  readonly tableAlias = 'visit_plan_template';
  readonly modelApiPath = 'visit-plan-templates';
  override readonly modelStorageKey = 'visit-plan-templates';

  override upsertLocal(data: OneOrMany<Writable<VisitPlanTemplate>>): Observable<OneOrMany<VisitPlanTemplate>> {
    return super.upsertLocal(Array.isArray(data) ? data.map(withDetailsText) : withDetailsText(data));
  }
}
