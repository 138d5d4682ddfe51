import { demoData } from '../../backend/testing';
import { addSeconds, utcNow } from '../core/dates';
import { Events } from '../core/events';
import { Account } from '../data/entities/accounts';
import { startSignedIn } from '../services/testing';
import { anAccount } from '../testing/builders';
import { RemoteModelService } from './remote-model.service';

class AccountService extends RemoteModelService<Account> {
  modelType = Account;
  tableAlias = 'account';
  modelApiPath = 'accounts';
}

const DAY = 86_400_000;

function setClock(milliseconds: number): void {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + milliseconds });
  onTestFinished(() => void vi.useRealTimers());
}

async function start(accounts: Partial<Account>[]) {
  const rows = accounts.map((account, index) => ({ ...anAccount(), uuid: `a${index}`, id: index + 1, ...account }));
  const engine = await startSignedIn(demoData({ accounts: rows as never }));
  await engine.openDatabase('ann');
  return { ...engine, service: engine.run(() => new AccountService()) };
}

test('a row that leaves the list between two pages takes no other along', async () => {
  const { service, backend, get } = await start([{}, {}, {}, {}, {}]);
  let pages = 0;
  get(Events).subscribe('sync:pagination-info', () => {
    if (++pages === 1) backend.switches.remove({ resource: 'accounts', uuid: 'a0' });
  });
  const rows = await service.findRemoteP({ limit: 2 });
  expect(rows.map(({ uuid }) => uuid).sort()).toEqual(['a0', 'a1', 'a2', 'a3', 'a4']);
  await backend.close();
});

test('a row without a value that it needs comes too, and is not sent back', async () => {
  const { service, backend, errors } = await start([{}, { name: null as never, industry_id: null as never }]);
  await service.synchroniseOneWayP();
  const stored = await service.findLocalP();
  expect(stored.map(({ name, industry_id }) => [name, industry_id])).toEqual([
    ['Van Dijk Verf', 1],
    ['', 0],
  ]);
  await service.quickSyncP();
  expect(backend.switches.requests.filter(({ method }) => method === 'PATCH')).toEqual([]);
  expect(errors).toEqual([]);
  await backend.close();
});

test('what the user changes while a download stores its batches is kept', async () => {
  const { service, backend } = await start([{}]);
  const [row] = await service.findRemoteP();
  await service.storeFromServer([{ ...row }]);
  await service.updateLocal('a0', { name: 'Changed here' });
  // The batch was prepared before the row arrived by another way.
  await service.storeFromServer([{ ...row }], { guarded: false, seen: new Map() });
  expect((await service.findOneLocalP({ uuid: 'a0' }))!.name).toBe('Changed here');
  await backend.close();
});

test('an edit made while a download decides on its record stays, and is sent', async () => {
  const { service, backend } = await start([{}]);
  await service.synchroniseOneWayP();
  backend.switches.put({ resource: 'accounts', rows: [{ uuid: 'a0', name: 'Theirs' } as never] });
  const readStored = service.readStored.bind(service);
  vi.spyOn(service, 'readStored').mockImplementationOnce(async records => {
    const stored = await readStored(records);
    await service.updateLocal('a0', { name: 'Changed here' });
    return stored;
  });
  await service.synchroniseP();
  expect(await service.findOneLocalP({ uuid: 'a0' })).toMatchObject({ name: 'Changed here' });
  await service.synchroniseP();
  expect(backend.store.get('accounts', 'a0')).toMatchObject({ name: 'Changed here' });
  await backend.close();
});

test('a record that is restored during its own deletion is created anew', async () => {
  const { service, backend } = await start([{}]);
  await service.synchroniseOneWayP();
  await service.deleteP((await service.findOneLocalP({ uuid: 'a0' }))!);
  const remove = service.deleteRemoteP.bind(service);
  vi.spyOn(service, 'deleteRemoteP').mockImplementationOnce(async uuid => {
    const answer = await remove(uuid);
    await service.upsertLocalP({ uuid: 'a0', deleted_at: null });
    return answer;
  });
  await service.synchroniseP();
  expect(backend.store.get('accounts', 'a0')!.deleted_at).toBeTruthy();
  await service.synchroniseP();
  expect(backend.store.get('accounts', 'a0')!.deleted_at).toBeNull();
  expect(await service.findOneLocalP({ uuid: 'a0' })).toMatchObject({ deleted_at: null, name: 'Van Dijk Verf' });
  await backend.close();
});

test('a clock that is set back during a sync hides no later change', async () => {
  const { service, backend } = await start([{}]);
  setClock(DAY);
  const running = service.synchroniseOneWayP();
  setClock(-DAY);
  await running;
  backend.switches.put({ resource: 'accounts', rows: [{ uuid: 'a0', name: 'Changed later' } as never] });
  await service.synchroniseOneWayP();
  expect(await service.findOneLocalP({ uuid: 'a0' })).toMatchObject({ name: 'Changed later' });
  await backend.close();
});

test('a device whose clock was set back goes on downloading', async () => {
  const { service, backend } = await start([{}]);
  setClock(DAY);
  await service.storeSyncDate('date', utcNow());
  setClock(-DAY);
  backend.switches.put({ resource: 'accounts', rows: [{ uuid: 'a0', updated_at: addSeconds(utcNow(), 90_000) }] });
  await service.synchroniseOneWayP();
  expect(await service.findLocalP()).toHaveLength(1);
  await backend.close();
});

test.each([
  ['the sign-in page of a hotel', '<html>Welcome</html>'],
  ['nothing', ''],
  ['something else', { state: 'signed out' }],
])('%s in place of an answer passes for no upload, no empty list and no refusal', async (_name, body) => {
  const { service, backend } = await start([{}, {}]);
  await service.synchroniseOneWayP();
  await service.updateLocal('a0', { name: 'Changed here' });
  backend.switches.fault({ path: '/api/*', times: 3, status: 200, body });
  const record = (await service.findOneLocalP({ uuid: 'a0' }))!;
  const noAnswer = expect.objectContaining({ status: -1 });
  await expect(service.singleEntitySync(record)).rejects.toEqual(noAnswer);
  await expect(service.removeRemoteDeletedLocalData()).rejects.toEqual(noAnswer);
  await expect(service.synchroniseP()).rejects.toEqual(noAnswer);
  expect(await service.findLocalP()).toHaveLength(2);
  await service.synchroniseP();
  expect(backend.store.get('accounts', 'a0')).toMatchObject({ name: 'Changed here' });
  await backend.close();
});

test.each([403, 404])('a gateway that answers %i to everything has judged no record', async status => {
  const { service, backend } = await start([{}, {}]);
  await service.synchroniseOneWayP();
  await service.updateLocal('a0', { name: 'Changed here' });
  backend.switches.fault({ path: '/api/*', times: 100, status });
  const record = (await service.findOneLocalP({ uuid: 'a0' }))!;
  await expect(service.singleEntitySync(record)).rejects.toMatchObject({ status: -1 });
  await service.checkForRemoteDeletedData();
  expect(await service.findLocalP()).toHaveLength(2);

  backend.switches.clear();
  backend.switches.fault({ path: '/api/accounts/*', times: 3, status });
  await expect(service.singleEntitySync(record)).rejects.toMatchObject({ status });
  await service.checkForRemoteDeletedData();
  expect(await service.findLocalP()).toHaveLength(status === 404 ? 0 : 2);
  await backend.close();
});
