import { inject, Injectable } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { environment } from '../../core/environment';
import { streamOf } from '../../core/streams';
import { SurveyAnswer, SurveyQuestionType } from '../../data/entities/surveys';
import { Attachment } from '../../data/entities/tasks';
import { asList, type OneOrMany, type Writable } from '../../data/local-model.service';
import { type Companion, writeColumns } from '../../data/record-writer';
import type { RemoteFindParams } from '../../data/remote-params';
import { nextStamp } from '../../data/row-stamps';
import type { RuleGroup, RuleOperator } from '../../data/sql/rule-query';
import { allOf, among, anyOf, is, live, where } from '../../data/sql/rules';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, changedSince, isIn } from '../../sync/remote-queries';
import type { Row } from '../../sync/remote-resource';
import { related } from '../common/joins';
import { mergeAnswers, type MergedAnswers } from './answer-merge';
import { SurveyQuestionService } from './survey-question.service';
import { namesOfFiles } from './answer-files';
import { SurveyResponseService } from './survey-response.service';

type Answer = Writable<SurveyAnswer>;

const question = related('survey_questions', 'survey_question', 'survey_question_id');

@Injectable({ providedIn: 'root' })
export class SurveyAnswerService extends RemoteModelService<SurveyAnswer> {
  readonly modelType = SurveyAnswer;
  readonly tableAlias = 'survey_answer';
  readonly modelApiPath = 'survey-answers';
  override readonly modelStorageKey: string = 'survey-answers';

