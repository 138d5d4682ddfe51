/*
 * Uploads survey responses and answers, and sees to it that an answer made of files names them as
 * the server knows them. A response goes up first and, on request, its changed answers follow
 * through the same method that serves single answers. That method rewrites the names just before
 * sending, and `nameMissingFiles` runs it again for an answer that went up too early.
 */
import { Injectable, inject } from '@angular/core';
import { LoggerService } from '../../core/logger.service';
import { type SurveyAnswer, SurveyQuestionType, type SurveyResponse } from '../../data/entities/surveys';
import { namesOfFiles } from '../../services/surveys/answer-files';
import { SurveyAnswerService } from '../../services/surveys/survey-answer.service';
import { SurveyQuestionService } from '../../services/surveys/survey-question.service';
import { SurveyResponseService } from '../../services/surveys/survey-response.service';
import { SyncType } from '../sync-info';
import type { SingleEntitySyncOptions } from './single-entity-options';

interface ResponseOptions extends SingleEntitySyncOptions {
  syncAnswers?: boolean;
}

@Injectable({ providedIn: 'root' })
export class SurveyUploadService {
  private readonly logger = inject(LoggerService);
  private readonly responseService = inject(SurveyResponseService);
  private readonly answerService = inject(SurveyAnswerService);
  private readonly questionService = inject(SurveyQuestionService);

  async singleEntitySyncSurveyResponse(response: SurveyResponse, options: ResponseOptions = {}): Promise<void> {
    await this.responseService.singleEntitySync(response, options);
    if (!options.syncAnswers) return;
    const answers = await this.answerService.getSurveyAnswersBySurveyResponseUuidP(response.uuid);
    // One after another; the first failure ends the loop and leaves the rest unsent.
    for (const answer of answers) if (answer.needsSync()) await this.singleEntitySyncSurveyAnswer(answer, options);
  }

  /** An answer that went up before one of its files could not name it on the server. */
  async nameMissingFiles(answerUuid: string): Promise<void> {
    const answer = await this.answerService.findOneLocalP({ uuid: answerUuid, deleted_at: null });
    // `null` in the text marks a file that had no name on the server yet; without it nothing is
    // sent again.
    if (answer?.answer?.includes('null')) await this.singleEntitySyncSurveyAnswer(answer);
  }

  /** Sent also when it counts as synced: its files may have got their names on the server since. */
  async singleEntitySyncSurveyAnswer(answer: SurveyAnswer, options: SingleEntitySyncOptions = {}): Promise<void> {
    // A deletion needs no file names, so it leaves before the question is looked up.
    if (answer.deleted_at) return void (await this.answerService.singleEntitySync(answer, options));
    const { uuid, survey_question_id: id } = answer;
    const question = id ? await this.questionService.findOneLocalP({ id }) : null;
    if (question?.type_id === SurveyQuestionType.ATTACHMENT) {
      // Set on the object as well as in the row: the object is what goes to the server below, and
      // the row keeps the same names on the device.
      answer.answer = namesOfFiles(answer.answer, await this.answerService.findFiles([uuid]));
      await this.answerService.updateLocal(uuid, { answer: answer.answer });
    }
    await this.answerService.syncToRemoteP(uuid, answer);
    // Reached after the server took the answer, as a failure above rejects; the log is not waited
    // for.
    const details = { section: SyncType.SINGLE_ENTITY, modelClass: 'SurveyAnswer', uuid, sync_id: options.syncId };
    void this.logger.info(details, 'Remote saved the Survey Answer');
  }
}
