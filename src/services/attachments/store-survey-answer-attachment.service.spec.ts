import dayjs from 'dayjs';
import { demoData } from '../../../backend/testing';
import { formatUtc } from '../../core/dates';
import { Account } from '../../data/entities/accounts';
import { Survey, SurveyAnswer, SurveyQuestion, SurveyQuestionType, SurveyResponse } from '../../data/entities/surveys';
import { AttachmentType } from '../../data/entities/tasks';
import { CalendarEvent, Visit, VisitStatus } from '../../data/entities/visits';
import { ModelClassName } from '../common/model-classes';
import { startSignedIn, storeRows } from '../testing';
import { StoreSurveyAnswerAttachmentService } from './store-survey-answer-attachment.service';

const { IN_PROGRESS, COMPLETED } = VisitStatus;

/** Visits 1 to 4 of one store; each has a response whose only answer carries a file. */
const visits = [
  { id: 1, status_id: IN_PROGRESS, days: 0 },
  { id: 2, status_id: IN_PROGRESS, days: -1 },
  { id: 3, status_id: COMPLETED, days: 0 },
  { id: 4, status_id: IN_PROGRESS, days: 2 },
];

async function start() {
  const files = visits.map(({ id }) => ({
    uuid: `file-${id}`,
    entity: 'surveys',
    type_id: AttachmentType.OTHER,
    owner_id: id === 3 ? 2 : 1,
    survey_answer_uuid: `answer-${id}`,
  }));
  const engine = await startSignedIn(demoData({ attachments: files }));
  await engine.openDatabase('ann');
  await storeRows(engine, Account, [{ id: 9, store_type_id: 12, ocf_account_type_3_id: 10130046 }]);
  await storeRows(engine, Survey, [{ id: 7, sfa_store_types_ids: '[12]' }]);
  await storeRows(engine, SurveyQuestion, [{ id: 5, survey_id: 7, type_id: SurveyQuestionType.ATTACHMENT }]);
  for (const { id, status_id, days } of visits) {
    const start = formatUtc(dayjs().hour(12).add(days, 'day'));
    const response = { survey_id: 7, respondable_type: ModelClassName.VISIT, respondable_id: id };
    await storeRows(engine, Visit, [{ id, uuid: `visit-${id}`, account_id: 9, owner_id: 2, status_id }]);
    await storeRows(engine, CalendarEvent, [{ eventable_uuid: `visit-${id}`, start, end: start }]);
    await storeRows(engine, SurveyResponse, [{ uuid: `response-${id}`, ...response }]);
    await storeRows(engine, SurveyAnswer, [
      { uuid: `answer-${id}`, survey_response_uuid: `response-${id}`, survey_question_id: 5 },
    ]);
  }
  const service = engine.get(StoreSurveyAnswerAttachmentService);
  const related = async () => (await service.findLocalP()).map(row => row.related_model_uuid).sort();
  return { ...engine, service, related };
}

test('brings the answer files of visits under way from today on', async () => {
  const { service, related, backend } = await start();
  await service.synchroniseOneWayP();
  expect(await related()).toEqual(['answer-1', 'answer-4']);
  await backend.close();
});

test('a manager fetches the files of one visit of his representative', async () => {
  const { service, related, backend } = await start();
  await service.syncOneWayRemoteDataByVisit(3);
  await service.syncOneWayRemoteDataByVisit(3);
  expect(await related()).toEqual(['answer-3']);
  await expect(service.syncOneWayRemoteDataByVisit(99)).rejects.toThrow();
  await backend.close();
});
