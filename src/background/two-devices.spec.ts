import type { ProviderToken } from '@angular/core';
import type { BaseModel } from '../data/base.model';
import { VisitPlanApprovalStatus, VisitStatus } from '../data/entities/visits';
import { DirectOrderStatus } from '../data/entities/orders';
import { utcNow } from '../core/dates';
import { AccountService } from '../services/accounts/account.service';
import { AssortmentPlanService } from '../services/accounts/assortment-plan.service';
import { DirectOrderProductService } from '../services/orders/direct-order-product.service';
import { DirectOrderService } from '../services/orders/direct-order.service';
import { CalendarEventService } from '../services/visits/calendar-event.service';
import { StoreCalendarEventService } from '../services/visits/store-calendar-event.service';
import { StoreVisitService } from '../services/visits/store-visit.service';
import { VisitAttendeeService } from '../services/visits/visit-attendee.service';
import { VisitPlanTemplateService } from '../services/visits/visit-plan-template.service';
import { VisitPlanService } from '../services/visits/visit-plan.service';
import { VisitService } from '../services/visits/visit.service';
import { JobQueueService } from '../sync/job-queue/job-queue.service';
import type { RemoteModelService } from '../sync/remote-model.service';
import { joinDemo, startDemo } from './testing';

vi.setConfig({ testTimeout: 60_000 });

const later = () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60_000 });
  onTestFinished(() => void vi.useRealTimers());
};

type Device = Awaited<ReturnType<typeof joinDemo>>;

/** Two devices of one user after their first syncs. `send` waits for all that the work has queued. */
async function start(edition: 'crm' | 'sfa', username: string) {
  const tablet = await startDemo(edition, username);
  const phone = await joinDemo(tablet, username);
  for (const { get, jobs, sync } of [tablet, phone]) {
    await sync.synchroniseP();
    await get(JobQueueService).boot(jobs);
  }
  const sent = async (...devices: Device[]) => {
    for (const { get, sync } of devices) {
      await vi.waitFor(() => expect(get(JobQueueService).pendingJobs).toBe(0), 15_000);
      await sync.synchroniseP();
    }
  };
  return { tablet, phone, sent };
}

test.each([
  ['crm', 'joris'],
  ['sfa', 'khoa'],
] as const)(
  '%s: what is taken out of a draft plan goes from the other device, and so does the plan',
  async (edition, username) => {
    const { tablet, phone, sent } = await start(edition, username);
    const queue = tablet.get(JobQueueService);
    const [plans, visits] = [tablet.get(VisitPlanService), tablet.get(StoreVisitService)];
    const { id: owner_id } = (await plans.getAuthenticatedUserP())!;
    const period = { start_date: '2027-04-01', end_date: '2027-04-30', month: 4, year: 2027 };
    const draft = { name: 'April', owner_id, approval_status_id: VisitPlanApprovalStatus.DRAFT, ...period };
    const { uuid } = await queue.create(plans, draft);
    const accounts = (await tablet.get(AccountService).findLocalP()).slice(0, 2);
    const planned = accounts.map(account => ({ account, date: '2027-04-05', visitPlanUuid: uuid }));
    const made = await tablet
      .get(StoreCalendarEventService)
      .createVisitPlanEvents(planned, rows => queue.create(visits, rows));
    await sent(tablet, phone);
    const onPhone = async () => [
      (await phone.get(VisitPlanService).findLocalP({ uuid, deleted_at: null })).length,
      (await phone.get(VisitService).findLocalP({ visit_plan_uuid: uuid, deleted_at: null })).length,
    ];
    expect(await onPhone()).toEqual([1, 2]);

    await queue.remove(visits, made[0].visit);
    await sent(tablet, phone);
    expect(await onPhone()).toEqual([1, 1]);
    await queue.remove(plans, (await plans.findOneLocalP({ uuid }))!);
    await sent(tablet);
    phone.writes();
    await sent(phone);
    expect(await onPhone()).toEqual([0, 0]);
    await sent(phone);
    expect(phone.writes()).toEqual([]);
  },
);

