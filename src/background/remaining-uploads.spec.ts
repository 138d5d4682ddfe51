import { AccountContactService } from '../services/accounts/account-contact.service';
import { AccountService } from '../services/accounts/account.service';
import { AddressService } from '../services/accounts/address.service';
import { ModelClassName } from '../services/common/model-classes';
import { CaseService } from '../services/crm/case.service';
import { TaskService } from '../services/crm/task.service';
import { DirectOrderProductService } from '../services/orders/direct-order-product.service';
import { DirectOrderHandlingList } from '../services/orders/direct-order-handling-list';
import { DirectOrderService } from '../services/orders/direct-order.service';
import { aLine, anOrder } from '../services/orders/testing';
import { VisitService } from '../services/visits/visit.service';
import { RefusedRecords } from '../sync/refused-records';
import { startDemo } from './testing';
import { UnsentRecords } from './unsent-records';

vi.setConfig({ testTimeout: 60_000 });

const unsynced = { id: undefined, created_at: undefined, updated_at: undefined };

/** A user whose own steps send none of these tables. */
async function start() {
  const app = await startDemo('crm', 'pieter');
  await app.sync.synchroniseP();
  const [{ id: account_id }] = await app.get(AccountService).findLocalP();
  const newTask = (subject: string) =>
    app.get(TaskService).upsertLocalP({
      ...{ subject, description: '', completion_percentage: 0, account_id: 0, project_id: 0 },
      ...{ owner_id: 1, status_id: 350001, category_id: 450001, priority_id: 460001 },
      ...{ due_datetime: '2027-01-01 10:00:00', taskable_id: account_id!, taskable_type: ModelClassName.ACCOUNT },
    });
  app.writes();
  return { ...app, account_id, newTask };
}

function aMinuteLater() {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60_000 });
  onTestFinished(() => void vi.useRealTimers());
}

test('whatever was entered goes up after the last step, whoever entered it, and only once', async () => {
  const { get, sync, writes, server, problems, account_id, newTask } = await start();
  const task = await newTask('Call back');
  const person = { language_id: 250001, status_id: 240001, first_name: 'Ann', last_name: 'Lee', full_name: 'Ann Lee' };
  const [contact] = await get(AccountContactService).upsertLocalP([{ account_id: account_id!, ...person }]);
  await get(CaseService).upsertLocalP({ account_id, summary: 'Paint peels', description: 'Off the wall' });
  const address = await get(AddressService).upsertLocalP({ account_id: account_id!, address: 'Harbour 1', type_id: 1 });
  const order = await get(DirectOrderService).upsertLocalP(anOrder({ account_id, ...unsynced }));
  await get(DirectOrderProductService).upsertLocalP(aLine('line', { ...unsynced, direct_order_id: undefined }));
  await get(DirectOrderHandlingList).add(order.uuid);

  await sync.synchroniseP();
  expect(writes().sort()).toEqual(
    [
      'PATCH direct-orders/order',
      'PATCH direct-order-products/line',
      'POST direct-orders/send-to-order-handling',
      `PATCH tasks/${task.uuid}`,
      'POST /cm/cmapi/cases',
      `PATCH contacts/${contact.uuid}`,
      `PATCH addresses/${address.uuid}`,
    ].sort(),
  );
  expect(server('contacts', contact.uuid)).toMatchObject({ full_name: 'Ann Lee' });
  expect(server('direct-order-products', 'line')).toMatchObject({
    direct_order_id: server('direct-orders', 'order')!.id,
  });
  expect((await get(CaseService).findLocalP()).map(({ id }) => !!id)).toEqual([true]);
  await sync.synchroniseP();
  expect(writes()).toEqual([]);
  expect(problems()).toEqual([]);
});

