import { firstValueFrom } from 'rxjs';
import { utcNow } from '../../core/dates';
import { demoData } from '../../../backend/testing';
import type { DemoData } from '../../../backend/demo/types';
import {
  Survey,
  SurveyAnswer,
  SurveyQuestion,
  SurveyQuestionType,
  SurveyResponse,
  SurveySection,
} from '../../data/entities/surveys';
import { Attachment } from '../../data/entities/tasks';
import { Visit, VisitSurvey } from '../../data/entities/visits';
import { DatabaseService } from '../../data/database.service';
import { ModelClassName } from '../common/model-classes';
import { storeServerRows } from '../common/server-rows';
import { startSignedIn } from '../testing';
import { SurveyAnswerAttachmentService } from '../attachments/survey-answer-attachment.service';
import { MySurveyService } from './my-survey.service';
import { StoreSurveyAnswerService } from './store-survey-answer.service';
import { StoreSurveyService } from './store-survey.service';
import { SurveyAnswerService } from './survey-answer.service';
import { SurveyQuestionService } from './survey-question.service';
import { SurveyResponseService } from './survey-response.service';
import { SurveyService } from './survey.service';

const PAST = '2024-05-01 10:00:00';
const stamped = (uuid: string, id: number, values: object = {}) => ({
  uuid,
  id,
  owner_id: 1,
  created_at: PAST,
  updated_at: PAST,
  ...values,
});
const aQuestion = (uuid: string, id: number, values: object = {}) =>
  stamped(uuid, id, {
    survey_id: 1,
    question: 'How?',
    question_meta: '{}',
    type_id: 650001,
    required_id: 1,
    ...values,
  });
const response = (uuid: string, id: number, survey_id: number, visit: number) =>
  stamped(uuid, id, { survey_id, respondable_id: visit, respondable_type: ModelClassName.VISIT, complete: 0 });

const start = async (resources: DemoData['resources'] = {}) => {
  const engine = await startSignedIn(demoData(resources));
  await engine.openDatabase('ann');
  const database = engine.get(DatabaseService);
  const put = (type: Parameters<typeof storeServerRows>[1], ...rows: object[]) => storeServerRows(database, type, rows);
  const sent = () => engine.backend.switches.requests.filter(({ method }) => method === 'PATCH');
  return { ...engine, database, put, sent };
};

test('a survey of two visits comes once, linked to both, also when it comes again', async () => {
  const { get, put, database, backend } = await start({
    visits: [stamped('visit-1', 1), stamped('visit-2', 2), stamped('visit-3', 3)],
    surveys: [stamped('survey-1', 1, { title: 'Shelf' }), stamped('survey-2', 2)],
    'visit-surveys': [1, 2].map(visit => stamped(`link-${visit}`, visit, { visit_id: visit, survey_id: 1 })),
  });
  await put(Visit, stamped('visit-1', 1), stamped('visit-2', 2));
  const surveys = get(SurveyService);
  for (let round = 0; round < 2; round++) {
    await surveys.removeLatestSyncDate();
    await surveys.synchroniseOneWayP();
    expect(await surveys.findLocalP()).toMatchObject([{ id: 1, title: 'Shelf' }]);
    const links = await database.getRepository(VisitSurvey).find({ order: { visit_id: 'ASC' } });
    expect(links).toMatchObject([
      { visit_id: 1, survey_id: 1 },
      { visit_id: 2, survey_id: 1 },
    ]);
  }
  await backend.close();
});

test('a store finds the newest survey of its own type that is in use', async () => {
  const { get, put, backend } = await start();
  const types = [[112, 7], [12], [12], null];
  await put(Survey, ...types.map((ids, at) => stamped(`survey-${at}`, at + 1, { sfa_store_types_ids: ids })));
  const later = (hour: number) => ({ sfa_store_types_ids: [12], created_at: `2024-05-01 ${hour}:00:00` });
  await put(
    Survey,
    stamped('newest', 9, later(11)),
    stamped('closed', 10, { ...later(12), active: 0 }),
    stamped('deleted', 11, { ...later(13), deleted_at: PAST }),
  );
  const surveys = get(StoreSurveyService);
  expect(await surveys.findOneByAccount({ store_type_id: 12 })).toMatchObject({ id: 9 });
  expect(await surveys.findOneByAccount({ store_type_id: 7 })).toMatchObject({ id: 1 });
  expect(await surveys.findOneByAccount({ store_type_id: 1 })).toBeNull();
  expect(await surveys.findOneByAccount({ store_type_id: null })).toBeNull();
  expect((await surveys.findLocalSurveysP()).map(({ id }) => id)).toEqual([1, 2, 3, 9, 10]);
  await backend.close();
});

