import type { Row } from './demo/types.ts';
import { demoData, listPath, startTestBackend, type Call, type TestBackend } from './testing.ts';

const account = (id: number, more: Partial<Row> = {}): Row => ({ uuid: `account-${id}`, id, owner_id: 1, ...more });
const visitClass = 'TarvikPackages\\CrmModel\\Models\\Visit';

let backend: TestBackend;
let ann: Call;
let ben: Call;

beforeAll(async () => {
  backend = await startTestBackend(
    demoData({
      accounts: [account(1, { name: 'One' }), account(2, { parent_id: 1 }), account(3, { owner_id: 2 })],
      addresses: [{ uuid: 'address-1', id: 1, account_id: 1, city: 'Delft' }],
      visits: [
        { uuid: 'visit-1', id: 1, account_id: 1, status_id: 350003, checkout_datetime: '2024-01-02 10:00:00' },
        { uuid: 'visit-2', id: 2, account_id: 1, status_id: 350003, checkout_datetime: '2024-01-03 10:00:00' },
        { uuid: 'visit-3', id: 3, account_id: 1, status_id: 350001, checkout_datetime: '2024-01-04 10:00:00' },
      ],
      'calendar-events': [{ uuid: 'event-2', id: 1, eventable_type: visitClass, eventable_id: 2, start: 'noon' }],
      surveys: [{ uuid: 'survey-1', id: 1, title: 'Shelf' }],
      'visit-surveys': [1, 2, 3].map(id => ({ uuid: `link-${id}`, visit_id: id, survey_id: 1 })),
    }),
  );
  ann = await backend.as('ann');
  ben = await backend.as('ben');
});
beforeEach(() => backend.switches.reset());
afterAll(() => backend.close());

describe('lists', () => {
  it('come in pages that say how many there are', async () => {
    const pages = [await ann('GET', 'accounts?limit=2'), await ann('GET', 'accounts?limit=2&page=2')];
    expect(pages.map(({ data }) => (data as unknown as Row[]).map(({ id }) => id))).toEqual([[1, 2], [3]]);
    expect(pages[1]?.meta?.pagination).toMatchObject({ total: 3, count: 1, current_page: 2, total_pages: 2 });
  });

  it('show a change at once although pages are remembered', async () => {
    await ann('GET', 'accounts');
    await ann('DELETE', 'accounts/account-1');
    expect((await ann('GET', 'accounts')).meta?.pagination.total).toBe(2);
  });

  it('bring related records, also filtered ones with their own relations', async () => {
    const include = 'primaryAddress,lastVisit:status_id(350003),lastDirectOrder';
    const { data } = await ann<Row[]>('GET', listPath('mobile-app/my-accounts', { include, appends: 'false' }));
    expect(data.map(({ id }) => id)).toEqual([1, 2]);
    expect(data[0]).toMatchObject({
      primaryAddress: { data: { city: 'Delft' } },
      lastVisit: { data: { uuid: 'visit-2', calendarEvent: { data: { start: 'noon' } } } },
    });
    expect(data[0]).not.toHaveProperty('lastDirectOrder');
  });

  it('give only the fields asked for, and one row for each linked record in question', async () => {
    const ids = await ann('GET', listPath('accounts', { fields: 'id', appends: 'false', limit: 1000 }));
    expect(ids.data).toEqual([{ id: 1 }, { id: 2 }, { id: 3 }]);
    const query = { condition: 'AND', rules: [{ field: 'visits.id', operator: 'in', value: ['1', '3'] }] };
    const { data } = await ann<Row[]>('GET', listPath('surveys', { query, fields: 'surveys.*,visits.id' }));
    expect(data.map(row => [row['title'], row['visits.id']])).toEqual([
      ['Shelf', 1],
      ['Shelf', 3],
    ]);
  });

  it('show a manager what his team owns', async () => {
    expect((await ben('GET', 'mobile-app/my-accounts')).meta?.pagination.total).toBe(3);
  });
});

describe('single records', () => {
  it('are created and changed by uuid, with the stamps of the server', async () => {
    backend.switches.clockOffset(3600_000);
    const sent = { uuid: 'new', id: null, name: 'New', synced_at: 'x', updated_at: '2001-01-01 00:00:00' };
    const created = await ann('PATCH', 'accounts/new', sent);
    expect(created.data).toMatchObject({ uuid: 'new', id: 4, owner_id: 1, name: 'New' });
    expect(created.data).not.toHaveProperty('synced_at');
    expect(Date.parse(`${created.data.updated_at}Z`)).toBeGreaterThan(Date.now() + 3500_000);
    const changed = await ben('PATCH', 'accounts/new', { name: 'Newer', owner_id: null });
    expect(changed.data).toMatchObject({ id: 4, owner_id: 1, name: 'Newer' });
  });

  it('know both forms of a link', async () => {
    const plan = await ann('PATCH', 'visit-plans/plan', { name: 'May' });
    const visit = await ann('PATCH', 'visits/v', { visit_plan_uuid: 'plan', activity_type_ids: '[3,5]' });
    expect(visit.data).toMatchObject({ visit_plan_id: plan.data.id, activity_type_ids: [3, 5] });
  });

  it('answer 404 when read and 422 when deleted once they are gone, and come back by PATCH', async () => {
    expect((await ann('DELETE', 'accounts/account-1')).status).toBe(200);
    expect((await ann('DELETE', 'accounts/account-1')).status).toBe(422);
    expect((await ann('GET', 'accounts/account-1')).status).toBe(404);
    expect((await ann<Row[]>('GET', 'accounts/deleted?since=2016-01-01T00:00:00+02:00')).data).toHaveLength(1);
    expect((await ann('PATCH', 'accounts/account-1', { deleted_at: null })).data.id).toBe(1);
    expect((await ann('GET', 'accounts/account-1')).status).toBe(200);
  });

  it('refuse the uuid of a deleted order line', async () => {
    await ann('PATCH', 'direct-order-products/line', { quantity: 1 });
    await ann('DELETE', 'direct-order-products/line');
    const again = await ann('PATCH', 'direct-order-products/line', { quantity: 1 });
    expect(again).toMatchObject({ status: 500, message: expect.stringContaining('SQLSTATE[23000]') as string });
  });
});

