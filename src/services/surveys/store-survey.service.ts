import { inject, Injectable } from '@angular/core';
import { parseJson } from '../../core/json';
import { Account } from '../../data/entities/accounts';
import type { Survey } from '../../data/entities/surveys';
import { Visit } from '../../data/entities/visits';
import type { RemoteFindParams } from '../../data/remote-params';
import type { RuleGroup } from '../../data/sql/rule-query';
import { allOf, live, where } from '../../data/sql/rules';
import { all, changedSince, equal } from '../../sync/remote-queries';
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

  override async findLocalSurveysP(): Promise<Survey[]> {
    return this.findLocalWhereP(allOf(live(), await this.getLocalRules()));
  }

  async findOneByAccount({ store_type_id }: Pick<Account, 'store_type_id'>): Promise<Survey | null> {
    if (!store_type_id) return null;
    const surveys = await this.findLocalWhereP(await this.getLocalRules());
    const isFor = (survey: Survey) =>
      parseJson<(number | string)[]>(survey.sfa_store_types_ids, []).map(Number).includes(Number(store_type_id));
    return surveys.find(isFor) ?? null;
  }

  /** Managers read what a colleague answered during one visit. */
  async syncOneWayStoreSurveyData(visitId: number): Promise<void> {
    const visit = await this.databaseService.getRepository(Visit).findOneByOrFail({ id: visitId });
    const account = await this.databaseService.getRepository(Account).findOneByOrFail({ id: visit.account_id! });
    const survey = await this.findOneByAccount(account);
    if (!survey) throw new Error(`No store survey is known for the store type of account ${account.id}.`);
    const details = { visit_id: visitId, account_id: account.id, survey_id: survey.id };
    const log = (message: string, more = {}) => this.slog('info', { ...details, ...more }, message, SECTION);

    log('Retrieving remote survey response.');
    const [response] = await this.surveyResponseService.findRemoteP({
      query: all(
        equal('survey_id', 'integer', survey.id),
        equal('respondable_id', 'integer', visitId),
        equal('respondable_type', 'text', ModelClassName.VISIT),
      ),
    });
    if (!response) return;
    log('Remote survey response retrieved, going to insert it local.', { survey_reponse_id: response['id'] });
    await this.surveyResponseService.storeFromServer([response]);

    log('Retrieving remote survey answers');
    const answers = await this.surveyAnswerService.findRemoteP({
      query: all(equal('survey_response_id', 'integer', response['id'])),
    });
    log('Remote survey answers retrieved, going to insert them local.', { number: answers.length });
    await this.surveyAnswerService.storeFromServer(answers);
  }
}
