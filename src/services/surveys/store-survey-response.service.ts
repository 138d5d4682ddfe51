import { inject, Injectable } from '@angular/core';
import { Visit, VisitStatus } from '../../data/entities/visits';
import type { RemoteRuleQuery } from '../../data/remote-params';
import { all, any, equal, isIn } from '../../sync/remote-queries';
import { ModelClassName } from '../common/model-classes';
import { StoreSurveyService } from './store-survey.service';
import { SurveyResponseService } from './survey-response.service';

@Injectable({ providedIn: 'root' })
export class StoreSurveyResponseService extends SurveyResponseService {
  override readonly modelStorageKey = 'store-survey-responses';
  protected override readonly surveyService = inject(StoreSurveyService);

  /** Visits under way may have been answered on another device, to a survey that was replaced before it came to this one. */
  protected override async isWanted(): Promise<RemoteRuleQuery> {
    const visits = this.databaseService.getRepository(Visit);
    const open = await visits.findBy({ status_id: VisitStatus.IN_PROGRESS });
    const ofVisits = isIn(
      'respondable_id',
      'integer',
      open.flatMap(({ id }) => id ?? []),
    );
    return any(await super.isWanted(), all(equal('respondable_type', 'text', ModelClassName.VISIT), ofVisits));
  }

  /** Also of surveys that were replaced since. */
  protected override async surveyIds(): Promise<(number | null)[]> {
    const surveys = await this.surveyService.findLocalWhereP(await this.surveyService.getLocalRules());
    return surveys.map(({ id }) => id);
  }
}
