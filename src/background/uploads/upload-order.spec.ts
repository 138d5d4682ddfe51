import { DatabaseService } from '../../data/database.service';
import type { BaseModel } from '../../data/base.model';
import type { UploadedTable } from '../../data/uploaded-tables';
import { SurveyQuestionType } from '../../data/entities/surveys';
import { AttachmentType } from '../../data/entities/tasks';
import { ApprovalStatus } from '../../data/entities/visits';
import { DeviceFiles } from '../../platform/device-files';
import { type MemoryFiles } from '../../platform/testing';
import { AccountService } from '../../services/accounts/account.service';
import { SurveyAnswerAttachmentService } from '../../services/attachments/survey-answer-attachment.service';
import { SurveyAnswerService } from '../../services/surveys/survey-answer.service';
import { SurveyQuestionService } from '../../services/surveys/survey-question.service';
import { SurveyResponseService } from '../../services/surveys/survey-response.service';
import { ModelClassName } from '../../services/common/model-classes';
import { DirectOrderProductService } from '../../services/orders/direct-order-product.service';
import { DirectOrderService } from '../../services/orders/direct-order.service';
import { SpecificationBuildingPartService } from '../../services/specifications/specification-building-part.service';
import { SpecificationNen2767ScoreService } from '../../services/specifications/specification-nen2767-score.service';
import { SpecificationNenScoreCardService } from '../../services/specifications/specification-nen-score-card.service';
import { SpecificationService } from '../../services/specifications/specification.service';
import { SpecificationSurfacePreTreatmentService } from '../../services/specifications/surfaces/specification-surface-pre-treatment.service';
import { SpecificationSurfaceService } from '../../services/specifications/surfaces/specification-surface.service';
import { StoreCalendarEventService } from '../../services/visits/store-calendar-event.service';
import { VisitAttendeeService } from '../../services/visits/visit-attendee.service';
import { VisitPlanService } from '../../services/visits/visit-plan.service';
import { VisitService } from '../../services/visits/visit.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { joinDemo, startDemo } from '../testing';

vi.setConfig({ testTimeout: 60_000 });

type Device = Awaited<ReturnType<typeof startDemo>>;

async function planVisit({ get }: Device, date = '2999-01-01') {
  const [account] = await get(AccountService).findLocalP();
  const planned = { account, date, visitPlanUuid: null, isAdHoc: true };
  const { visit, calendarEvent } = await get(StoreCalendarEventService).createVisitPlanEvent(planned);
  const attendee = await get(VisitAttendeeService).upsertLocalP({
    targetable_type: ModelClassName.VISIT,
    targetable_uuid: visit.uuid,
    attendable_type: ModelClassName.CONTACT,
    attendable_id: 1,
  });
  return { visit, calendarEvent, attendee };
}

test('what belongs to a visit or order is linked on the server, also when its own upload fails first', async () => {
  const rep = await startDemo('sfa', 'khoa');
  await rep.sync.synchroniseP();
  const upload = ({ table, uuid }: BaseModel) => rep.jobs.singleEntitySync({ table: table as UploadedTable, uuid });
  const { visit, calendarEvent, attendee } = await planVisit(rep);
  const [account] = await rep.get(AccountService).findLocalP();
  const order = await rep.get(DirectOrderService).createOrder({ account });
  const lines = rep.get(DirectOrderProductService);
  const line = await lines.upsertLocalP({ direct_order_uuid: order.uuid, product_id: 1, quantity: 1, price: 1 });

  rep.switches.fault({ path: '/api/visits/*', status: 500 });
  rep.switches.fault({ path: '/api/direct-orders/*', status: 500 });
  for (const parent of [visit, order]) await expect(upload(parent)).rejects.toMatchObject({ status: 500 });
  for (const child of [attendee, calendarEvent, line]) await upload(child);

  const { id } = rep.server('visits', visit.uuid)!;
  expect(rep.server('attendees', attendee.uuid)).toMatchObject({ targetable_id: id });
  expect(rep.server('calendar-events', calendarEvent.uuid)).toMatchObject({ eventable_id: id });
  const orderId = rep.server('direct-orders', order.uuid)!.id;
  expect(rep.server('direct-order-products', line.uuid)).toMatchObject({ direct_order_id: orderId });
  rep.writes();
  for (const record of [visit, order]) await upload(record);
  expect(rep.writes()).toEqual([]);
});

