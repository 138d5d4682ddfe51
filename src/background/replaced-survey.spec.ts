import type { Row } from '../../backend/demo/types';
import { DatabaseService } from '../data/database.service';
import { Account } from '../data/entities/accounts';
import { Survey } from '../data/entities/surveys';
import { VisitStatus } from '../data/entities/visits';
import { ModelClassName } from '../services/common/model-classes';
import { StoreSurveyResponseService } from '../services/surveys/store-survey-response.service';
import { StoreSurveyService } from '../services/surveys/store-survey.service';
import { SurveyQuestionService } from '../services/surveys/survey-question.service';
import { StoreCheckService } from '../services/visits/store-check.service';
import { StoreVisitService } from '../services/visits/store-visit.service';
import { joinDemo, startDemo } from './testing';

vi.setConfig({ testTimeout: 60_000 });

const NEXT_YEAR = '2099-01-01 00:00:00';

test.each([
  ['deleted', { deleted_at: NEXT_YEAR }],
  ['closed', { active: 0 }],
  ['taken from all store types', { sfa_store_types_ids: [] }],
])(
  'a store survey that the office has %s keeps its answers, and its successor is asked from then on',
  async (_, end) => {
    const { backend, get, server, sync } = await startDemo('crm', 'joris');
    await sync.synchroniseP();
    const visits = (await get(StoreVisitService).findLocalP({ checkin_datetime: null })).filter(({ id }) => id);
    const stores = get(DatabaseService).getRepository(Account);
    const answered = visits[0]!;
    const store = (await stores.findOneBy({ id: answered.account_id! }))!;
    const checks = get(StoreCheckService);
    const old = (await checks.findSurvey(answered, store)).survey!;
    const responses = get(StoreSurveyResponseService);
    const about = {
      respondable_type: ModelClassName.VISIT,
      respondable_id: answered.id,
      survey_id: old.id,
      complete: 1,
    };
    const response = await responses.upsertLocalP(about);

    const row = backend.store.get('surveys', old.uuid)!;
    const successor = {
      ...row,
      uuid: 'successor',
      id: 999_999,
      created_at: '2016-01-01 00:00:00',
      updated_at: NEXT_YEAR,
    };
    backend.store.put('surveys', { ...row, updated_at: NEXT_YEAR, ...end }, successor);
    // Written long before it came into use.
    const question = backend.store.rows('survey-questions').find(({ survey_id }) => survey_id === old.id)!;
    backend.store.put('survey-questions', { ...question, uuid: 'question', id: 999_999, survey_id: successor.id });
    await sync.synchroniseP();
    expect(await get(SurveyQuestionService).findSurveyQuestions(successor.id)).toMatchObject([{ uuid: 'question' }]);
    expect(await checks.findSurvey(answered, store)).toMatchObject({
      survey: { uuid: old.uuid },
      response: { uuid: response.uuid, complete: 1 },
    });
    expect(server('survey-responses', response.uuid)).toMatchObject({ complete: 1 });
    expect(await checks.findSurvey({ id: null }, store)).toMatchObject({
      survey: { uuid: 'successor' },
      response: null,
    });
    const kept = await get(DatabaseService).getRepository(Survey).findOneByOrFail({ uuid: old.uuid });
    expect(kept.needsSync()).toBe(false);
  },
);

test('a question that the office has taken out of a survey is asked no more', async () => {
  const { backend, get, sync } = await startDemo('crm', 'joris');
  await sync.synchroniseP();
  const survey = (await get(StoreSurveyService).findLocalSurveysP())[0]!;
  const asked = async () => (await get(SurveyQuestionService).findSurveyQuestions(survey.id!)).map(({ uuid }) => uuid);
  const [removed, ...others] = await asked();
  backend.store.put('survey-questions', { ...backend.store.get('survey-questions', removed!)!, deleted_at: NEXT_YEAR });
  await sync.synchroniseP();
  expect(await asked()).toEqual(others);
});

test('a survey that the office deletes with its questions keeps them, for the answers that were given', async () => {
  const { backend, get, sync } = await startDemo('crm', 'joris');
  await sync.synchroniseP();
  const { uuid, id } = (await get(StoreSurveyService).findLocalSurveysP())[0]!;
  const questions = backend.store.rows('survey-questions').filter(({ survey_id }) => survey_id === id);
  backend.store.put('surveys', { ...backend.store.get('surveys', uuid)!, deleted_at: NEXT_YEAR });
  backend.store.put('survey-questions', ...questions.map(row => ({ ...row, deleted_at: NEXT_YEAR })));
  await sync.synchroniseP();
  expect(await get(SurveyQuestionService).findSurveyQuestions(id!)).toHaveLength(questions.length);
});

test('an answer to a survey that the device never had counts, for the manager too', async () => {
  const phone = await startDemo('crm', 'joris');
  const { store } = phone.backend;
  const isOpen = (row: Row) => row['visit_plan_uuid'] && row['status_id'] === VisitStatus.IN_PROGRESS;
  const { account_id, owner_id, ...visit } = store.rows('visits').find(isOpen)!;
  const id = visit.id!;
  for (const row of store.rows('survey-responses')) {
    if (row['respondable_id'] === id) store.put('survey-responses', { ...row, survey_id: 999_999, complete: 1 });
  }
  const states = [];
  for (const device of [phone, await joinDemo(phone, 'hanneke')]) {
    await device.sync.synchroniseP();
    if (device !== phone) await device.jobs.requestVisitSalesRepData({ visitId: id });
    const shop = await device
      .get(DatabaseService)
      .getRepository(Account)
      .findOneByOrFail({ id: Number(account_id) });
    states.push(await device.get(StoreCheckService).findSurvey({ id }, shop));
  }
  expect(states).toMatchObject(Array(2).fill({ survey: null, response: { owner_id, complete: 1 } }));
});
