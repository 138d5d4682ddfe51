import { setTimeout } from 'node:timers/promises';
import type { Row } from '../../backend/demo/types';
import { formatUtc, utcNow } from '../core/dates';
import type { BaseModel } from '../data/base.model';
import { DatabaseService } from '../data/database.service';
import { DeviceFiles } from '../platform/device-files';
import { AccountService } from '../services/accounts/account.service';
import { DirectOrderProductService } from '../services/orders/direct-order-product.service';
import { DirectOrderService } from '../services/orders/direct-order.service';
import { aLine, anOrder } from '../services/orders/testing';
import { MyAccountsService } from '../services/accounts/my-accounts.service';
import { ProductService } from '../services/products/product.service';
import { SurveyQuestionService } from '../services/surveys/survey-question.service';
import { VisitService } from '../services/visits/visit.service';
import { AssortmentPlanService } from '../services/accounts/assortment-plan.service';
import { ModelClassName } from '../services/common/model-classes';
import { SpecificationPhotoService } from '../services/attachments/specification-photo.service';
import { UnitTypeService } from '../services/crm/unit-type.service';
import { CaseService } from '../services/crm/case.service';
import { DocumentsService } from '../services/crm/documents.service';
import { TaskService } from '../services/crm/task.service';
import { AppName } from '../services/users/app-state.service';
import { SpecificationService } from '../services/specifications/specification.service';
import { AuthService } from '../services/users/auth.service';
import { CalendarEventService } from '../services/visits/calendar-event.service';
import { VisitAttendeeService } from '../services/visits/visit-attendee.service';
import { VisitPlanTemplateService } from '../services/visits/visit-plan-template.service';
import type { RemoteModelService } from '../sync/remote-model.service';
import { SharedDataService } from './shared-data.service';
import { stepsFor, type SyncStep } from './sync-step';
import { fullSyncGroups } from './sync-steps';
import { startDemo } from './testing';
import { UnsentRecords } from './unsent-records';

vi.setConfig({ testTimeout: 60_000 });

type Demo = Awaited<ReturnType<typeof startDemo>>;

async function emptyTables({ get }: Demo): Promise<string[]> {
  const connection = get(DatabaseService).getConnection();
  const isEmpty = async (table: string) => !(await connection.query(`SELECT 1 FROM "${table}" LIMIT 1`)).length;
  const found = connection.entityMetadatas.map(async ({ tableName }) => ((await isEmpty(tableName)) ? tableName : ''));
  return (await Promise.all(found)).filter(name => name).sort();
}

const specificationTables = 'specifications specification_surfaces specification_nen_score_cards projects sections';
const activityTables = 'visits attendees surveys survey_answers visit_plans approvals accounts attachments';
const orderTables = 'direct_orders direct_order_products pricelists products';

test.each([
  ['crm', `${specificationTables} ${activityTables} ${orderTables} account_teammembers cases tasks opportunities`],
  ['sfa', `${activityTables} ${orderTables} teammembers product_clusters pricing_rules sap_transfer_orders`],
] as const)('%s: all steps run without an error, and the next sync sends nothing', async (edition, filled) => {
  const app = await startDemo(edition, 'demo', ['transfer_order_tarvik_sfa_app']);
  const progress = vi.spyOn(app.get(SharedDataService), 'setSyncState');
  expect(await app.sync.synchroniseP()).toBe(true);
  const [, ...done] = progress.mock.calls.map(([state]) => state.progress).filter(share => share);
  const user = (await app.get(AuthService).getAuthenticatedUserP())!;
  const groups = fullSyncGroups[edition === 'crm' ? AppName.BRC : AppName.SFA];
  expect(done).toHaveLength(stepsFor(groups, user).length);
  const empty = await emptyTables(app);
  expect(filled.split(' ').filter(table => empty.includes(table))).toEqual([]);
  expect(app.writes()).toEqual([]);

  await app.sync.synchroniseP();
  await app.sync.synchorniseSpecifications();
  await app.sync.quickSyncP();
  expect(app.writes()).toEqual([]);
  expect(app.problems()).toEqual([]);
});

/** Which operation of its service a step calls. */
async function operationOf(step: SyncStep): Promise<string> {
  const called: string[] = [];
  const service = new Proxy({}, { get: (_target, name) => async () => void called.push(String(name)) });
  await step.run({ get: () => service } as never);
  return called[0];
}

