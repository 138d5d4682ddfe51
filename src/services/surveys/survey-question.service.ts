import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { streamOf } from '../../core/streams';
import { SurveyAnswer, SurveyQuestion } from '../../data/entities/surveys';
import { asList, type OneOrMany, type Writable } from '../../data/local-model.service';
import type { RemoteFindParams } from '../../data/remote-params';
import { allOf, among, is, live } from '../../data/sql/rules';
import { findGone } from '../../sync/deletion-check';
import { RemoteModelService } from '../../sync/remote-model.service';
import { findDependants, removeRows } from '../common/cascade';
import { related } from '../common/joins';
import { SurveyService } from './survey.service';

@Injectable({ providedIn: 'root' })
export class SurveyQuestionService extends RemoteModelService<SurveyQuestion> {
  readonly modelType = SurveyQuestion;
  readonly tableAlias = 'survey_question';
  readonly modelApiPath = 'survey-questions';
  override readonly modelStorageKey: string = 'survey-questions';

  protected readonly surveyService: SurveyService = inject(SurveyService);

  override async getRemoteParams(since: string): Promise<RemoteFindParams[]> {
    const surveys = await this.surveyService.findLocalSurveysP();
    const ids = surveys.map(({ id }) => id);
    return this.paramsBelow('survey_id', 'string', ids, since);
  }

  getSurveyQuestionBySurveyId(survey_id: number): Observable<SurveyQuestion[]> {
    return streamOf(this.findLocalP({ survey_id }));
  }

  /** In the order of the questionnaire; questions without a section come first. */
  findSurveyQuestions(surveyId: number): Promise<SurveyQuestion[]> {
    return this.findLocalWhereP(
      { ...allOf(is('survey_id', surveyId), live()), orderBy: { sort: 'section.sort_order, sort_order' } },
      [related('survey_sections', 'section', 'survey_section_id')],
    );
  }

  /** Nobody is asked any more what the office has taken out of a survey. Those of replaced surveys stay, for their answers. */
  async hideRemoved(): Promise<void> {
    const surveys = await this.surveyService.findLocalSurveysP();
    const deleted = await findGone(this.surveyService, surveys);
    const ids = surveys.filter(survey => !deleted.includes(survey)).map(({ id }) => id);
    await this.removeRemoteDeletedLocalData(allOf(among('survey_id', ids)));
  }

  /** The answers mean nothing without their question. */
  override async deleteLocalP(
    data: OneOrMany<Writable<SurveyQuestion>>,
  ): Promise<OneOrMany<SurveyQuestion> | undefined> {
    const answers = { type: SurveyAnswer, column: 'survey_question_id', values: asList(data).map(({ id }) => id) };
    const rows = await findDependants(this.databaseService, answers);
    this.slog('debug', { number: rows.length }, 'Preparing to delete survey question and its relations', 'delete');
    const [deleted] = await Promise.all([
      super.deleteLocalP(data),
      removeRows(this.databaseService, SurveyAnswer, rows),
    ]);
    return deleted;
  }
}