test.each([
  ['crm', 'joris', 'adds a visit to'],
  ['sfa', 'khoa', 'adds a visit to'],
  ['crm', 'joris', 'notes something in'],
  ['sfa', 'khoa', 'notes something in'],
] as const)(
  '%s, %s: a draft plan deleted on one device comes back with its visits when the other %s it',
  async (edition, username, way) => {
    const { tablet, phone, sent } = await start(edition, username);
    const [queue, plans, visits] = [phone.get(JobQueueService), phone.get(VisitPlanService), phone.get(VisitService)];
    const { id: owner_id } = (await plans.getAuthenticatedUserP())!;
    const period = { start_date: '2027-04-01', end_date: '2027-04-30', month: 4, year: 2027 };
    const draft = { name: 'April', owner_id, approval_status_id: VisitPlanApprovalStatus.DRAFT, ...period };
    const { uuid } = await queue.create(plans, draft);
    const accounts = (await phone.get(AccountService).findLocalP()).slice(0, 3);
    const planned = accounts.map(account => ({ account, date: '2027-04-05', visitPlanUuid: uuid }));
    const add = (from: number, to: number) =>
      phone
        .get(StoreCalendarEventService)
        .createVisitPlanEvents(planned.slice(from, to), rows => queue.create(visits, rows));
    const [{ visit }] = await add(0, 2);
    await sent(phone, tablet);

    await tablet.get(JobQueueService).remove(tablet.get(VisitPlanService), (await plans.findOneLocalP({ uuid }))!);
    await sent(tablet);
    expect(phone.server('visit-plans', uuid)!.deleted_at).toBeTruthy();
    later();
    if (way === 'adds a visit to') await add(2, 3);
    else await queue.update(visits, visit.uuid, { visit_notes: 'Bring samples' });
    await sent(phone, tablet, phone);
    const number = way === 'adds a visit to' ? 3 : 2;
    for (const { get, server } of [phone, tablet]) {
      expect(await get(VisitPlanService).findLocalP({ uuid, deleted_at: null })).toHaveLength(1);
      const found = await get(VisitService).findLocalP({ visit_plan_uuid: uuid, deleted_at: null });
      expect(found).toHaveLength(number);
      expect(found.map(each => server('visits', each.uuid)!.deleted_at)).toEqual(found.map(() => null));
      expect(await get(VisitPlanService).countNumberOfVisitsByPlan({ uuid, owner_id, created_by_id: null })).toBe(
        number,
      );
    }
  },
);

test('a plan that was submitted on one device is not deleted by the full sync of the other', async () => {
  const { tablet, phone } = await start('crm', 'joris');
  const [plan] = await phone.get(VisitPlanService).findLocalP({ approval_status_id: VisitPlanApprovalStatus.DRAFT });
  await tablet.get(VisitPlanService).updateLocal(plan.uuid, { request_approval: 1 });
  await tablet.jobs.singleEntitySync({ table: 'visit_plans', uuid: plan.uuid, options: { syncApproval: true } });
  later();
  await phone.get(VisitPlanService).deleteP(plan);
  phone.writes();
  await phone.sync.synchroniseP();
  expect(phone.writes()).toEqual([]);
  expect(phone.server('visit-plans', plan.uuid)!.deleted_at ?? null).toBeNull();
  expect(await phone.get(VisitPlanService).findOneLocalP({ uuid: plan.uuid })).toMatchObject({
    deleted_at: null,
    approval_status_id: VisitPlanApprovalStatus.IN_APPROVAL,
  });
  expect((await phone.get(VisitService).findLocalP({ visit_plan_uuid: plan.uuid, deleted_at: null })).length).toBe(
    (await tablet.get(VisitService).findLocalP({ visit_plan_uuid: plan.uuid, deleted_at: null })).length,
  );
});

test('a line taken out of a draft order, and the order itself, go from the other device', async () => {
  const { tablet, phone, sent } = await start('sfa', 'khoa');
  const queue = tablet.get(JobQueueService);
  const [orders, lines] = [tablet.get(DirectOrderService), tablet.get(DirectOrderProductService)];
  const [account] = await tablet.get(AccountService).findLocalP();
  const { uuid } = await queue.create(orders, {
    account_id: account.id!,
    pricelist_id: 1,
    campaign_id: 0,
    order_date: utcNow(),
    status_id: DirectOrderStatus.OPEN,
    owner_id: (await orders.getAuthenticatedUserP())!.id,
  });
  const rows = [1, 2].map(product_id => ({ product_id, quantity: 1, price: 1, direct_order_uuid: uuid }));
  const [line] = await queue.create(lines, rows);
  await sent(tablet, phone);
  const onPhone = async () => [
    (await phone.get(DirectOrderService).findLocalP({ uuid, deleted_at: null })).length,
    (await phone.get(DirectOrderProductService).findLocalP({ direct_order_uuid: uuid, deleted_at: null })).length,
  ];
  expect(await onPhone()).toEqual([1, 2]);
  await queue.remove(lines, line);
  await sent(tablet, phone);
  expect(await onPhone()).toEqual([1, 1]);
  await queue.remove(orders, (await orders.findOneLocalP({ uuid }))!);
  await sent(tablet, phone);
  expect((await onPhone())[0]).toBe(0);
});

