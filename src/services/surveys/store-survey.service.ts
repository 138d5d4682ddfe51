import { inject, Injectable } from '@angular/core';
import { parseJson } from '../../core/json';
import type { Account } from '../../data/entities/accounts';
import type { Survey } from '../../data/entities/surveys';
import type { RemoteFindParams } from '../../data/remote-params';
import type { RuleGroup } from '../../data/sql/rule-query';
import { allOf, anyOf, is, live, where } from '../../data/sql/rules';
import { all, changedSince, equal, isIn } from '../../sync/remote-queries';
import type { StoreOptions } from '../../sync/store-from-server';
import { ModelClassName } from '../common/model-classes';
import { SurveyAnswerService } from './survey-answer.service';
import { SurveyResponseService } from './survey-response.service';
import { SurveyService } from './survey.service';

const SECTION = 'sync-one-way-store-survey-data';

/** Questionnaires that every store of certain types is asked at each visit. */
@Injectable({ providedIn: 'root' })
export class StoreSurveyService extends SurveyService {
  override readonly modelStorageKey = 'store-surveys';

  private readonly surveyResponseService = inject(SurveyResponseService);
  private readonly surveyAnswerService = inject(SurveyAnswerService);

  override getMobileApiPath(): string {
    return 'mobile-app/store-surveys';
  }

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    return { query: changedSince(since) };
  }

  override async getLocalRules(): Promise<RuleGroup> {
    return allOf(where('sfa_store_types_ids', 'is not', null));
  }

  /** One that holds for no store any more stays a store survey, for the answers that were given to it. */
  override storeFromServer(rows: object[], options?: StoreOptions): Promise<Survey[]> {
    const holdsNowhere = ({ sfa_store_types_ids: types }: { sfa_store_types_ids?: unknown }) =>
      Array.isArray(types) && !types.length;
    const kept = rows.map(row => (holdsNowhere(row) ? { ...row, sfa_store_types_ids: '[]' } : row));
    return super.storeFromServer(kept, options);
  }

  override async findLocalSurveysP(): Promise<Survey[]> {
    return this.findLocalWhereP(allOf(live(), await this.getLocalRules()));
  }

  /** Of several for one store type the newest holds. */
  async findOneByAccount({ store_type_id }: Pick<Account, 'store_type_id'>): Promise<Survey | null> {
    if (!store_type_id) return null;
    const inUse = allOf(live(), anyOf(is('active', null), where('active', '!=', 0)), await this.getLocalRules());
    const surveys = await this.findLocalWhereP({ ...inUse, orderBy: { sort: 'created_at', order: 'DESC' } });
    const isFor = (survey: Survey) =>
      parseJson<(number | string)[]>(survey.sfa_store_types_ids, []).map(Number).includes(Number(store_type_id));
    return surveys.find(isFor) ?? null;
  }

  /** Replaced surveys stay on the device for the answers that were given to them, but nobody is asked them any more. */
  async hideReplaced(): Promise<void> {
    await this.removeRemoteDeletedLocalData(await this.getLocalRules());
  }

  /** Managers read what a colleague answered during one visit, to whichever survey that was. */
  async syncOneWayStoreSurveyData(visitId: number): Promise<void> {
    const log = (message: string, details = {}) =>
      this.slog('info', { visit_id: visitId, ...details }, message, SECTION);

    log('Retrieving remote survey responses.');
    const responses = await this.surveyResponseService.findRemoteP({
      query: all(equal('respondable_id', 'integer', visitId), equal('respondable_type', 'text', ModelClassName.VISIT)),
    });
    if (!responses.length) return;
    log('Remote survey responses retrieved, going to insert them local.', { number: responses.length });
    await this.surveyResponseService.storeFromServer(responses);

    log('Retrieving remote survey answers');
    const answers = await this.surveyAnswerService.findRemoteP({
      query: all(
        isIn(
          'survey_response_id',
          'integer',
          responses.map(({ id }) => id),
        ),
      ),
    });
    log('Remote survey answers retrieved, going to insert them local.', { number: answers.length });
    await this.surveyAnswerService.storeFromServer(answers);
  }
}