test('a line or visit that the server refuses does not hold back the others', async () => {
  const rep = await startDemo('sfa', 'khoa');
  await rep.sync.synchroniseP();
  const [account] = await rep.get(AccountService).findLocalP();
  const order = await rep.get(DirectOrderService).createOrder({ account });
  const ofOrder = { direct_order_uuid: order.uuid, product_id: 1, quantity: 1, price: 1 };
  const lines = await rep.get(DirectOrderProductService).upsertLocalP([ofOrder, ofOrder]);
  const plan = await rep.get(VisitPlanService).upsertLocalP({ name: 'May', month: 5, year: 2999 });
  const ofPlan = { visit_plan_uuid: plan.uuid, account_id: account.id };
  const visits = await rep.get(VisitService).upsertLocalP([ofPlan, ofPlan]);

  for (const path of ['direct-order-products', 'visits']) rep.switches.fault({ path: `/api/${path}/*`, status: 422 });
  for (const { table, uuid } of [order, plan]) {
    await expect(rep.jobs.singleEntitySync({ table: table!, uuid })).rejects.toMatchObject({ status: 422 });
  }
  expect(lines.filter(({ uuid }) => rep.server('direct-order-products', uuid))).toHaveLength(1);
  expect(visits.filter(({ uuid }) => rep.server('visits', uuid))).toHaveLength(1);
});

test('an order line and an attendee that are taken out go from the server with the next upload', async () => {
  const rep = await startDemo('sfa', 'khoa');
  await rep.sync.synchroniseP();
  const { visit, attendee } = await planVisit(rep);
  const [account] = await rep.get(AccountService).findLocalP();
  const order = await rep.get(DirectOrderService).createOrder({ account });
  const lines = rep.get(DirectOrderProductService);
  const line = await lines.upsertLocalP({ direct_order_uuid: order.uuid, product_id: 1, quantity: 1, price: 1 });
  const upload = async () => {
    for (const { table, uuid } of [visit, order]) await rep.jobs.singleEntitySync({ table: table!, uuid });
  };
  await upload();
  await lines.removeWithTotal(line, { uuid: order.uuid, price: 0 });
  await rep.get(VisitAttendeeService).deleteP(attendee);
  await upload();
  expect(rep.server('direct-order-products', line.uuid)!.deleted_at).toBeTruthy();
  expect(rep.server('attendees', attendee.uuid)!.deleted_at).toBeTruthy();
});

test('a line that was changed without a network while a colleague deleted it is on the order again', async () => {
  const rep = await startDemo('sfa', 'khoa');
  await rep.sync.synchroniseP();
  const [account] = await rep.get(AccountService).findLocalP();
  const order = await rep.get(DirectOrderService).createOrder({ account });
  const lines = rep.get(DirectOrderProductService);
  const line = await lines.upsertLocalP({ direct_order_uuid: order.uuid, product_id: 1, quantity: 1, price: 1 });
  const upload = () => rep.jobs.singleEntitySync({ table: 'direct_orders', uuid: order.uuid });
  await upload();
  const deleted = { uuid: line.uuid, deleted_at: '2024-03-01 00:00:00' };
  rep.switches.put({ resource: 'direct-order-products', rows: [deleted] });
  const setQuantity = (quantity: number) =>
    lines.storeWithTotal([{ uuid: line.uuid, quantity }], { uuid: order.uuid, price: quantity });
  const onServer = () =>
    rep.switches
      .rows('direct-order-products')
      .filter(row => row['direct_order_uuid'] === order.uuid && !row.deleted_at)
      .map(row => row['quantity']);
  await setQuantity(5);
  const update = lines.updateRemoteP.bind(lines);
  vi.spyOn(lines, 'updateRemoteP').mockImplementationOnce(async (uuid, row) => {
    await setQuantity(7);
    return update(uuid, row);
  });
  await upload();
  expect(onServer()).toEqual([7]);
  // The open order still knows the line by its first uuid.
  await setQuantity(9);
  await upload();
  expect(onServer()).toEqual([9]);
  rep.writes();
  await upload();
  expect(rep.writes()).toEqual([]);
});