/** A visit of the user that is ahead, with somebody who takes part. */
async function findVisit({ get }: Device, where: object = { visit_plan_uuid: null }) {
  const visits = get(VisitService);
  const { id: owner_id } = (await visits.getAuthenticatedUserP())!;
  const ahead = { owner_id, deleted_at: null, status_id: VisitStatus.PLANNED, ...where };
  const taking = await get(VisitAttendeeService).findLocalP();
  for (const visit of await visits.findLocalP(ahead)) {
    const attendee = taking.find(({ targetable_id }) => visit.id && targetable_id === visit.id);
    if (attendee) return { visit, attendee };
  }
  throw new Error('no visit');
}

test.each([
  ['visit', 'crm', 'demo', VisitService, async (device: Device) => (await findVisit(device)).visit],
  ['attendee', 'crm', 'demo', VisitAttendeeService, async (device: Device) => (await findVisit(device)).attendee],
  ['attendee', 'sfa', 'khoa', VisitAttendeeService, async (device: Device) => (await findVisit(device, {})).attendee],
  [
    'assortment plan',
    'crm',
    'demo',
    AssortmentPlanService,
    async ({ get }: Device) => (await get(AssortmentPlanService).findOneLocalP())!,
  ],
] as const)('a deleted %s of the edition %s goes from the other device', async (_name, edition, user, type, find) => {
  const { tablet, phone, sent } = await start(edition, user);
  const [here, there] = [tablet, phone].map(({ get }) => get(type as ProviderToken<RemoteModelService<BaseModel>>));
  // The first sync brings some accounts after what belongs to them.
  for (const device of [tablet, phone]) await device.sync.synchroniseP();
  const record = await find(tablet);
  const count = (await there.findLocalP()).length;
  expect(await there.findLocalP({ uuid: record.uuid })).toHaveLength(1);
  await here.deleteP(record);
  if (edition === 'sfa') await tablet.jobs.singleEntitySync({ table: record.table, uuid: record.uuid });
  await sent(tablet, phone);
  expect(await there.findLocalP()).toHaveLength(count - 1);
  expect(await there.findLocalP({ uuid: record.uuid, deleted_at: null })).toEqual([]);
});

test('who is in a visit that was deleted on the other device keeps it with what he notes', async () => {
  const { tablet, phone } = await start('sfa', 'khoa');
  const [visits, queue] = [phone.get(VisitService), phone.get(JobQueueService)];
  const { id: owner_id } = (await visits.getAuthenticatedUserP())!;
  const free = { owner_id, visit_plan_uuid: null, deleted_at: null, status_id: VisitStatus.PLANNED };
  const visit = (await visits.findLocalP(free)).find(({ id }) => id)!;
  const store = async (changes: Partial<typeof visit>) => {
    await queue.update(visits, visit.uuid, changes);
    await vi.waitFor(() => expect(queue.pendingJobs).toBe(0), 15_000);
  };
  await store({ status_id: VisitStatus.IN_PROGRESS });
  await tablet.get(VisitService).deleteP(visit);
  await tablet.jobs.singleEntitySync({ table: 'visits', uuid: visit.uuid });
  later();
  await phone.sync.synchroniseP();
  const event = (await phone.get(CalendarEventService).findOneLocalP({ eventable_uuid: visit.uuid }))!;
  expect(phone.server('calendar-events', event.uuid)!.deleted_at).toBeTruthy();
  await store({ status_id: VisitStatus.COMPLETED, visit_notes: 'Sold out' });
  expect(phone.server('visits', visit.uuid)).toMatchObject({ visit_notes: 'Sold out', deleted_at: null });
  // No list has a visit without its time.
  expect(phone.server('calendar-events', event.uuid)).toMatchObject({ deleted_at: null });
});