test('a table that the server does not let the user read keeps no other from going up', async () => {
  const { get, sync, switches, server, account_id, newTask } = await start();
  const { uuid } = await newTask('Call back');
  await sync.synchroniseP();
  aMinuteLater();
  await get(TaskService).updateLocal(uuid, { subject: 'Call again' });
  const address = await get(AddressService).upsertLocalP({ account_id: account_id!, address: 'Harbour 1', type_id: 1 });
  switches.fault({ path: '/api/tasks', status: 403, times: 9 });
  await sync.synchroniseP();
  expect(server('addresses', address.uuid)).toMatchObject({ address: 'Harbour 1' });
});

test("a colleague's later change of such a record is not overwritten", async () => {
  const { get, sync, switches, server, newTask } = await start();
  const { uuid } = await newTask('Call back');
  await sync.synchroniseP();
  await get(TaskService).updateLocal(uuid, { subject: 'Mine' });
  aMinuteLater();
  switches.put({ resource: 'tasks', rows: [{ uuid, subject: 'Later' }] });
  await sync.synchroniseP();
  expect(server('tasks', uuid)).toMatchObject({ subject: 'Later' });
  expect(await get(TaskService).findOneLocalP({ uuid })).toMatchObject({ subject: 'Later' });
});

test('a case whose answer got lost is not sent again', async () => {
  const { get, sync, switches, account_id } = await start();
  const cases = switches.rows('cases').length;
  await get(CaseService).upsertLocalP({ account_id, summary: 'Paint peels ', description: 'Off the wall' });
  switches.fault({ path: '/cm/cmapi/cases', method: 'POST', loseAnswer: true });
  await expect(sync.synchroniseP()).rejects.toThrow();
  await sync.synchroniseP();
  expect(switches.rows('cases')).toHaveLength(cases + 1);
  expect(await get(CaseService).findLocalP()).toMatchObject([{ id: expect.any(Number) }]);
});

test('a refused record is named, stays counted and is sent again once it was edited', async () => {
  const { get, sync, switches, writes, feedback, newTask } = await start();
  const unsent = get(UnsentRecords);
  const becomes = (count: number) => vi.waitFor(() => expect(unsent.count()).toBe(count), 3000);
  const [refused, taken] = [await newTask('Call back'), await newTask('Write')];
  const told = vi.spyOn(feedback, 'presentI18nToast');
  const refusal = { path: `/api/tasks/${refused.uuid}`, status: 422, body: { message: 'Owner unknown' } };
  switches.fault({ ...refusal, method: 'PATCH' });
  await sync.synchroniseP();
  expect(writes()).toContain(`PATCH tasks/${taken.uuid}`);
  expect(told.mock.lastCall!.at(-1)).toEqual({ records: 'models.tasks: Call back (Owner unknown)' });
  await becomes(1);
  await sync.synchroniseP();
  await becomes(1);
  expect(writes()).toEqual([]);
  expect(await get(RefusedRecords).readStates()).toHaveLength(1);

  aMinuteLater();
  await get(TaskService).updateLocal(refused.uuid, { owner_id: 2 });
  await sync.synchroniseP();
  expect(writes()).toEqual([`PATCH tasks/${refused.uuid}`]);
  await becomes(0);
  expect(await get(RefusedRecords).readStates()).toEqual([]);
});

test('a visit that the user reaches by other permissions is sent with what he did there', async () => {
  const { get, sync, switches, server, writes } = await start();
  const visits = get(VisitService);
  const user = (await visits.getAuthenticatedUserP())!;
  const row = { ...switches.rows('visits')[0], uuid: 'visit', owner_id: user.id!, visit_plan_uuid: null };
  switches.put({ resource: 'visits', rows: [row] });
  await visits.storeFromServer([switches.rows('visits').find(({ uuid }) => uuid === 'visit')!]);
  await visits.updateLocal('visit', { checkin_latitude: '9' });
  await sync.synchroniseP();
  expect(writes()).toEqual(['PATCH visits/visit']);
  expect(server('visits', 'visit')).toMatchObject({ checkin_latitude: '9' });
});