test('two people change lines of one draft at the same time: its total counts the changes of both, also after a failure', async () => {
  const rep = await startDemo('sfa', 'khoa');
  const manager = await joinDemo(rep, 'demo');
  for (const { sync } of [rep, manager]) await sync.synchroniseP();
  const drafts = await rep.get(DirectOrderService).findLocalP({ approval_status_id: ApprovalStatus.OPEN });
  const { uuid, price } = drafts.find(({ id }) => id)!;
  const stored = await rep.get(DirectOrderProductService).findLocalP({ direct_order_uuid: uuid });
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  for (const [at, { get, jobs }] of [manager, rep].entries()) {
    vi.setSystemTime(Date.now() + 60_000);
    const { uuid: line, quantity, total_price } = stored[at]!;
    const total = { uuid, price: Number(price) + total_price };
    await get(DirectOrderProductService).storeWithTotal([{ uuid: line, quantity: quantity * 2 }], total);
    const upload = () => jobs.singleEntitySync({ table: 'direct_orders', uuid });
    rep.switches.fault({ path: `/api/direct-order-products/${line}`, status: 503 });
    await expect(upload()).rejects.toMatchObject({ status: 503 });
    await upload();
  }
  const both = Number(price) + stored[0]!.total_price + stored[1]!.total_price;
  expect(Number(rep.server('direct-orders', uuid)!['price'])).toBeCloseTo(both, 0);
  expect(Number((await rep.get(DirectOrderService).findOneLocalP({ uuid }))!.price)).toBeCloseTo(both, 0);
});

/** A draft with a line for the user and one for a colleague to change, a minute after the last sync. */
async function startSharedDraft() {
  const rep = await startDemo('sfa', 'khoa');
  await rep.sync.synchroniseP();
  const [orders, lines] = [rep.get(DirectOrderService), rep.get(DirectOrderProductService)];
  const drafts = await orders.findLocalP({ approval_status_id: ApprovalStatus.OPEN });
  const { uuid, price } = drafts.find(({ id }) => id)!;
  const [mine, theirs] = await lines.findLocalP({ direct_order_uuid: uuid });
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60_000 });
  onTestFinished(() => void vi.useRealTimers());
  return { rep, orders, lines, uuid, price, mine, theirs };
}

test('an order is submitted with the total of its lines, also of those that a colleague has changed meanwhile', async () => {
  const { rep, orders, lines, uuid, price, mine, theirs } = await startSharedDraft();
  rep.switches.put({ resource: 'direct-orders', rows: [{ uuid, price: Number(price) + theirs!.total_price }] });
  const doubled = [{ uuid: theirs!.uuid, quantity: theirs!.quantity * 2 }];
  rep.switches.put({ resource: 'direct-order-products', rows: doubled });
  vi.setSystemTime(Date.now() + 60_000);
  const raised = [{ uuid: mine!.uuid, quantity: mine!.quantity * 2 }];
  await lines.storeWithTotal(raised, { uuid, price: Number(price) + mine!.total_price });
  await rep.sync.synchroniseP();
  await orders.updateLocal(uuid, { request_approval: 1 });
  await rep.jobs.singleEntitySync({ table: 'direct_orders', uuid });
  const order = rep.server('direct-orders', uuid)!;
  expect(order['approval_status_id']).toBe(ApprovalStatus.IN_APPROVAL);
  expect(Number(order['price'])).toBeCloseTo(Number(price) + mine!.total_price + theirs!.total_price, 0);
});

test.each([
  ['doubled', 2],
  ['removed', 0],
])('a line that a colleague has %s stays so when the draft is saved here, and submitted later', async (_, times) => {
  const { rep, orders, lines, uuid, price, mine, theirs } = await startSharedDraft();
  const theirTotal = Number(price) + (times - 1) * theirs!.total_price;
  const change = times ? { quantity: theirs!.quantity * times } : { deleted_at: '2024-03-01 00:00:00' };
  rep.switches.put({ resource: 'direct-orders', rows: [{ uuid, price: theirTotal }] });
  rep.switches.put({ resource: 'direct-order-products', rows: [{ uuid: theirs!.uuid, ...change }] });
  vi.setSystemTime(Date.now() + 60_000);
  const raised = [{ uuid: mine!.uuid, quantity: mine!.quantity * 2 }];
  await lines.storeWithTotal(raised, { uuid, price: Number(price) + mine!.total_price });
  await rep.jobs.singleEntitySync({ table: 'direct_orders', uuid });
  await orders.updateLocal(uuid, { request_approval: 1 });
  await rep.jobs.singleEntitySync({ table: 'direct_orders', uuid });
  const sent = rep.switches.rows('direct-order-products').filter(row => row['direct_order_uuid'] === uuid);
  const worth = lines
    .convertObjectsIntoT(sent)
    .reduce((sum, line) => sum + (line.deleted_at ? 0 : line.total_price), 0);
  expect(worth).toBeCloseTo(theirTotal + mine!.total_price, 0);
  expect(Number(rep.server('direct-orders', uuid)!['price'])).toBeCloseTo(worth, 0);
});

