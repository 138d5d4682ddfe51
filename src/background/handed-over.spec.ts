import { DatabaseService } from '../data/database.service';
import { VisitStatus, VisitSurvey } from '../data/entities/visits';
import { AccountOwnerDelegationService } from '../services/accounts/account-owner-delegation.service';
import { AccountService } from '../services/accounts/account.service';
import { OpportunityService } from '../services/crm/opportunity.service';
import { CalendarEventService } from '../services/visits/calendar-event.service';
import { VisitPlanService } from '../services/visits/visit-plan.service';
import { VisitService } from '../services/visits/visit.service';
import { joinDemo, startDemo } from './testing';

vi.setConfig({ testTimeout: 90_000 });

const later = () => vi.setSystemTime(Date.now() + 600_000);

async function start(edition: 'crm' | 'sfa', username: string) {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() });
  onTestFinished(() => void vi.useRealTimers());
  const app = await startDemo(edition, username);
  const idOf = (name: string) => app.switches.rows('users').find(row => row['username'] === name)!.id!;
  return { ...app, me: idOf(username), colleague: idOf('guest') };
}

async function syncTwice({ sync }: Pick<Awaited<ReturnType<typeof startDemo>>, 'sync'>): Promise<void> {
  for (let round = 0; round < 2; round++) {
    await sync.synchroniseP();
    later();
  }
}

/** What the device has of each table; files by the server's name of them. */
async function contentsOf({ get }: Pick<Awaited<ReturnType<typeof startDemo>>, 'get'>): Promise<Map<string, string[]>> {
  const connection = get(DatabaseService).getConnection();
  const tables = connection.entityMetadatas.filter(table => table.findColumnWithPropertyName('synced_at'));
  const contents = new Map<string, string[]>();
  for (const { tableName } of tables) {
    const name = tableName === 'attachments' ? 'coalesce(remote_uuid, uuid)' : 'uuid';
    const rows: { name: string }[] = await connection.query(
      `SELECT ${name} AS name FROM "${tableName}" WHERE deleted_at IS NULL ORDER BY name`,
    );
    contents.set(
      tableName,
      rows.map(row => row.name),
    );
  }
  return contents;
}

const HANDED_OVER = ['accounts', 'visits', 'visit-plans', 'account-opportunities', 'direct-orders', 'specifications'];

/** All of it is older than the user's last sync: only the owner has changed since. */
test.each([
  ['crm', 'demo'],
  ['crm', 'joris'],
  ['sfa', 'khoa'],
] as const)('%s, %s: what a colleague hands over arrives with all that belongs to it', async (edition, username) => {
  const app = await start(edition, username);
  const { switches, me, colleague } = app;
  const handed = HANDED_OVER.map(resource => {
    const own = switches.rows(resource).filter(row => row.owner_id === me && !row.deleted_at);
    return { resource, uuids: own.filter((_, index) => index % 2).map(({ uuid }) => uuid) };
  });
  const give = (owner_id: number) => {
    for (const { resource, uuids } of handed) {
      if (uuids.length) switches.put({ resource, rows: uuids.map(uuid => ({ uuid, owner_id })) });
    }
  };
  give(colleague);
  later();
  await syncTwice(app);
  give(me);
  later();
  if (edition === 'sfa') {
    // The connection breaks after the visits have arrived, before their people.
    switches.fault({ path: '/api/attendees', status: 503 });
    await expect(app.sync.synchroniseP()).rejects.toMatchObject({ status: 503 });
    later();
  }
  await syncTwice(app);
  const newDevice = await joinDemo(app, username);
  await syncTwice(newDevice);
  const whole = await contentsOf(newDevice);
  const here = await contentsOf(app);
  const missing = [...whole].map(([table, names]) => [
    table,
    names.filter(name => !here.get(table)!.includes(name)).length,
  ]);
  expect(missing.filter(([, number]) => number)).toEqual([]);
});

test.each([
  ['crm', 'demo', VisitService, { status_id: VisitStatus.PLANNED, visit_plan_uuid: null }],
  ['crm', 'demo', OpportunityService, {}],
  ['sfa', 'khoa', VisitService, { status_id: VisitStatus.PLANNED, visit_plan_uuid: null }],
] as const)('%s, %s: what a colleague takes over leaves, and nothing else does', async (...given) => {
  const [edition, username, type, open] = given;
  const app = await start(edition, username);
  await syncTwice(app);
  const { switches, get, me, colleague } = app;
  const service = get<VisitService>(type as never);
  const own = () => service.findLocalP({ ...open, owner_id: me, deleted_at: null });
  const [taken, ...others] = await own();
  switches.put({ resource: service.modelApiPath, rows: [{ uuid: taken.uuid, owner_id: colleague }] });
  later();
  await syncTwice(app);
  expect((await own()).map(({ uuid }) => uuid)).toEqual(others.map(({ uuid }) => uuid));
});