test('a change in any table that goes both ways is sent once', async () => {
  const app = await startDemo('crm');
  await app.sync.synchroniseP();
  app.writes();
  const changed = new Map<string, string>();
  for (const step of fullSyncGroups[AppName.BRC].flatMap(group => group.steps)) {
    const service = app.get(step.service) as RemoteModelService<BaseModel>;
    if (!service.getLocalRules || (await operationOf(step)) !== 'synchroniseP') continue;
    const rules = await service.getLocalRules();
    const rows = rules ? await service.findLocalWhereP(rules) : await service.findLocalP();
    const row = rows.find(({ uuid }) => !changed.has(uuid));
    if (!row || [...changed.values()].includes(service.modelStorageKey)) continue;
    changed.set(row.uuid, service.modelStorageKey);
    await service.updateLocal(row.uuid, {});
  }
  // Cases are only created from here.
  const expected = [...changed.values()].filter(key => key !== 'cases');

  await app.sync.synchroniseP();
  expect(expected.length).toBeGreaterThan(25);
  expect(app.writes()).toHaveLength(expected.length);
  await app.sync.synchroniseP();
  expect(app.writes()).toEqual([]);
  expect(app.problems()).toEqual([]);
});

test.each(['quickSyncP', 'synchorniseSpecifications'] as const)('%s sends a changed specification', async operation => {
  const app = await startDemo('crm', 'adviser');
  await app.sync.synchroniseP();
  const specifications = app.get(SpecificationService);
  const [{ uuid }] = await specifications.findLocalP();
  await specifications.updateLocal(uuid, { name: 'Harbour office' });
  app.writes();
  await app.sync[operation]();
  expect(app.writes()).toEqual([`PATCH specifications/${uuid}`]);
  expect(app.server('specifications', uuid)).toMatchObject({ name: 'Harbour office' });
  await app.sync[operation]();
  expect(app.writes()).toEqual([]);
});

test('a record that is deleted soon after its upload is deleted on the server', async () => {
  const { get, sync, writes } = await startDemo('crm', 'joris');
  await sync.synchroniseP();
  const templates = get(VisitPlanTemplateService);
  const template = await templates.upsertLocalP({ name: 'Week', details: '[]' });
  await sync.synchroniseP();
  await templates.deleteP(template);
  writes();
  await sync.synchroniseP();
  expect(writes()).toEqual([`DELETE visit-plan-templates/${template.uuid}`]);
  expect(await templates.findOneLocalP({ uuid: template.uuid })).toBeNull();
});

test('a record that is restored while its deletion runs stays, on the server too', async () => {
  const { get, sync, server } = await startDemo('crm', 'joris');
  await sync.synchroniseP();
  const templates = get(VisitPlanTemplateService);
  const { uuid } = await templates.upsertLocalP({ name: 'Week', details: '[]' });
  await sync.synchroniseP();
  await templates.deleteP({ uuid });
  const remove = templates.deleteRemoteP.bind(templates);
  vi.spyOn(templates, 'deleteRemoteP').mockImplementationOnce(async () => {
    await templates.updateLocal(uuid, { deleted_at: null });
    return remove(uuid);
  });
  await sync.synchroniseP();
  await sync.synchroniseP();
  expect(await templates.findOneLocalP({ uuid })).toMatchObject({ name: 'Week', deleted_at: null });
  expect(server('visit-plan-templates', uuid)).toMatchObject({ name: 'Week', deleted_at: null });
});

test('what is edited while a download is being stored is sent by the next sync', async () => {
  const { get, sync, server, switches } = await startDemo('crm', 'joris');
  await sync.synchroniseP();
  const templates = get(VisitPlanTemplateService);
  const { uuid } = await templates.upsertLocalP({ name: 'Week', details: '[]' });
  await sync.synchroniseP();
  switches.put({ resource: 'visit-plan-templates', rows: [{ uuid, name: 'Theirs' }] });
  const store = templates.storeAndLog.bind(templates);
  vi.spyOn(templates, 'storeAndLog').mockImplementationOnce(async rows => {
    await templates.updateLocal(uuid, { name: 'Mine' });
    return store(rows) as never;
  });
  await sync.synchroniseP();
  await sync.synchroniseP();
  expect(await templates.findOneLocalP({ uuid })).toMatchObject({ name: 'Mine' });
  expect(server('visit-plan-templates', uuid)).toMatchObject({ name: 'Mine' });
});