test('questions come in the order of the questionnaire and take their answers with them', async () => {
  const { get, put, backend } = await start();
  const questions = get(SurveyQuestionService);
  await put(SurveySection, stamped('s1', 1, { sort_order: 2 }), stamped('s2', 2, { sort_order: 1, name: 'Front' }));
  await put(
    SurveyQuestion,
    aQuestion('q1', 1, { survey_section_id: 1, sort_order: 1 }),
    aQuestion('q2', 2, { survey_section_id: 2, sort_order: 12 }),
    aQuestion('q3', 3, { survey_section_id: 2, sort_order: 3 }),
    aQuestion('q4', 4, { survey_section_id: null, sort_order: 9 }),
    aQuestion('q5', 5, { survey_id: 2 }),
  );
  await put(
    SurveyAnswer,
    stamped('a1', 1, { survey_question_id: 1, survey_response_uuid: 'x' }),
    stamped('a2', 2, { survey_question_id: 1, survey_response_uuid: 'y' }),
    stamped('a3', 3, { survey_question_id: 2, survey_response_uuid: 'x' }),
  );
  const found = await questions.findSurveyQuestions(1);
  expect(found.map(({ id }) => id)).toEqual([4, 3, 2, 1]);
  expect(found[1]).toMatchObject({ section_name: 'Front' });
  await questions.deleteLocalP(found[3]);
  expect((await get(SurveyAnswerService).findLocalP()).map(({ uuid }) => uuid)).toEqual(['a3']);
  await backend.close();
});

test('answers go up as the server wants them and come back to their own rows', async () => {
  const { get, put, sent, backend } = await start();
  await put(Survey, stamped('survey', 1));
  await put(SurveyResponse, response('response', 1, 1, 5));
  await put(
    SurveyQuestion,
    aQuestion('q1', 1, { type_id: SurveyQuestionType.MULTIPLE_CHOICE_DROPDOWN }),
    aQuestion('q2', 2),
  );
  const answers = get(SurveyAnswerService);
  const of = (survey_question_id: number, answer: string) => ({
    survey_response_uuid: 'response',
    survey_question_id,
    answer,
  });
  await answers.storeAndLog([of(1, '["1","3"]'), of(2, '["free text"]')]);
  await answers.synchroniseP();
  expect(sent().map(({ body }) => (body as SurveyAnswer).answer)).toEqual([['1', '3'], '["free text"]']);
  expect((await answers.findLocalP()).map(row => [row.answer, row.needsSync()])).toEqual([
    ['["1","3"]', false],
    ['["free text"]', false],
  ]);
  await answers.synchroniseP();
  expect(sent()).toHaveLength(2);
  expect(await answers.findLocalP()).toMatchObject([{ answer: '["1","3"]' }, { answer: '["free text"]' }]);
  await backend.close();
});

test('the files of an answer follow it to a new uuid', async () => {
  const { get, put, database, backend } = await start();
  const answers = get(SurveyAnswerService);
  const own = stamped('old', 1, { survey_response_uuid: 'response', survey_question_id: 1 });
  await put(SurveyAnswer, own);
  await put(Attachment, stamped('file', 1, { related_model_uuid: 'old', type_id: 220016 }));
  await answers.storeFromServer([{ ...own, uuid: 'new' }]);
  expect((await answers.findLocalP()).map(({ uuid }) => uuid)).toEqual(['new']);
  expect(await firstValueFrom(answers.getSurveyAnswerAttachments('new'))).toHaveLength(1);
  expect(await database.getRepository(Attachment).count()).toBe(1);
  await backend.close();
});

test('answers name their uploaded files, each kind of survey through its own service', async () => {
  const { get, put, backend } = await start();
  await put(Survey, stamped('plain', 1), stamped('store', 2, { sfa_store_types_ids: [12] }));
  await put(SurveyResponse, response('r1', 1, 1, 5), response('r2', 2, 2, 5));
  await put(SurveyQuestion, aQuestion('q', 1, { type_id: SurveyQuestionType.ATTACHMENT }));
  const answer = (uuid: string, id: number, survey_response_uuid: string) =>
    stamped(uuid, id, { survey_response_uuid, survey_question_id: 1, answer: '[]' });
  await put(SurveyAnswer, answer('a1', 1, 'r1'), answer('a2', 2, 'r2'));
  const file = (uuid: string, related_model_uuid: string, values: object) =>
    stamped(uuid, 1, { related_model_uuid, type_id: 220016, ...values });
  await put(
    Attachment,
    file('f1', 'a1', { remote_uuid: 'remote-1' }),
    file('f2', 'a1', { remote_uuid: null }),
    file('f3', 'a1', { remote_uuid: 'gone', deleted_at: PAST }),
    file('f4', 'a2', { remote_uuid: 'remote-4' }),
  );
  const answers = get(SurveyAnswerService);
  const stored = async () => (await answers.findLocalP()).map(row => [row.answer, row.needsSync()]);
  await answers.checkForSurveyAnswerAttachmentUpdatesP();
  expect(await stored()).toEqual([
    ['["remote-1",null]', true],
    ['[]', false],
  ]);
  await get(StoreSurveyAnswerService).checkForSurveyAnswerAttachmentUpdatesP();
  expect((await stored())[1]).toEqual(['["remote-4"]', true]);
  await backend.close();
});

