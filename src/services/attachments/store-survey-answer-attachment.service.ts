import { Injectable, inject } from '@angular/core';
import { localToday } from '../../core/dates';
import { environment } from '../../core/environment';
import { eventDay } from '../../core/event-day';
import { SurveyQuestionType } from '../../data/entities/surveys';
import { Visit, VisitStatus } from '../../data/entities/visits';
import type { RuleGroup } from '../../data/sql/rule-query';
import { allOf, is } from '../../data/sql/rules';
import { AccountStoreService } from '../accounts/account-store.service';
import { ModelClassName } from '../common/model-classes';
import { StoreCheckService } from '../visits/store-check.service';
import { SurveyAnswerAttachmentService } from './survey-answer-attachment.service';

/** Answer files of visits under way, from today on; a manager fetches those of a visit that he looks at. */
const DOWNLOADED_ANSWERS = `
  SELECT answer.uuid, event.start, event."end" FROM survey_answers answer
  JOIN survey_questions question ON question.id = answer.survey_question_id AND question.type_id = ?
  JOIN survey_responses response ON response.uuid = answer.survey_response_uuid AND response.respondable_type = ?
  JOIN surveys survey ON survey.id = response.survey_id
    AND survey.sfa_store_types_ids IS NOT NULL
  JOIN visits visit ON visit.id = response.respondable_id AND visit.deleted_at IS NULL AND visit.status_id = ?
  JOIN calendar_events event ON event.eventable_uuid = visit.uuid AND event.deleted_at IS NULL
    AND event.start IS NOT NULL`;

@Injectable({ providedIn: 'root' })
export class StoreSurveyAnswerAttachmentService extends SurveyAnswerAttachmentService {
  override readonly modelStorageKey = 'store-survey-answer-attachment';

  private readonly accountStoreService = inject(AccountStoreService);
  private readonly checks = inject(StoreCheckService);

  override async getLocalRules(): Promise<RuleGroup> {
    return allOf(is('type_id', this.attachmentType));
  }

  override async donwloadWhiteList(): Promise<string[]> {
    const answers: { uuid: string; start: string; end: string | null }[] = await this.connection.query(
      DOWNLOADED_ANSWERS,
      [SurveyQuestionType.ATTACHMENT, ModelClassName.VISIT, VisitStatus.IN_PROGRESS],
    );
    const today = localToday();
    return answers.filter(({ start, end }) => eventDay(start, end) >= today).map(({ uuid }) => uuid);
  }

  /** Brings the answer files of a representative's visit to his manager. */
  async syncOneWayRemoteDataByVisit(visitId: number): Promise<void> {
    const logSection = 'findRemoteDataByVisit';
    const log = (message: string, details = {}) =>
      this.slog('info', { visit_id: visitId, ...details }, message, logSection);
    if (!visitId) return log('Visit does not have an id, it was possibly not synced yet.');

    const manager = await this.getAuthenticatedUserP();
    const visit = await this.databaseService.getRepository(Visit).findOneByOrFail({ id: visitId });
    const sales_rep_id = visit.owner_id!;
    log('Requesting additional data for visit', { sales_rep_id, manager_id: manager?.id });

    const store = await this.accountStoreService.findOneLocalP({ id: visit.account_id });
    const response = store && (await this.checks.findSurvey(visit, store)).response;
    if (!response) return;

    const answers = await this.findAttachmentSurveyAnswersBySurveyResponse(response.uuid);
    const localAttachments = await this.findAllOfType();
    log('Local data retrieved.', { number: localAttachments.length });
    const sinceDate = environment.synchronisation.initialDate;
    const remoteAttachments = await this.findRemoteByUser({ userId: sales_rep_id, sinceDate });
    log('Remote data retrieved. Looping through remote models.');
    const whitelist = answers.map(({ uuid }) => uuid);
    await this.insertRemoteAttachments({ remoteAttachments, localAttachments, whitelist, logSection });
    log('Done with find remote attachments related to visit.');
  }
}
