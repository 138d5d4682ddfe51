import { firstValueFrom } from 'rxjs';
import { demoData } from '../../../backend/testing';
import { DatabaseService } from '../../data/database.service';
import { Account } from '../../data/entities/accounts';
import { CaseInternalStatus } from '../../data/entities/tasks';
import { anAccount } from '../../testing/builders';
import { storeServerRows } from '../common/server-rows';
import { startSignedIn } from '../testing';
import { chooseSymptom } from './case-symptoms';
import { CaseService } from './case.service';

const aCase = (id: number, account_id = 4, internal_status_sid: string = CaseInternalStatus.OPEN) => ({
  ...{ uuid: `case-${id}`, id, account_id, internal_status_sid, summary: 'Paint peels', description: 'Off' },
  ...{ created_at: '2024-05-01T10:00:00.000Z', updated_at: '2024-05-01T10:00:00.000Z' },
});

async function start(...cases: Partial<ReturnType<typeof aCase>>[]) {
  const engine = await startSignedIn(demoData({}, { cases: cases as never }));
  await engine.openDatabase('ann');
  await storeServerRows(engine.get(DatabaseService), Account, [{ ...anAccount(), uuid: 'account', id: 4 }]);
  const posted = () =>
    engine.backend.switches.requests.filter(({ method, path }) => method === 'POST' && path.includes('cmapi'));
  return { ...engine, service: engine.get(CaseService), posted };
}

test('cases come while they are open and go when they are closed', async () => {
  const { service, backend, posted } = await start(aCase(1), aCase(2), aCase(3, 5));
  await service.synchroniseP();
  expect((await service.findLocalP()).map(({ id }) => id)).toEqual([1, 2]);
  backend.switches.put({ resource: 'cases', rows: [aCase(2, 4, CaseInternalStatus.DISMISSED)] });
  await service.removeLatestSyncDate({ reset: true });
  await service.synchroniseP();
  expect(await firstValueFrom(service.findLocalAccountCases(4))).toMatchObject([
    { id: 1, updated_at: '2024-05-01 10:00:00', account_name: 'Van Dijk Verf' },
  ]);
  expect(posted()).toEqual([]);
  await backend.close();
});

test('cases of many accounts are asked for in addresses that every server takes', async () => {
  const cases = Array.from({ length: 300 }, (_, index) => aCase(index + 1, 100_000 + index));
  const { service, backend, get } = await start(...cases);
  const accounts = cases.map(({ uuid, account_id }) => ({ ...anAccount(), uuid, id: account_id }));
  await storeServerRows(get(DatabaseService), Account, accounts);
  await service.synchroniseP();
  expect(await firstValueFrom(service.count())).toBe(300);
  const lengths = backend.switches.received('/cm/*').map(({ query }) => encodeURIComponent(query['filter']!).length);
  expect(Math.max(...lengths)).toBeLessThan(4000);
  await backend.close();
});

test('a case made here is handed over once and replaced by the copy of the back end', async () => {
  const { service, backend, posted } = await start();
  const made = { account_id: 4, summary: 'Wrong colour', description: 'Red', internal_status_sid: 'open' };
  const { uuid } = await service.upsertLocalP(made);
  backend.switches.fault({ path: '/cm/cmapi/cases', method: 'POST', status: 503 });
  await expect(service.synchroniseP()).rejects.toMatchObject({ status: 503 });
  expect(await service.findLocalP()).toMatchObject([{ uuid, summary: 'Wrong colour' }]);

  await service.synchroniseP();
  const [stored, ...others] = await service.findLocalP();
  expect(others).toEqual([]);
  expect(stored).toMatchObject({ summary: 'Wrong colour', account_id: 4 });
  expect(stored.id).toBeTruthy();
  expect(stored.uuid).not.toBe(uuid);
  expect(posted().at(-1)!.body).not.toHaveProperty('uuid');
  const { length } = posted();
  await service.removeLatestSyncDate({ reset: true });
  await service.synchroniseP();
  expect(posted()).toHaveLength(length);
  await backend.close();
});

test('a case whose answer got lost is not sent again', async () => {
  const { service, backend, posted } = await start();
  const made = { account_id: 4, summary: 'Wrong colour', description: 'Red' };
  await service.upsertLocalP([made, made]);
  backend.switches.fault({ path: '/cm/cmapi/cases', method: 'POST', loseAnswer: true });
  await expect(service.synchroniseP()).rejects.toThrow();
  await service.synchroniseP();
  expect([posted().length, backend.switches.rows('cases').length]).toEqual([2, 2]);
  expect((await service.findLocalP()).map(({ id }) => !!id)).toEqual([true, true]);
  await backend.close();
});

test.each([
  [1, { symptom_level_1_sid: 'x', symptom_level_2_sid: null, symptom_level_3_sid: null }],
  [2, { symptom_level_2_sid: 'x', symptom_level_3_sid: null }],
  [3, { symptom_level_3_sid: 'x' }],
] as const)('a new symptom of level %i empties the levels below', (level, expected) => {
  expect(chooseSymptom(level, 'x')).toEqual(expected);
});
