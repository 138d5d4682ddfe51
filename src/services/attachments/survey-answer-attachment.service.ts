import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { streamOf } from '../../core/streams';
import { SurveyAnswer, SurveyQuestion, SurveyQuestionType } from '../../data/entities/surveys';
import { type Attachment, AttachmentType } from '../../data/entities/tasks';
import type { RuleGroup } from '../../data/sql/rule-query';
import { allOf, among, is } from '../../data/sql/rules';
import type { Row } from '../../sync/remote-resource';
import { AttachmentService } from './attachment.service';

/** Files that answer survey questions. */
@Injectable({ providedIn: 'root' })
export class SurveyAnswerAttachmentService extends AttachmentService {
  override readonly attachmentType = AttachmentType.OTHER;
  override readonly uploadApiRoute = 'surveys';
  override readonly relatedModelEntity = 'Survey';
  override readonly modelStorageKey: string = 'survey-answer-attachment';
  override readonly relatedObjectProperty = 'survey_answer_uuid';

  override async *getRemotePages(since: string): AsyncGenerator<Row[]> {
    const user = await this.getAuthenticatedUserP();
    yield await this.findRemoteByUser({ userId: user!.id!, sinceDate: since });
  }

  /** Every answer file of the user since the date, in one page. */
  findRemoteByUser({ userId, sinceDate }: { userId: number; sinceDate: string }): Promise<Row[]> {
    const url = this.apiUrl(`survey-answers/attachments/${userId}`);
    return this.read(headers => this.httpNative.get(url, { since: sinceDate }, headers));
  }

  /** Only answers to surveys that the device still has go up with a sync. */
  override async getLocalRules(): Promise<RuleGroup> {
    const answers: { uuid: string }[] = await this.connection.query(
      `SELECT answer.uuid FROM survey_answers answer
       JOIN survey_responses response ON response.uuid = answer.survey_response_uuid
       JOIN surveys survey ON survey.id = response.survey_id AND survey.deleted_at IS NULL`,
    );
    const ofAnswers = answers.map(({ uuid }) => uuid);
    return allOf(is('type_id', this.attachmentType), among('related_model_uuid', ofAnswers));
  }

  getSurveyAnswerAttachments(answerUuid: string): Observable<Attachment[]> {
    return streamOf(this.findLocalP({ related_model_uuid: answerUuid, deleted_at: null }));
  }

  findAttachmentSurveyAnswersBySurveyResponse(responseUuid: string): Promise<SurveyAnswer[]> {
    return this.databaseService
      .getRepository(SurveyAnswer)
      .createQueryBuilder('survey_answer')
      .innerJoin(SurveyQuestion, 'survey_question', 'survey_question.id = survey_answer.survey_question_id')
      .where('survey_answer.survey_response_uuid = :responseUuid', { responseUuid })
      .andWhere('survey_question.type_id = :type', { type: SurveyQuestionType.ATTACHMENT })
      .getMany();
  }
}