  protected readonly surveyResponseService: SurveyResponseService = inject(SurveyResponseService);
  /** How the store types of a survey must compare with nothing for its files to be looked after here. */
  protected readonly storeTypes: RuleOperator = '=';
  private readonly surveyQuestionService = inject(SurveyQuestionService);

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    return { query: all(isIn('survey_response_uuid', 'string', await this.responseUuids()), changedSince(since)) };
  }

  override async getLocalRules(): Promise<RuleGroup> {
    const value = await this.responseUuids();
    return allOf(among('survey_response_uuid', value));
  }

  // Reading

  getSurveyAnswersBySurveyResponseUuidP(uuid: string): Promise<SurveyAnswer[]> {
    return this.findLocalP({ survey_response_uuid: uuid, deleted_at: null }, [question]);
  }

  findLocalOneSurveyAnswer({ survey_response_uuid, survey_question_id }: Answer): Observable<SurveyAnswer | null> {
    return streamOf(this.findOneLocalP({ survey_response_uuid, survey_question_id }));
  }

  // Storing

  upsertLocalSurveyAnswer(answer: Answer): Observable<SurveyAnswer> {
    return streamOf(this.storeAndLog(answer));
  }

  override async upsertLocalP<D extends OneOrMany<Answer>>(
    data: D,
    companion?: Companion<SurveyAnswer>,
  ): Promise<D extends unknown[] ? SurveyAnswer[] : SurveyAnswer> {
    const responses = [...new Set(asList(data).map(answer => answer.survey_response_uuid))];
    const stored = await this.findLocalWhereP(allOf(among('survey_response_uuid', responses)));
    const { answers, replaced } = mergeAnswers(asList(data), stored);
    const saved = await super.upsertLocalP(answers, companion);
    if (replaced.length) await this.removeReplaced(replaced);
    return (Array.isArray(data) ? saved : saved[0]) as D extends unknown[] ? SurveyAnswer[] : SurveyAnswer;
  }

  /** The files of an answer follow it to its new uuid. */
  private async removeReplaced(replaced: MergedAnswers['replaced']): Promise<void> {
    const files = this.databaseService.getRepository(Attachment);
    for (const { uuid, by } of replaced) {
      await files.update({ related_model_uuid: uuid }, { related_model_uuid: by });
    }
    await this.deleteLocalP(replaced);
  }

  // Sending

  override async insertRemoteP(answer: Answer): Promise<Row> {
    return super.insertRemoteP(await this.parseAnswerP(answer));
  }

  override async updateRemoteP(uuid: string, answer: Answer): Promise<Row> {
    return super.updateRemoteP(uuid, await this.parseAnswerP(answer));
  }

  /** The server takes the choices of a multiple choice as a list. */
  private async parseAnswerP(answer: Answer): Promise<object> {
    const id = answer.survey_question_id ?? null;
    const asked = id && (await this.surveyQuestionService.findOneLocalP({ id }));
    if (!asked) throw new Error(`The question ${id} of answer ${answer.uuid} is not on this device.`);
    if (asked.type_id !== SurveyQuestionType.MULTIPLE_CHOICE_DROPDOWN) return answer;
    return { ...answer, answer: typeof answer.answer === 'string' ? JSON.parse(answer.answer) : answer.answer };
  }

  // Answers that consist of files

  /** Those changed since the date, those whose files were, and those sent before a file of theirs had its name. */
  getAllSurveyAttachAnswers(since: string): Observable<SurveyAnswer[]> {
    return streamOf(this.findAttachAnswers(since));
  }

  private async findAttachAnswers(since: string): Promise<SurveyAnswer[]> {
    const files: { uuid: string }[] = await this.connection.query(
      'SELECT DISTINCT related_model_uuid AS uuid FROM attachments WHERE updated_at >= ? OR deleted_at >= ?',
      [since, since],
    );
    const isChanged = anyOf(
      where('created_at', '>=', since),
      where('updated_at', '>=', since),
      where('answer', 'like', '%null%'),
      among(
        'uuid',
        files.map(({ uuid }) => uuid),
      ),
    );
    const rules: RuleGroup['rules'] = [
      live(),
      is('survey_question.type_id', SurveyQuestionType.ATTACHMENT),
      where('survey.sfa_store_types_ids', this.storeTypes, null),
      isChanged,
    ];
    return this.findLocalWhereP(allOf(...rules), [
      question,
      {
        table: 'survey_responses',
        alias: 'survey_response',
        property: 'uuid',
        joinProperty: 'survey_response_uuid',
      },
      related('surveys', 'survey', 'survey_response.survey_id'),
    ]);
  }

  getSurveyAnswerAttachments(uuid: string): Observable<Attachment[]> {
    return streamOf(this.findFiles([uuid]));
  }

  /** Such an answer names its files as the server does, so it changes once they are uploaded. */
  async checkForSurveyAnswerAttachmentUpdatesP(): Promise<SurveyAnswer[]> {
    const since = (await this.getLatestSyncDateP()) ?? environment.synchronisation.initialDate;
    const answers = await firstValueFrom(this.getAllSurveyAttachAnswers(since));
    const files = Map.groupBy(await this.findFiles(answers.map(({ uuid }) => uuid)), file => file.related_model_uuid);
    const textOf = ({ uuid, answer }: SurveyAnswer) => namesOfFiles(answer, files.get(uuid) ?? []);
    const changed = answers.filter(answer => answer.answer !== textOf(answer));
    // No edit of the user: a later change on the server goes before it.
    const stamped = changed.map(answer => ({
      uuid: answer.uuid,
      answer: textOf(answer),
      updated_at: nextStamp(answer.updated_at ?? '', answer),
    }));
    await writeColumns(this.connection, SurveyAnswer, stamped);
    return answers;
  }

  /** Deleted ones too. */
  findFiles(answerUuids: string[]): Promise<Attachment[]> {
    return this.databaseService
      .getRepository(Attachment)
      .createQueryBuilder('file')
      .where('file.related_model_uuid IN (SELECT value FROM json_each(:uuids))', {
        uuids: JSON.stringify(answerUuids),
      })
      .getMany();
  }

  private async responseUuids(): Promise<string[]> {
    return (await this.surveyResponseService.findLocalSurveyResponsesP()).map(({ uuid }) => uuid);
  }
}