test.each([
  ['crm', 'joris'],
  ['sfa', 'khoa'],
] as const)(
  '%s, %s: a plan that a colleague takes over leaves with the visits that are ahead',
  async (edition, username) => {
    const app = await start(edition, username);
    await syncTwice(app);
    const { switches, get, me, colleague } = app;
    const visits = get(VisitService);
    const planned = () => visits.findLocalP({ owner_id: me, status_id: VisitStatus.PLANNED, deleted_at: null });
    const before = await planned();
    const { visit_plan_uuid } = before.find(visit => visit.visit_plan_uuid)!;
    const isTaken = (visit: { visit_plan_uuid: string | null }) => visit.visit_plan_uuid === visit_plan_uuid;
    const give = (resource: string, uuids: string[]) =>
      switches.put({ resource, rows: uuids.map(uuid => ({ uuid, owner_id: colleague })) });
    const [noted, begun, ...taken] = before.filter(isTaken);
    await visits.updateLocal(begun.uuid, { status_id: VisitStatus.IN_PROGRESS });
    await app.jobs.singleEntitySync({ table: 'visits', uuid: begun.uuid });
    give(
      'visits',
      [noted, begun, ...taken].map(({ uuid }) => uuid),
    );
    give('visit-plans', [visit_plan_uuid!]);
    await visits.updateLocal(noted.uuid, { visit_notes: 'Written without a network' });
    later();
    await syncTwice(app);
    const left = (await planned()).map(({ uuid }) => uuid).filter(uuid => uuid !== noted.uuid);
    expect(left).toEqual(before.filter(visit => !isTaken(visit)).map(({ uuid }) => uuid));
    expect(await get(VisitPlanService).findLocalP({ uuid: visit_plan_uuid, deleted_at: null })).toEqual([]);
    // Whoever is in a store must find his way back to it.
    const event = (await get(CalendarEventService).findOneLocalP({ eventable_uuid: begun.uuid }))!;
    const agenda = await visits.findSfaPeriodhAgenda({ date: `${event.start!.replace(' ', 'T')}Z` });
    expect(agenda.map(({ uuid }) => uuid)).toContain(begun.uuid);
    await app.jobs.singleEntitySync({ table: 'visits', uuid: noted.uuid });
    expect(app.server('visits', noted.uuid)).toMatchObject({
      ...{ owner_id: colleague, visit_notes: 'Written without a network' },
    });
  },
);

test('what belongs to somebody who joins the team arrives, however old it is', async () => {
  const app = await start('sfa', 'demo');
  const { switches, get, me } = app;
  const { uuid, id } = switches.rows('users').find(({ username }) => username === 'khoa')!;
  const move = (manager_id: number | null) => switches.put({ resource: 'users', rows: [{ uuid, manager_id }] });
  const accounts = switches.rows('accounts').filter(row => row.owner_id === id && !row.deleted_at);
  const arrived = async () => (await get(AccountService).findLocalP({ owner_id: id!, deleted_at: null })).length;
  move(null);
  await syncTwice(app);
  expect(await arrived()).toBeLessThan(accounts.length);
  move(me);
  await syncTwice(app);
  expect(await arrived()).toBe(accounts.length);
});

test('who replaces somebody else as the one who stands in for a colleague gets the same accounts', async () => {
  const app = await start('sfa', 'khoa');
  const { switches, get, me, colleague } = app;
  const delegations = switches.rows('owner-delegations').map(({ uuid }) => uuid);
  const give = (target_user_id: number) =>
    switches.put({ resource: 'owner-delegations', rows: delegations.map(uuid => ({ uuid, target_user_id })) });
  give(colleague);
  await syncTwice(app);
  give(me);
  await syncTwice(app);
  const accounts = switches.rows('account-owner-delegations');
  expect(await get(AccountOwnerDelegationService).findLocalP()).toHaveLength(accounts.length);
});

test("a visit at somebody else's account brings the account; a survey comes with a visit, however old both are", async () => {
  const app = await start('crm', 'pieter');
  await syncTwice(app);
  const { switches, get, me } = app;
  const known = new Set((await get(AccountService).findLocalP()).map(({ id }) => id));
  const account = switches.rows('accounts').find(row => !known.has(row.id!) && !row.deleted_at)!;
  const visit = switches.rows('visits').find(row => row.owner_id === me && !row['visit_plan_id'])!;
  const event = switches.rows('calendar-events').find(row => row['eventable_id'] === visit.id)!;
  const id = 9_900_001;
  switches.put({ resource: 'visits', rows: [{ ...visit, uuid: 'new', id, account_id: account.id }] });
  switches.put({
    resource: 'calendar-events',
    rows: [{ ...event, uuid: 'event', id, eventable_id: id, eventable_uuid: 'new' }],
  });
  const links = switches.rows('visit-surveys');
  const planned = (await get(VisitService).findLocalP()).find(
    row => !links.some(link => link['visit_id'] === row.id),
  )!.id;
  const added = [id, planned!].map(visit_id => ({ ...links[0], uuid: `link ${visit_id}`, id: visit_id, visit_id }));
  switches.put({ resource: 'visit-surveys', rows: added });
  later();
  await syncTwice(app);
  expect(await get(AccountService).findOneLocalP({ id: account.id! })).toMatchObject({ uuid: account.uuid });
  for (const { visit_id, survey_id } of added as { visit_id: number; survey_id?: unknown }[]) {
    const surveys = await get(DatabaseService).getRepository(VisitSurvey).findBy({ visit_id });
    expect(surveys).toMatchObject([{ survey_id }]);
  }
});
