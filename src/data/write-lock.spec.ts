import { LoggerService } from '../core/logger.service';
import type { SqlConnection } from '../platform/sqlite/sql-store';
import { createEngine } from '../testing/engine';

const insert = 'INSERT INTO china_cities (uuid, city_name) VALUES (?, ?)';

afterEach(() => void vi.useRealTimers());

test('writes that wait for ten seconds are told once in the log, with what they wait for and without values', async () => {
  const engine = await createEngine();
  const source = await engine.openDatabase('ann');
  const warn = vi.spyOn(engine.get(LoggerService), 'warn');
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const update = 'UPDATE china_cities SET city_name = ?';
  const [begun, end] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()];
  const step = source.transaction(async manager => {
    await manager.query(insert, ['one', 'One']);
    begun.resolve();
    await end.promise;
  });
  await begun.promise;
  const writes = Array.from({ length: 50 }, () => source.query(update, ['Two']));
  await vi.advanceTimersByTimeAsync(9_999);
  expect(warn).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(60_000);
  const entry = { section: 'write-lock', waiting: [update], holding: insert };
  expect(warn.mock.calls).toEqual([[entry, expect.any(String)]]);
  writes.push(source.query(update, ['Three']));
  end.resolve();
  await Promise.all([step, ...writes]);
  expect(vi.getTimerCount()).toBe(0);
});

test('a transaction that could not begin lets one write at a time follow', async () => {
  const source = await (await createEngine()).openDatabase('ann');
  const { databaseConnection } = source.driver as unknown as { databaseConnection: Promise<SqlConnection> };
  vi.spyOn(await databaseConnection, 'execute').mockRejectedValueOnce(new Error('disk I/O error'));
  const pause = () => new Promise(resolve => setTimeout(resolve, 5));
  const failing = expect(source.transaction(pause)).rejects.toThrow('disk I/O error');
  const [takenBack, stored] = await source.transaction(async () => {
    await pause();
    const changesItsMind = source.transaction(async () => {
      await pause();
      throw new Error('no');
    });
    return [expect(changesItsMind).rejects.toThrow('no'), source.query(insert, ['one', 'One'])];
  });
  await Promise.all([failing, takenBack, stored]);
  expect(await source.query('SELECT uuid FROM china_cities')).toEqual([{ uuid: 'one' }]);
});
