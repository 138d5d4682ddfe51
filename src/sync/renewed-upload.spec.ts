import { resources } from '../../backend/resources';
import { demoData } from '../../backend/testing';
import { Account } from '../data/entities/accounts';
import { startSignedIn } from '../services/testing';
import { anAccount } from '../testing/builders';
import { RemoteModelService } from './remote-model.service';

class AccountService extends RemoteModelService<Account> {
  modelType = Account;
  tableAlias = 'account';
  modelApiPath = 'accounts';
}

/** An account that is edited on the device of Ann, and a back end that keeps the uuids of deleted ones. */
async function start() {
  const uuid = crypto.randomUUID();
  const before = resources['accounts'];
  resources['accounts'] = { ...before, uuidOnce: true };
  const engine = await startSignedIn(demoData({ accounts: [{ ...anAccount(), uuid, id: 1 }] as never }));
  onTestFinished(() => {
    resources['accounts'] = before;
    return engine.backend.close();
  });
  await engine.openDatabase('ann');
  const service = engine.run(() => new AccountService());
  await service.synchroniseOneWayP();
  await service.updateLocal(uuid, { name: 'Typed here' });
  const { store } = engine.backend;
  const upload = async () => {
    const [account] = await service.findLocalP({});
    return service.syncToRemoteP(account.uuid, account);
  };
  const names = (rows: object[]) => (rows as Account[]).map(({ uuid, name }) => `${uuid} ${name}`);
  const deleteOnServer = (uuid: string) =>
    store.put('accounts', { ...store.get('accounts', uuid)!, deleted_at: '2030-01-01 00:00:00' });
  return { ...engine.backend, uuid, service, upload, deleteOnServer, names };
}

test('a record that was deleted on the server is made anew there, once, even if the answer is lost', async () => {
  const { service, store, switches, upload, deleteOnServer, names } = await start();
  for (let time = 0; time < 2; time++) {
    const [{ uuid }] = await service.findLocalP({});
    deleteOnServer(uuid);
    switches.fault({ method: 'PATCH', path: '/api/accounts/*-*', loseAnswer: true });
    await expect(upload()).rejects.toMatchObject({ status: -1 });
    const { uuid: given } = await upload();
    const onServer = names(store.rows('accounts', 'deleted_at IS NULL'));
    expect([onServer, names(await service.findLocalP({}))]).toEqual([[`${given} Typed here`], onServer]);
    expect(given).not.toBe(uuid);
  }
});

test('a job and a sync that send the same record at once make it anew once', async () => {
  const { uuid, service, store, upload, deleteOnServer, names } = await start();
  deleteOnServer(uuid);
  await Promise.all([upload(), upload()]);
  const onServer = names(store.rows('accounts', 'deleted_at IS NULL'));
  expect([onServer.length, names(await service.findLocalP({}))]).toEqual([1, onServer]);
});

test('a record that a job and a sync send at once stays when the server knows it by another uuid', async () => {
  const { uuid, service, switches, upload, names } = await start();
  const given = crypto.randomUUID();
  switches.fault({
    method: 'PATCH',
    path: `/api/accounts/${uuid}`,
    times: 2,
    status: 200,
    body: { uuid: given, id: 1 },
  });
  await Promise.all([upload(), upload()]);
  expect(names(await service.findLocalP({}))).toEqual([`${given} Typed here`]);
});

const violation = (text: string) => ({ message: `SQLSTATE[23000]: Integrity constraint violation: ${text}` });
const taken = (uuid: string) => violation(`1062 Duplicate entry '${uuid}' for key 'uuid'`);

test.each([
  ['a record that it belongs to is missing', () => violation('1452 Cannot add or update a child row'), true],
  ['another value is taken', () => violation("1062 Duplicate entry 'V7' for key 'code'"), true],
  ['an earlier request has just made the record', taken, false],
])('the uuid stays when %s', async (_about, answer, isGone) => {
  const { uuid, service, switches, upload, deleteOnServer } = await start();
  if (isGone) deleteOnServer(uuid);
  switches.fault({ method: 'PATCH', path: '/api/accounts/*', status: 500, body: answer(uuid) });
  await expect(upload()).rejects.toMatchObject({ status: 500 });
  expect((await service.findLocalP({})).map(row => row.uuid)).toEqual([uuid]);
});