test('an order that was changed without a network while a colleague deleted it comes back with all its lines', async () => {
  const rep = await startDemo('sfa', 'khoa');
  await rep.sync.synchroniseP();
  const lines = rep.get(DirectOrderProductService);
  const drafts = await rep.get(DirectOrderService).findLocalP({ approval_status_id: ApprovalStatus.OPEN });
  const { uuid, price } = drafts.find(({ id }) => id)!;
  const stored = await lines.findLocalP({ direct_order_uuid: uuid });
  expect(stored.length).toBeGreaterThan(1);
  const deleted_at = '2024-03-01 00:00:00';
  rep.switches.put({ resource: 'direct-orders', rows: [{ uuid, deleted_at }] });
  rep.switches.put({
    resource: 'direct-order-products',
    rows: stored.map(line => ({ uuid: line.uuid, deleted_at })),
  });
  await lines.storeWithTotal([{ uuid: stored[0]!.uuid, quantity: 5 }], { uuid, price });
  await rep.jobs.singleEntitySync({ table: 'direct_orders', uuid });
  const onServer = rep.switches.rows('direct-order-products').filter(row => row['direct_order_uuid'] === uuid);
  expect(onServer.filter(row => !row.deleted_at)).toHaveLength(stored.length);
});

test('a waiting upload follows its record to the uuid that the server gives it, also after a restart', async () => {
  const rep = await startDemo('sfa', 'khoa');
  await rep.sync.synchroniseP();
  const { visit } = await planVisit(rep);
  await rep.get(JobQueueService).update(rep.get(VisitService), visit.uuid, { location: 'Gate 2' });
  const update = rep.get(VisitService).updateRemoteP;
  const given = 'given-by-the-server';
  vi.spyOn(rep.get(VisitService), 'updateRemoteP').mockImplementation(async function (this: VisitService, _uuid, row) {
    return update.call(this, given, { ...row, uuid: given });
  });
  await rep.jobs.singleEntitySync({ table: 'visits', uuid: visit.uuid });
  const jobs: { payload: string }[] = await rep
    .get(DatabaseService)
    .getConnection()
    .query("SELECT payload FROM queued_jobs WHERE payload LIKE '%singleEntitySync%'");
  expect(jobs.map(({ payload }) => JSON.parse(payload).eventParams.uuid)).toEqual([given]);
});

test('the visits of a deleted plan go from the server too when the network fails between', async () => {
  const rep = await startDemo('sfa', 'khoa');
  await rep.sync.synchroniseP();
  const plans = rep.get(VisitPlanService);
  const plan = await plans.upsertLocalP({ name: 'May', month: 5, year: 2999 });
  const accounts = (await rep.get(AccountService).findLocalP()).slice(0, 2);
  const planned = accounts.map(account => ({ account, date: '2999-05-02', visitPlanUuid: plan.uuid }));
  const made = await rep.get(StoreCalendarEventService).createVisitPlanEvents(planned);
  const upload = () => rep.jobs.singleEntitySync({ table: 'visit_plans', uuid: plan.uuid });
  await upload();
  await plans.deleteP((await plans.findOneLocalP({ uuid: plan.uuid }))!);
  rep.switches.fault({ path: '/api/visits/*', method: 'DELETE', status: 503 });
  await expect(upload()).rejects.toMatchObject({ status: 503 });
  await upload();
  const gone = ({ visit }: (typeof made)[number]) => !!rep.server('visits', visit.uuid)!.deleted_at;
  expect(made.map(gone)).toEqual([true, true]);
  expect(rep.server('visit-plans', plan.uuid)!.deleted_at).toBeTruthy();
  expect(await rep.get(VisitService).findLocalP({ visit_plan_uuid: plan.uuid })).toEqual([]);
});

test('a visit made outside a plan goes up with its event in one full sync', async () => {
  const adviser = await startDemo('crm');
  await adviser.sync.synchroniseP();
  const { visit, calendarEvent, attendee } = await planVisit(adviser);
  adviser.writes();
  await adviser.sync.synchroniseP();
  const { id } = adviser.server('visits', visit.uuid)!;
  expect(adviser.server('calendar-events', calendarEvent.uuid)).toMatchObject({ eventable_id: id });
  expect(adviser.server('attendees', attendee.uuid)).toMatchObject({ targetable_id: id });
  expect(await adviser.get(VisitService).findOneLocalP({ uuid: visit.uuid })).toMatchObject({ id });
  expect(adviser.writes()).toHaveLength(3);
  await adviser.sync.synchroniseP();
  expect(adviser.writes()).toEqual([]);
});