test('who takes part in a visit that is made during a sync goes up after it, by the next one', async () => {
  const { get, sync, server } = await startDemo('crm', 'joris');
  await sync.synchroniseP();
  const visits = get(VisitService);
  const [{ owner_id, account_id, status_id }] = await visits.findLocalP();
  const synchronise = visits.synchroniseP.bind(visits);
  vi.spyOn(visits, 'synchroniseP').mockImplementationOnce(async () => {
    await synchronise();
    await visits.upsertLocalP({ uuid: 'late', owner_id, account_id, status_id });
    const guest = { targetable_uuid: 'late', targetable_type: ModelClassName.VISIT, attendable_id: 1 };
    await get(VisitAttendeeService).upsertLocalP({ uuid: 'guest', ...guest });
  });
  await sync.synchroniseP();
  expect([server('visits', 'late'), server('attendees', 'guest')]).toEqual([undefined, undefined]);
  await sync.synchroniseP();
  expect(server('attendees', 'guest')).toMatchObject({ targetable_id: server('visits', 'late')!.id });
});

test('a deleted visit takes its event from the server', async () => {
  const { get, sync, server } = await startDemo('crm', 'joris');
  await sync.synchroniseP();
  const [event] = await get(CalendarEventService).findLocalP();
  const visits = get(VisitService);
  await visits.deleteP((await visits.findOneLocalP({ uuid: event.eventable_uuid }))!);
  await sync.synchroniseP();
  expect(server('calendar-events', event.uuid)!.deleted_at).toBeTruthy();
});

test('an order that a colleague makes during a sync comes with its lines by the next one', async () => {
  const rep = await startDemo('sfa', 'khoa');
  const orders = rep.get(DirectOrderService);
  const download = orders.synchroniseOneWayP.bind(orders);
  vi.spyOn(orders, 'synchroniseOneWayP').mockImplementationOnce(async () => {
    await download();
    const [{ id: account_id }] = await rep.get(AccountService).findLocalP();
    const now = { created_at: utcNow(), updated_at: utcNow() };
    const order = anOrder({ uuid: 'late', id: 99_999, account_id, ...now });
    rep.switches.put({ resource: 'direct-orders', rows: [order as Row] });
    const line = aLine('late line', { id: 99_999, direct_order_id: 99_999, direct_order_uuid: 'late', ...now });
    rep.switches.put({ resource: 'direct-order-products', rows: [line as Row] });
    // The dates of a download lie up to a second back.
    await setTimeout(2100);
  });
  await rep.sync.synchroniseP();
  await rep.sync.synchroniseP();
  expect(await rep.get(DirectOrderProductService).findLocalP({ direct_order_uuid: 'late' })).toHaveLength(1);
});

test("an account that becomes the user's brings its old orders with their lines", async () => {
  const rep = await startDemo('sfa', 'khoa');
  await rep.sync.synchroniseP();
  const rowsOf = (resource: string, column: string, value: unknown) =>
    rep.switches.rows(resource).filter(row => row[column] === value && !row.deleted_at);
  const known = new Set((await rep.get(AccountService).findLocalP()).map(({ id }) => id));
  const ordersOf = ({ id }: Row) => rowsOf('direct-orders', 'account_id', id);
  const account = rep.switches.rows('accounts').find(row => !known.has(row.id!) && ordersOf(row).length > 1)!;
  const { id: owner_id } = (await rep.get(DirectOrderService).getAuthenticatedUserP())!;
  rep.switches.put({ resource: 'accounts', rows: [{ uuid: account.uuid, owner_id }] });
  await rep.sync.synchroniseP();
  const orders = await rep.get(DirectOrderService).findLocalP({ account_id: account.id as number });
  expect(orders.map(({ uuid }) => uuid).sort()).toEqual(
    ordersOf(account)
      .map(({ uuid }) => uuid)
      .sort(),
  );
  for (const { uuid } of orders) {
    const lines = await rep.get(DirectOrderProductService).findLocalP({ direct_order_uuid: uuid });
    expect(lines).toHaveLength(rowsOf('direct-order-products', 'direct_order_uuid', uuid).length);
  }
});