describe('approval', () => {
  const pending = { condition: 'AND', rules: [{ field: 'status_id', operator: 'equal', value: 580003 }] };

  it('goes from the request over the manager’s step to the plan, once', async () => {
    await ann('PATCH', 'visit-plans/plan', { name: 'May', approval_status_id: 590003 });
    const requested = await ann('PUT', 'visit-plans/plan/request-approval', { notes: 'please' });
    expect(requested.data).toMatchObject({ approval_status_id: 590002, notes: 'please' });
    const refused = await ann('PUT', 'visit-plans/plan/request-approval', {});
    expect(refused).toMatchObject({ status: 422, message: 'Approval status is not open', status_code: 422 });

    const [step] = (await ben<Row[]>('GET', listPath('approvals', { query: pending }))).data;
    expect(step).toMatchObject({ approver_id: 2, approvable_id: requested.data.id });
    await ben('PATCH', `approvals/${step?.uuid}`, { ...step, status_id: 580004 });
    expect((await ann('GET', 'visit-plans/plan')).data).toMatchObject({ approval_status_id: 590003 });
    expect((await ben('PATCH', `approvals/${step?.uuid}`, { ...step, status_id: 580005 })).status).toBe(422);
    expect((await ann('PUT', 'visit-plans/plan/recall-approval', {})).data['approval_status_id']).toBe(590003);
  });

  it('can be recalled while it waits', async () => {
    await ann('PATCH', 'visit-plans/plan', {});
    await ann('PUT', 'visit-plans/plan/request-approval', {});
    expect((await ann('PUT', 'visit-plans/plan/recall-approval', {})).data['approval_status_id']).toBe(590001);
    expect((await ben('GET', listPath('approvals', { query: pending }))).data).toEqual([]);
  });

  it('needs nobody for a user without a manager', async () => {
    await ben('PATCH', 'direct-orders/order', {});
    const { data } = await ben('PUT', 'direct-orders/order/request-approval', {});
    expect(data['approval_status_id']).toBe(590003);
  });
});

it('keeps uploaded files with their record and finds them by name', async () => {
  const token = (await signIn())['varnhold-jwt'];
  const form = new FormData();
  form.set('attachment_type_id', '220053');
  form.set('attachment_meta', '[{"caption":"Door"}]');
  form.set('file', new Blob(['picture'], { type: 'image/jpeg' }), 'door.jpg');
  const headers = { Authorization: `Bearer ${token}` };
  await fetch(`${backend.url}/api/visits/visit-1/attachments`, { method: 'POST', body: form, headers });
  const rules = [
    { field: 'path', operator: 'equal', value: 'door.jpg' },
    { field: 'visits.uuid', operator: 'in', value: ['visit-1'] },
  ];
  const path = listPath('attachments', { query: { condition: 'AND', rules }, include: 'visits' });
  const [row] = (await ann<Row[]>('GET', path)).data;
  expect(row).toMatchObject({ type_id: 220053, meta: [{ caption: 'Door' }], visits: { data: [{ id: 1 }] } });
  const file = await fetch(`${backend.url}/api/attachments/${row?.uuid}/download`);
  expect([file.headers.get('content-type'), await file.text()]).toEqual(['image/jpeg', 'picture']);
});

const signIn = async (password = 'demo1234'): Promise<Record<string, string>> => {
  const body = JSON.stringify({ username: 'ann', password });
  const headers = { 'Content-Type': 'application/json' };
  const answer = await fetch(`${backend.url}/auth/auth/login`, { method: 'POST', headers, body });
  return (await answer.json()) as Record<string, string>;
};

it('lets in only whom it knows', async () => {
  expect(await signIn('wrong')).not.toHaveProperty('varnhold-jwt');
  const token = (await signIn())['varnhold-jwt']!;
  const status = async (Authorization: string) =>
    (await fetch(`${backend.url}/api/whoami`, { headers: { Authorization } })).status;
  expect([await status(''), await status(`Bearer ${token}x`), await status(`Bearer ${token}`)]).toEqual([
    401, 401, 200,
  ]);
  expect((await ann('GET', 'whoami')).data).toMatchObject({ username: 'ann', permissions: { data: ['app_login'] } });
  const page = await fetch(`${backend.url}/auth/auth/login/azure?username=ann`);
  expect(page.headers.get('set-cookie')).toContain(`varnhold-jwt-public=${token}`);
});
