/*
 * Drives the main API over HTTP as two users: ann, who has id 1, and ben, her manager with id 2.
 * One back end is started for the whole run, and the switches are reset before each test. The
 * tests change and delete the seeded records freely and still expect the original ones later, so
 * they depend on that reset. Background decisions, such as those of the order desk, are awaited by
 * polling.
 */
import type { Row } from './demo/types.ts';
import { demoData, listPath, startTestBackend, type Call, type TestBackend } from './testing.ts';

/**
 * Records belong to ann unless `more` names another owner, because it is spread last.
 */
const account = (id: number, more: Partial<Row> = {}): Row => ({ uuid: `account-${id}`, id, owner_id: 1, ...more });
/**
 * Polymorphic links hold this class name beside the id, so seeded events and survey responses need
 * exactly this text. The doubled backslashes are single ones in the value.
 */
const visitClass = 'TarvikPackages\\CrmModel\\Models\\Visit';

let backend: TestBackend;
let ann: Call;
let ben: Call;

beforeAll(async () => {
  // The seed is built around contrasts. Account 3 is ben's, so lists of ann's own accounts stop at
  // 2. Visit 3 has the latest checkout but a different status, so a filter on 350003 has to reach
  // back to visit 2. Only visit 2 has a calendar event, and survey 1 is linked to all three
  // visits.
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
// Without this, account 1, which several tests delete, would be missing from the ones that follow.
beforeEach(() => backend.switches.reset());
afterAll(() => backend.close());

describe('lists', () => {
  it('come in pages that say how many there are', async () => {
    const pages = [await ann('GET', 'accounts?limit=2'), await ann('GET', 'accounts?limit=2&page=2')];
    // Three accounts at two a page give ids 1 and 2, then 3 alone, so the last page has a count of
    // 1 and a total of 3.
    expect(pages.map(({ data }) => (data as unknown as Row[]).map(({ id }) => id))).toEqual([[1, 2], [3]]);
    expect(pages[1]?.meta?.pagination).toMatchObject({ total: 3, count: 1, current_page: 2, total_pages: 2 });
  });

  it('show a change at once although pages are remembered', async () => {
    // This first read gives the server a page to remember; without it the deletion would have
    // nothing stale to expose.
    await ann('GET', 'accounts');
    await ann('DELETE', 'accounts/account-1');
    expect((await ann('GET', 'accounts')).meta?.pagination.total).toBe(2);
  });

  it('bring related records, also filtered ones with their own relations', async () => {
    // Three to-one relations: a plain one, one with a condition and one for which no record
    // exists.
    const include = 'primaryAddress,lastVisit:status_id(350003),lastDirectOrder';
    const { data } = await ann<Row[]>('GET', listPath('mobile-app/my-accounts', { include, appends: 'false' }));
    expect(data.map(({ id }) => id)).toEqual([1, 2]);
    // Visit 3 is later but has status 350001, so visit 2 of 3 January wins over visit 1 of 2
    // January. Its calendar event comes along although the include does not name it.
    expect(data[0]).toMatchObject({
      primaryAddress: { data: { city: 'Delft' } },
      lastVisit: { data: { uuid: 'visit-2', calendarEvent: { data: { start: 'noon' } } } },
    });
    // A to-one relation without a record is absent from the row, not null.
    expect(data[0]).not.toHaveProperty('lastDirectOrder');
  });

  it('give only the fields asked for, and one row for each linked record in question', async () => {
    const ids = await ann('GET', listPath('accounts', { fields: 'id', appends: 'false', limit: 1000 }));
    expect(ids.data).toEqual([{ id: 1 }, { id: 2 }, { id: 3 }]);
    // The values are text while the stored ids are numbers, and the rule has to match all the
    // same. The survey is linked to three visits, but only the two in question give a row, so its
    // title appears twice with different visit ids.
    const query = { condition: 'AND', rules: [{ field: 'visits.id', operator: 'in', value: ['1', '3'] }] };
    const { data } = await ann<Row[]>('GET', listPath('surveys', { query, fields: 'surveys.*,visits.id' }));
    expect(data.map(row => [row['title'], row['visits.id']])).toEqual([
      ['Shelf', 1],
      ['Shelf', 3],
    ]);
  });

  it('show a manager what his team owns', async () => {
    // Two accounts of ann and one of his own make three.
    expect((await ben('GET', 'mobile-app/my-accounts')).meta?.pagination.total).toBe(3);
  });
});

describe('single records', () => {
  it('are created and changed by uuid, with the stamps of the server', async () => {
    // Moves the server's clock an hour ahead, so its stamps can be told from the time of the test.
    backend.switches.clockOffset(3600_000);
    // Holds values the server must not take over: a null id, a client's sync mark and an old
    // change date.
    const sent = { uuid: 'new', id: null, name: 'New', synced_at: 'x', updated_at: '2001-01-01 00:00:00' };
    const created = await ann('PATCH', 'accounts/new', sent);
    // The highest seeded id is 3, so the new record gets 4.
    expect(created.data).toMatchObject({ uuid: 'new', id: 4, owner_id: 1, name: 'New' });
    expect(created.data).not.toHaveProperty('synced_at');
    // The stamp has no zone and is read as UTC. An hour is 3600 seconds; asking for more than 3500
    // leaves 100 seconds for rounding and slow runs.
    expect(Date.parse(`${created.data.updated_at}Z`)).toBeGreaterThan(Date.now() + 3500_000);
    // A null owner does not clear the stored one, and a change by ben does not make the record
    // his.
    const changed = await ben('PATCH', 'accounts/new', { name: 'Newer', owner_id: null });
    expect(changed.data).toMatchObject({ id: 4, owner_id: 1, name: 'Newer' });
  });

  it('know both forms of a link', async () => {
    const plan = await ann('PATCH', 'visit-plans/plan', { name: 'May' });
    // Only the uuid of the plan is sent, and the answer has its numeric id as well. The list sent
    // as JSON text comes back as a real list.
    const visit = await ann('PATCH', 'visits/v', { visit_plan_uuid: 'plan', activity_type_ids: '[3,5]' });
    expect(visit.data).toMatchObject({ visit_plan_id: plan.data.id, activity_type_ids: [3, 5] });
  });

  it('answer 404 when read and 422 when deleted once they are gone, and come back by PATCH', async () => {
    // The order matters: the second deletion and the read need the record gone, and the PATCH then
    // restores it for the last read.
    expect((await ann('DELETE', 'accounts/account-1')).status).toBe(200);
    expect((await ann('DELETE', 'accounts/account-1')).status).toBe(422);
    expect((await ann('GET', 'accounts/account-1')).status).toBe(404);
    // The plus sign is sent unescaped, so it reaches the server as a space and must be turned back
    // before the date can be read.
    expect((await ann<Row[]>('GET', 'accounts/deleted?since=2016-01-01T00:00:00+02:00')).data).toHaveLength(1);
    // Clearing `deleted_at` brings the record back under its old id rather than creating another.
    expect((await ann('PATCH', 'accounts/account-1', { deleted_at: null })).data.id).toBe(1);
    expect((await ann('GET', 'accounts/account-1')).status).toBe(200);
  });

  it('refuse the uuid of a deleted order line', async () => {
    await ann('PATCH', 'direct-order-products/line', { quantity: 1 });
    await ann('DELETE', 'direct-order-products/line');
    // Unlike an account, a deleted order line is not revived by a PATCH. Its uuid stays taken, and
    // the answer carries the SQL state for a violated integrity constraint.
    const again = await ann('PATCH', 'direct-order-products/line', { quantity: 1 });
    expect(again).toMatchObject({ status: 500, message: expect.stringContaining('SQLSTATE[23000]') as string });
  });
});

describe('approval', () => {
  // Finds the steps that still wait for a decision: ben sees one after a request and none after a
  // recall.
  const pending = { condition: 'AND', rules: [{ field: 'status_id', operator: 'equal', value: 580003 }] };

  it('goes from the request over the manager’s step to the plan, once', async () => {
    // The status sent here has no effect. If it were stored, the request on the next line would be
    // refused as not open.
    await ann('PATCH', 'visit-plans/plan', { name: 'May', approval_status_id: 590003 });
    const requested = await ann('PUT', 'visit-plans/plan/request-approval', { notes: 'please' });
    expect(requested.data).toMatchObject({ approval_status_id: 590002, notes: 'please' });
    // The first request moved the plan to 590002, so a second one finds it no longer open.
    const refused = await ann('PUT', 'visit-plans/plan/request-approval', {});
    expect(refused).toMatchObject({ status: 422, message: 'Approval status is not open', status_code: 422 });

    // The step is read as ben, because he is the approver. It refers to the plan by numeric id,
    // not by uuid.
    const [step] = (await ben<Row[]>('GET', listPath('approvals', { query: pending }))).data;
    expect(step).toMatchObject({ approver_id: 2, approvable_id: requested.data.id });
    // Deciding the step is what moves the plan: 580004 on the step becomes 590003 on the plan.
    await ben('PATCH', `approvals/${step?.uuid}`, { ...step, status_id: 580004 });
    expect((await ann('GET', 'visit-plans/plan')).data).toMatchObject({ approval_status_id: 590003 });
    // A decided step is final, so a different decision afterwards is refused.
    expect((await ben('PATCH', `approvals/${step?.uuid}`, { ...step, status_id: 580005 })).status).toBe(422);
    // Recalling an approved plan leaves its status as it is.
    expect((await ann('PUT', 'visit-plans/plan/recall-approval', {})).data['approval_status_id']).toBe(590003);
  });

  it('can be recalled while it waits', async () => {
    await ann('PATCH', 'visit-plans/plan', {});
    await ann('PUT', 'visit-plans/plan/request-approval', {});
    // A recall during the wait returns the plan to 590001 and takes the step off ben's list.
    expect((await ann('PUT', 'visit-plans/plan/recall-approval', {})).data['approval_status_id']).toBe(590001);
    expect((await ben('GET', listPath('approvals', { query: pending }))).data).toEqual([]);
  });

  // The two rows sit on either side of the limit: 20 percent still passes, 21 is refused with a
  // comment.
  it.each([
    [20, 590003, ''],
    [21, 590004, 'The discount is above 20 %.'],
  ])('of an order with %i %% discount comes by itself', async (user_discount_percentage, status, comment) => {
    backend.switches.orderDesk(0);
    await ann('PATCH', 'direct-orders/order', {});
    await ann('PATCH', 'direct-order-products/line', { direct_order_uuid: 'order', user_discount_percentage });
    const requested = await ann('PUT', 'direct-orders/order/request-approval', {});
    expect(requested.data).toMatchObject({ approval_status_id: 590002, submitted_at: expect.any(String) as string });
    // The request itself answers with 590002 and the decision follows later, so the order is read
    // until the status changes.
    await vi.waitFor(async () =>
      expect((await ann('GET', 'direct-orders/order')).data['approval_status_id']).toBe(status),
    );
    const steps = (await ann<Row[]>('GET', 'approvals')).data;
    // Step 0 precedes the decision in step 1. The status of a step follows from that of the order:
    // 590003 - 10000 + 1 is 580004 for approval, and 590004 gives 580005 for refusal.
    expect(steps.map(step => [step['order'], step['status_id'], step['comment']])).toEqual([
      [0, 580001, ''],
      [1, status - 10000 + 1, comment],
    ]);
  });

  it('is needed before an order can be cancelled', async () => {
    backend.switches.orderDesk(0);
    // Ben has no manager, so his request for approval is granted at once and the test need not
    // wait for a decision before cancelling.
    await ben('PATCH', 'direct-orders/order', {});
    const cancel = () => ben('PUT', 'direct-orders/order/request-cancellation', { cancellation_reason: 'Twice' });
    // Before approval the cancellation is refused; the same call succeeds after it.
    expect((await cancel()).status).toBe(422);
    await ben('PUT', 'direct-orders/order/request-approval', {});
    const { data } = await cancel();
    expect(data).toMatchObject({ approval_status_id: 590005, cancellation_reason: 'Twice' });
    expect(data['sent_cancellation_at']).toBeTruthy();
    // The cancellation is confirmed only after the answer, so the final status has to be polled
    // for.
    await vi.waitFor(async () =>
      expect((await ben('GET', 'direct-orders/order')).data).toMatchObject({ status_id: 6930004 }),
    );
  });

  it('needs nobody for a user without a manager', async () => {
    await ben('PATCH', 'direct-orders/order', {});
    const { data } = await ben('PUT', 'direct-orders/order/request-approval', {});
    expect(data['approval_status_id']).toBe(590003);
  });
});

it('offers the surveys of a visit until they are complete', async () => {
  // Visit 3 is linked to survey 1 by the seed.
  const offered = async () => (await ann<object[]>('GET', 'visits/available-surveys/visit-3')).data;
  const survey = { survey_id: 1, survey_title: 'Shelf' };
  expect(await offered()).toEqual([
    { campaign_id: 0, campaign_name: null, surveys: [{ ...survey, is_available: true }] },
  ]);
  // The response names the visit by class and id, and `complete` is what closes the survey. It
  // stays in the list afterwards but is no longer available.
  const response = { survey_id: 1, respondable_id: 3, respondable_type: visitClass, campaign_id: 0, complete: 1 };
  await ann('PATCH', 'survey-responses/r', response);
  expect(await offered()).toMatchObject([{ surveys: [{ is_available: false }] }]);
});

it('confirms a transfer order once', async () => {
  await ann('PATCH', 'sap-transfer-orders/t', { Tanum: '42', status_id: 10020001 });
  // The same call is made twice: the first sets the status and the processing time, the second is
  // refused with the `Tanum` of the order in the message.
  const confirm = () => ann('PUT', 'sap-transfer-orders/t', { status_id: 10020002, NsolaNumber: 8 });
  expect((await confirm()).data).toMatchObject({ status_id: 10020002, processed_at: expect.any(String) as string });
  expect(await confirm()).toMatchObject({ status: 422, message: 'Transfer order 42 is already confirmed' });
});

it('counts the visits of the month for the dashboard of a team', async () => {
  const now = new Date().toISOString().slice(0, 10);
  // Midnight of the current UTC day falls within both today and this month, and never lies in the
  // future.
  const visit = (id: number, account_id: number): Row => ({
    ...{ uuid: `done-${id}`, account_id, owner_id: 1, status_id: 350003, checkout_datetime: `${now} 00:00:00` },
  });
  const put = (resource: string, ...rows: Row[]) => backend.switches.put({ resource, rows });
  // Account 1 has a target of two visits, account 2 is a prospect and account 4 gets no visit.
  // Account 3 of the seed belongs to ben.
  put('accounts', account(1, { engagement_target: 2 }), account(2, { is_prospect: 1 }), account(4));
  put('visits', visit(1, 1), visit(2, 1), visit(3, 1), visit(4, 2));
  const { data } = await ben<Row[]>('GET', 'mobile-app/visit-plan-dashboard-data');
  // Three visits to account 1 and one to account 2 make four. Only two of the three count towards
  // the engagement strategy, because the target caps them. The prospect adds one, and account 4 is
  // the one left unvisited.
  expect(data.find(row => row['user_id'] === 1)).toEqual({
    user_id: 1,
    number_completed_visits_month: 4,
    number_completed_visits_today: 4,
    number_completed_prospect_visits_month: 1,
    number_completed_visits_month_with_engagement_strategy: 2,
    number_completed_visits_current_visit_plan: 0,
    number_unvisited_accounts: 1,
    current_visit_plan: null,
  });
});

it('keeps uploaded files with their record and finds them by name', async () => {
  const token = (await signIn())['varnhold-jwt'];
  const form = new FormData();
  // Form fields travel as text; the record must come back with a numeric type and the caption as
  // parsed data.
  form.set('attachment_type_id', '220053');
  form.set('attachment_meta', '[{"caption":"Door"}]');
  form.set('file', new Blob(['picture'], { type: 'image/jpeg' }), 'door.jpg');
  // No content type is set, because `fetch` has to add the multipart boundary itself.
  const headers = { Authorization: `Bearer ${token}` };
  await fetch(`${backend.url}/api/visits/visit-1/attachments`, { method: 'POST', body: form, headers });
  // The second rule reaches through the link to the visit, so a file of the same name on another
  // record would not match.
  const rules = [
    { field: 'path', operator: 'equal', value: 'door.jpg' },
    { field: 'visits.uuid', operator: 'in', value: ['visit-1'] },
  ];
  const path = listPath('attachments', { query: { condition: 'AND', rules }, include: 'visits' });
  const [row] = (await ann<Row[]>('GET', path)).data;
  expect(row).toMatchObject({ type_id: 220053, meta: [{ caption: 'Door' }], visits: { data: [{ id: 1 }] } });
  // Sent without a token, since download paths skip the user check.
  const file = await fetch(`${backend.url}/api/attachments/${row?.uuid}/download`);
  expect([file.headers.get('content-type'), await file.text()]).toEqual(['image/jpeg', 'picture']);
});

/**
 * Also used by the test above, which works because tests run only after the module has been
 * evaluated. A failed login is returned like a good one, so callers look for the token.
 */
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
  // No token and an altered token are both refused; only the exact one passes.
  expect([await status(''), await status(`Bearer ${token}x`), await status(`Bearer ${token}`)]).toEqual([
    401, 401, 200,
  ]);
  expect((await ann('GET', 'whoami')).data).toMatchObject({ username: 'ann', permissions: { data: ['app_login'] } });
  const page = await fetch(`${backend.url}/auth/auth/login/azure?username=ann`);
  // This sign-in gives ann the same token as the password did.
  expect(page.headers.get('set-cookie')).toContain(`varnhold-jwt-public=${token}`);
});