test('an account that comes back brings what changed in its orders meanwhile', async () => {
  const { get, sync, switches } = await startDemo('sfa', 'khoa');
  await sync.synchroniseP();
  const [orders, accounts] = [get(DirectOrderService), get(MyAccountsService)];
  const { id: me } = (await accounts.getAuthenticatedUserP())!;
  const reached = new Set(switches.rows('account-owner-delegations').map(({ account_id }) => account_id));
  const mine = await accounts.findLocalP({ owner_id: me, deleted_at: null });
  // The last order comes along with its account.
  const ofAccount = Map.groupBy(await orders.findLocalP(), ({ account_id }) => account_id);
  const [[order]] = mine
    .filter(({ id }) => !reached.has(id))
    .map(({ id }) => (ofAccount.get(id!) ?? []).sort((a, b) => a.order_date.localeCompare(b.order_date)))
    .filter(({ length }) => length > 1);
  const { uuid, id } = mine.find(account => account.id === order.account_id)!;
  const move = (owner_id: number) => switches.put({ resource: 'accounts', rows: [{ uuid, owner_id }] });
  for (const resource of ['account-team-members', 'teammembers']) {
    for (const row of switches.rows(resource)) switches.remove({ resource, uuid: row.uuid });
  }
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const later = () => vi.setSystemTime(Date.now() + 60_000);
  later();
  move(999_999);
  await accounts.removeRemoteDeletedLocalData();
  expect((await accounts.findOneLocalP({ uuid }))!.deleted_at).toBeTruthy();
  switches.put({ resource: 'direct-orders', rows: [{ uuid: order.uuid, price: 4711 }] });
  later();
  await sync.synchroniseP();
  later();
  move(me!);
  await sync.synchroniseP();
  expect(await accounts.findOneLocalP({ uuid })).toMatchObject({ id, deleted_at: null });
  expect(await orders.findOneLocalP({ uuid: order.uuid })).toMatchObject({ price: 4711 });
});

test('the products of the next price list are there before it begins, however old they are', async () => {
  const { get, sync, switches } = await startDemo('sfa', 'khoa');
  await sync.synchroniseP();
  const [product] = switches.rows('products');
  const [, current] = switches.rows('pricelists');
  const begins = (days: number) => formatUtc(Date.now() + days * 86_400_000);
  const lists = [20, 200].map((days, index) => ({
    ...{ ...current, uuid: `list ${index}`, id: 9e8 + index },
    ...{ valid_from: begins(days), valid_to: null },
  }));
  switches.put({ resource: 'pricelists', rows: lists });
  const old = { created_at: '2020-01-01 00:00:00', updated_at: '2020-01-01 00:00:00' };
  const ofLists = lists.map(({ id }, index) => ({
    ...{ ...product, uuid: `product ${index}`, id: 9e8 + index, pricelist_id: id },
    ...old,
  }));
  switches.put({ resource: 'products', rows: ofLists });
  await sync.synchroniseP();
  const found = async () => (await get(ProductService).findLocalP()).filter(({ uuid }) => uuid.startsWith('product '));
  expect((await found()).map(({ uuid }) => uuid)).toEqual(['product 0']);

  const [question] = await get(SurveyQuestionService).findLocalP();
  switches.put({ resource: 'survey-questions', rows: [{ uuid: question.uuid, pricelist_id: lists[1].id }] });
  await get(SurveyQuestionService).updateLocal(question.uuid, { pricelist_id: lists[1].id });
  await sync.synchroniseP();
  expect(await found()).toHaveLength(2);
  const asked = switches.received('*/my-products').length;
  await sync.synchroniseP();
  expect(switches.received('*/my-products')).toHaveLength(asked + 1);
});

test('what belongs to a table that the server did not give for a while comes with it, however old it is', async () => {
  const { get, sync, switches } = await startDemo('crm', 'demo');
  switches.fault({ path: '/api/document-folders', status: 403, times: 2 });
  await expect(sync.synchroniseP()).rejects.toMatchObject({ status: 403 });
  expect(await get(DocumentsService).findLocalP()).toEqual([]);
  // Where it never comes, each sync asks the others for what is new only.
  expect(await get(DocumentsService).getLatestSyncDateP()).toMatch(utcNow().slice(0, 4));
  await sync.synchroniseP();
  expect(await get(DocumentsService).findLocalP()).toHaveLength(switches.rows('documents').length);
});

test.each([
  ['joris', TaskService],
  ['pieter', DirectOrderService],
] as const)("%s's first sync brings what belongs to stores, too", async (username, type) => {
  const { get, sync } = await startDemo('crm', username);
  const count = async () => (await get<RemoteModelService<BaseModel>>(type as never).findLocalP()).length;
  await sync.synchroniseP();
  const first = await count();
  await sync.synchroniseP();
  expect(await count()).toBe(first);
});