test.each([
  ['crm', 'demo'],
  ['sfa', 'khoa'],
] as const)(
  '%s: a visit that is moved while the other device deletes it takes place at its new time',
  async (edition, username) => {
    const { tablet, phone, sent } = await start(edition, username);
    const { visit } = await findVisit(tablet, edition === 'sfa' ? {} : undefined);
    await phone.get(VisitService).deleteP((await phone.get(VisitService).findOneLocalP({ uuid: visit.uuid }))!);
    await phone.jobs.singleEntitySync({ table: 'visits', uuid: visit.uuid });
    await sent(phone);
    later();
    const events = tablet.get(CalendarEventService);
    const { uuid } = (await events.findOneLocalP({ eventable_uuid: visit.uuid }))!;
    const moved = '2027-04-05 08:00:00';
    if (edition === 'sfa') await tablet.get(JobQueueService).update(events, uuid, { start: moved });
    else await events.updateLocal(uuid, { start: moved });
    await sent(tablet, tablet, phone);
    expect(phone.server('visits', visit.uuid)).toMatchObject({ deleted_at: null });
    expect(phone.server('calendar-events', uuid)).toMatchObject({ deleted_at: null, start: moved });
    for (const { get } of [tablet, phone]) {
      expect(await get(VisitService).findLocalP({ uuid: visit.uuid, deleted_at: null })).toHaveLength(1);
      expect(await get(CalendarEventService).findLocalP({ uuid, deleted_at: null })).toMatchObject([{ start: moved }]);
    }
  },
);

test('a changed draft plan that the server cannot read keeps nothing else from going up', async () => {
  const { get, sync, switches, server } = await startDemo('crm', 'joris');
  await sync.synchroniseP();
  later();
  const plans = get(VisitPlanService);
  const [plan] = await plans.findLocalP({ approval_status_id: VisitPlanApprovalStatus.DRAFT });
  await plans.updateLocal(plan.uuid, { name: 'May' });
  const template = await get(VisitPlanTemplateService).upsertLocalP({ name: 'Round', details: '[]' });
  switches.fault({ path: `/api/visit-plans/${plan.uuid}`, method: 'GET', status: 500 });
  await expect(sync.synchroniseP()).rejects.toMatchObject({ status: 500 });
  expect(server('visit-plan-templates', template.uuid)).toMatchObject({ name: 'Round' });
});

test.each([
  ['deletion not sent yet', ''],
  ['deletion sent but for its time', 'calendar-events'],
  ['deletion sent but for who takes part', 'attendees'],
])('a visit that one device deletes and the other changes keeps what belongs to it: %s', async (_name, failing) => {
  const { tablet, phone } = await start('crm', 'demo');
  later();
  const { switches } = phone;
  const visits = phone.get(VisitService);
  const { visit, attendee } = await findVisit(phone);
  const { uuid } = visit;
  // Of all these only the visit has a time of the server, whose clock is ahead.
  switches.clockOffset(5000);
  switches.put({ resource: 'visits', rows: [{ uuid }] });
  await phone.sync.synchroniseP();
  await visits.deleteP((await visits.findOneLocalP({ uuid }))!);
  if (failing) {
    switches.fault({ path: `/api/${failing}/*`, method: 'DELETE', status: 503 });
    await expect(phone.sync.synchroniseP()).rejects.toThrow();
  }
  vi.setSystemTime(Date.now() + 10_000);
  await tablet.get(VisitService).updateLocal(uuid, { visit_notes: 'Sold out' });
  for (const { sync } of [tablet, phone, tablet]) await sync.synchroniseP();
  expect(phone.server('visits', uuid)).toMatchObject({ visit_notes: 'Sold out', deleted_at: null });
  for (const { get, server } of [tablet, phone]) {
    const event = (await get(CalendarEventService).findOneLocalP({ eventable_uuid: uuid, deleted_at: null }))!;
    expect(server('calendar-events', event.uuid)).toMatchObject({ deleted_at: null });
    expect(await get(VisitAttendeeService).findOneLocalP({ uuid: attendee.uuid })).toMatchObject({ deleted_at: null });
    expect(server('attendees', attendee.uuid)).toMatchObject({ deleted_at: null });
  }
});
