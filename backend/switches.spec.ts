import { demoData, startTestBackend, type Call, type TestBackend } from './testing.ts';

let backend: TestBackend;
let ann: Call;

beforeAll(async () => {
  backend = await startTestBackend(demoData({ accounts: [{ uuid: 'a', id: 1, name: 'One' }] }));
  ann = await backend.as('ann');
});
beforeEach(() => backend.switches.reset());
afterAll(() => backend.close());

const post = async (name: string, argument?: unknown): Promise<unknown> => {
  const answer = await fetch(`${backend.url}/__test/${name}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(argument),
  });
  return ((await answer.json()) as { data: unknown }).data;
};

it('cuts connections while offline, but hears the switch', async () => {
  await post('offline', true);
  await expect(ann('GET', 'accounts')).rejects.toThrow();
  await post('offline', false);
  expect((await ann('GET', 'accounts')).status).toBe(200);
});

it('fails as often as asked, without doing the work', async () => {
  backend.switches.fault({ method: 'PATCH', path: '/api/accounts/*', status: 503, times: 2 });
  const statuses = [];
  for (const name of ['x', 'y', 'z']) statuses.push((await ann('PATCH', 'accounts/a', { name })).status);
  expect(statuses).toEqual([503, 503, 200]);
  expect(backend.switches.rows('accounts')).toMatchObject([{ name: 'z' }]);
  expect(backend.switches.received('/api/accounts/*').map(({ body, status }) => [body, status])).toEqual([
    [{ name: 'x' }, 503],
    [{ name: 'y' }, 503],
    [{ name: 'z' }, 200],
  ]);
});

it('loses an answer after the work', async () => {
  await post('fault', { path: '/api/accounts/a', loseAnswer: true });
  await expect(ann('PATCH', 'accounts/a', { name: 'Kept' })).rejects.toThrow();
  expect(await post('rows', 'accounts')).toMatchObject([{ name: 'Kept' }]);
});

it('waits before the work', async () => {
  backend.switches.fault({ path: '/api/accounts/a', delay: 100 });
  const answer = ann('GET', 'accounts/a');
  backend.switches.put({ resource: 'accounts', rows: [{ uuid: 'a', name: 'Meanwhile' }] });
  expect((await answer).data).toMatchObject({ id: 1, name: 'Meanwhile' });
});

it('keeps or changes the uuid of a posted record', async () => {
  expect((await ann('POST', 'accounts', { uuid: 'b' })).data.uuid).toBe('b');
  await post('keepUuid', false);
  expect((await ann('POST', 'accounts', { uuid: 'c' })).data.uuid).not.toBe('c');
});