test("a manager's first sync brings the visits of his people", async () => {
  const { get, sync, switches } = await startDemo('crm', 'fatima');
  const [manager, report] = ['fatima', 'pieter'].map(name =>
    switches.rows('users').find(row => row['username'] === name)!,
  );
  switches.put({ resource: 'users', rows: [{ uuid: report.uuid, manager_id: manager.id }] });
  await sync.synchroniseP();
  const owners = new Set((await get(VisitService).findLocalP()).map(({ owner_id }) => owner_id));
  expect(owners).toEqual(new Set([manager.id, report.id]));
});

test('a record over which the server stumbles keeps no other from going up', async () => {
  const { get, sync, switches } = await startDemo('crm', 'demo');
  const [plans, cases] = [get(AssortmentPlanService), get(CaseService)];
  await sync.synchroniseP();
  const [{ id }] = await get(AccountService).findLocalP();
  const dates = () => Promise.all([sync.getLatestSyncDateP(), plans.getLatestSyncDateP()]);
  const before = await dates();
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60_000 });
  onTestFinished(() => void vi.useRealTimers());
  const made = await plans.upsertLocalP([2031, 2032].map(year => ({ account_id: id, year })));
  await cases.upsertLocalP({ account_id: id, summary: 'Paint peels', description: 'Off the wall' });
  switches.fault({ path: '/api/assortment-plans/*', method: 'PATCH', status: 500 });
  await expect(sync.synchroniseP()).rejects.toMatchObject({ status: 500 });
  expect(await dates()).toEqual(before);
  const sent = () =>
    switches.rows('assortment-plans').filter(({ uuid }) => made.some(plan => plan.uuid === uuid)).length;
  expect(sent()).toBe(1);
  expect(await cases.findLocalP({ id: null })).toEqual([]);
  await sync.synchroniseP();
  expect(sent()).toBe(2);
});

test('a photo that the server does not take keeps no table from being up to date', async () => {
  const { get, sync, switches } = await startDemo('crm', 'demo');
  await sync.synchroniseP();
  const [photos, unitTypes] = [get(SpecificationPhotoService), get(UnitTypeService)];
  const [{ uuid }] = await get(SpecificationService).findLocalP();
  await get(DeviceFiles).write('file:///data/front.png', new Blob(['the front']));
  await photos.upsertLocalP({ type_id: photos.attachmentType, related_model_uuid: uuid, file_path: 'front.png' });
  switches.fault({ path: '/api/specifications/*/attachments', status: 500, times: 9 });
  const before = await unitTypes.getLatestSyncDateP();
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60_000 });
  onTestFinished(() => void vi.useRealTimers());
  await expect(sync.synchroniseP()).rejects.toMatchObject({ status: 500 });
  expect(await unitTypes.getLatestSyncDateP()).not.toBe(before);
});

test('what the server refuses is named and waits for its next edit, and what belongs to it waits, too', async () => {
  const { get, sync, switches, feedback, writes, server } = await startDemo('crm', 'demo');
  const [orders, lines] = [get(DirectOrderService), get(DirectOrderProductService)];
  await sync.synchroniseP();
  const unsent = get(UnsentRecords);
  const becomes = (count: number) => vi.waitFor(() => expect(unsent.count()).toBe(count), 3000);
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60_000 });
  onTestFinished(() => void vi.useRealTimers());
  const [{ id: account_id }] = await get(AccountService).findLocalP();
  const unsynced = { id: undefined, created_at: undefined, updated_at: undefined };
  await orders.upsertLocalP(anOrder({ account_id, ...unsynced }));
  await lines.upsertLocalP(aLine('line', { ...unsynced, direct_order_id: undefined }));
  const refusal = { status: 422, body: { message: 'No such price list' } };
  switches.fault({ path: '/api/direct-orders/order', method: 'PATCH', ...refusal });
  const told = vi.spyOn(feedback, 'presentI18nToast');
  const date = await sync.getLatestSyncDateP();
  writes();
  expect(await sync.synchroniseP()).toBe(true);
  expect(await sync.getLatestSyncDateP()).not.toBe(date);
  const named = { records: expect.stringContaining('(No such price list)') };
  expect(told.mock.calls.map(call => call.at(-1))).toEqual([named]);
  expect(writes()).toEqual(['PATCH direct-orders/order']);
  await becomes(2);
  await sync.synchroniseP();
  expect(writes()).toEqual([]);
  await becomes(2);

  vi.setSystemTime(Date.now() + 60_000);
  await orders.updateLocal('order', { price: 12 });
  await sync.synchroniseP();
  expect(server('direct-order-products', 'line')).toMatchObject({
    direct_order_id: server('direct-orders', 'order')!.id,
  });
  await becomes(0);
});
