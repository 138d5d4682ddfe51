import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { streamOf } from '../../core/streams';
import { VisitSurvey } from '../../data/entities/visits';
import { related } from '../common/joins';
import { LinkTableService } from '../common/link-table.service';

/** Which surveys belong to a visit. */
@Injectable({ providedIn: 'root' })
export class VisitSurveyService extends LinkTableService<VisitSurvey> {
  readonly modelType = VisitSurvey;
  readonly tableAlias = 'visit_survey';
  readonly linkColumns: ['visit_id', 'survey_id'] = ['visit_id', 'survey_id'];

  getSurveysByVisit(visitId: number | null): Observable<VisitSurvey[]> {
    return streamOf(this.findLocalP({ visit_id: visitId }, [related('surveys', 'survey', 'survey_id')]));
  }
}