test('an answer sent before its file had a name on the server names it as soon as it has one', async () => {
  const { get, put, backend, sent } = await start();
  await put(Survey, stamped('plain', 1));
  await put(SurveyResponse, response('r1', 1, 1, 5));
  await put(SurveyQuestion, aQuestion('q', 1, { type_id: SurveyQuestionType.ATTACHMENT }));
  const ofQuestion = { survey_response_uuid: 'r1', survey_question_id: 1 };
  await put(SurveyAnswer, stamped('unnamed', 1, { ...ofQuestion, answer: '[null]' }));
  await put(SurveyAnswer, stamped('old', 2, { ...ofQuestion, survey_question_id: 2, answer: '["elsewhere"]' }));
  await put(Attachment, stamped('file', 1, { related_model_uuid: 'unnamed', type_id: 220016, remote_uuid: 'remote' }));
  const answers = get(SurveyAnswerService);
  await answers.storeSyncDate('date', utcNow());
  await answers.checkForSurveyAnswerAttachmentUpdatesP();
  await answers.synchroniseP();
  expect(sent().map(({ body }) => (body as SurveyAnswer).answer)).toEqual(['["remote"]']);
  await backend.close();
});

test('an answer whose file was deleted after the last sync no longer names it', async () => {
  const { get, put, backend, sent } = await start();
  await put(Survey, stamped('plain', 1));
  await put(SurveyResponse, response('r1', 1, 1, 5));
  await put(SurveyQuestion, aQuestion('q', 1, { type_id: SurveyQuestionType.ATTACHMENT }));
  await put(
    SurveyAnswer,
    stamped('a1', 1, { survey_response_uuid: 'r1', survey_question_id: 1, answer: '["kept","x"]' }),
  );
  const file = { related_model_uuid: 'a1', type_id: 220016 };
  await put(
    Attachment,
    stamped('f1', 1, { ...file, remote_uuid: 'kept' }),
    stamped('f2', 2, { ...file, remote_uuid: 'x' }),
  );
  const answers = get(SurveyAnswerService);
  await answers.storeSyncDate('date', utcNow());
  const files = get(SurveyAnswerAttachmentService);
  await files.deleteP((await files.findOneLocalP({ uuid: 'f2' }))!);
  await answers.checkForSurveyAnswerAttachmentUpdatesP();
  await answers.synchroniseP();
  expect(sent().map(({ body }) => (body as SurveyAnswer).answer)).toEqual(['["kept"]']);
  await backend.close();
});

test("a manager reads a colleague's answers of one store visit", async () => {
  const answer = stamped('a1', 1, { survey_response_id: 3, survey_response_uuid: 'r3', survey_question_id: 1 });
  const { get, backend } = await start({
    'survey-responses': [response('r2', 2, 2, 6), response('r3', 3, 2, 5)],
    'survey-answers': [answer, stamped('a2', 2, { survey_response_id: 2, survey_response_uuid: 'r2' })],
  });
  await get(StoreSurveyService).syncOneWayStoreSurveyData(5);
  expect((await get(SurveyResponseService).findLocalP()).map(({ uuid }) => uuid)).toEqual(['r3']);
  expect((await get(SurveyAnswerService).findLocalP()).map(({ uuid }) => uuid)).toEqual(['a1']);
  await backend.close();
});

test('the surveys of a sales-force user bring questions and responses', async () => {
  const { get, backend } = await start({
    surveys: [stamped('survey', 1)],
    'survey-questions': [aQuestion('q', 1)],
    'survey-responses': [response('r', 1, 1, 5)],
    visits: [stamped('visit', 5)],
    'visit-surveys': [stamped('link', 1, { visit_id: 5, survey_id: 1 })],
  });
  await get(MySurveyService).synchroniseOneWayP();
  expect(await get(SurveyService).findLocalP()).toHaveLength(1);
  expect(await get(SurveyQuestionService).findLocalP()).toHaveLength(1);
  expect(await get(SurveyResponseService).findLocalP()).toHaveLength(1);
  await backend.close();
});