test('an answer whose photo goes up late names it on the server', async () => {
  const rep = await startDemo('sfa', 'khoa');
  await rep.sync.synchroniseP();
  const questions = rep.get(SurveyQuestionService);
  const [question] = await questions.findLocalP();
  await questions.upsertLocalP({ uuid: question.uuid, type_id: SurveyQuestionType.ATTACHMENT });
  const [response] = await rep.get(SurveyResponseService).findLocalP();
  const [survey] = rep.switches.rows('surveys');
  const answers = rep.get(SurveyAnswerService);
  const { uuid } = await answers.upsertLocalP({
    survey_response_uuid: response.uuid,
    survey_question_id: question.id,
    answer: '[]',
  });
  await (rep.get(DeviceFiles) as MemoryFiles).write('file:///data/shelf.png', new Blob(['picture']));
  const photo = await rep.get(SurveyAnswerAttachmentService).upsertLocalP({
    type_id: AttachmentType.OTHER,
    related_model_uuid: uuid,
    survey_uuid: survey!.uuid,
    file_path: 'shelf.png',
  });
  await rep.jobs.singleEntitySync({ table: 'survey_answers', uuid });
  expect(rep.server('survey-answers', uuid)).toMatchObject({ answer: '[null]' });
  await rep.jobs.singleEntitySync({ table: 'attachments', uuid: photo.uuid });
  const { remote_uuid } = (await rep.get(SurveyAnswerAttachmentService).findOneLocalP({ uuid: photo.uuid }))!;
  expect(rep.server('survey-answers', uuid)).toMatchObject({ answer: JSON.stringify([remote_uuid]) });
});

test('a photo of an answer that came from the server is deleted there, too', async () => {
  const rep = await startDemo('sfa', 'khoa');
  await rep.sync.synchroniseP();
  const photos = rep.get(SurveyAnswerAttachmentService);
  const [photo] = await photos.findLocalP({ type_id: AttachmentType.OTHER });
  await photos.deleteP(photo!);
  await rep.jobs.singleEntitySync({ table: 'attachments', uuid: photo!.uuid });
  expect(rep.server('attachments', photo!.remote_uuid!)?.deleted_at).toBeTruthy();
});

test('what belongs to a building part or a score reaches the server after it, and knows its id', async () => {
  const adviser = await startDemo('crm', 'adviser');
  await adviser.sync.synchroniseP();
  const upload = ({ table, uuid }: BaseModel) => adviser.jobs.singleEntitySync({ table: table as UploadedTable, uuid });
  const [specification] = await adviser.get(SpecificationService).findLocalP();
  const specification_id = specification.id!;
  const part = await adviser.get(SpecificationBuildingPartService).upsertLocalP({
    specification_id,
    building_part_id: 1,
  });
  const surfaces = adviser.get(SpecificationSurfaceService);
  const surface = await surfaces.upsertLocalP({ specification_building_part_uuid: part.uuid, name: 'Garden side' });
  const preTreatments = adviser.get(SpecificationSurfacePreTreatmentService);
  const sanding = await preTreatments.upsertLocalP({ specification_surface_uuid: surface.uuid, name: 'Sand' });
  adviser.writes();
  await upload(sanding);
  expect(adviser.writes()).toEqual([
    `PATCH specification-building-parts/${part.uuid}`,
    `PATCH specification-surfaces/${surface.uuid}`,
    `PATCH surface-pre-treatments/${sanding.uuid}`,
  ]);

  const scores = adviser.get(SpecificationNen2767ScoreService);
  const [{ base_id }] = await scores.findLocalP();
  const score = await scores.upsertLocalP({ specification_id, base_id });
  const cards = await adviser.get(SpecificationNenScoreCardService).createNenScoreAndNenScoreCards(score);
  await upload(score);
  const { id } = adviser.server('specification-nen2767-scores', score.uuid)!;
  const sent = cards.map(({ uuid }) => adviser.server('specification-nen-score-cards', uuid));
  expect(new Set(sent.map(card => card!['specification_nen2767_score_id']))).toEqual(new Set([id]));
});
