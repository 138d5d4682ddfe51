import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { NodeSqlStore } from '../platform/sqlite/node-sql-store';
import { createEngine } from '../testing/engine';

test('after a write that found the disk full, others are stored once there is room', async () => {
  const store = new NodeSqlStore(mkdtempSync(join(tmpdir(), 'full-')));
  const source = await (await createEngine({ sqlStore: store })).openDatabase('ann');
  const insert = `INSERT INTO china_cities (uuid, city_name) VALUES (?, ?)`;
  const [{ page_count }] = await source.query('PRAGMA page_count');
  await source.query(`PRAGMA max_page_count = ${page_count}`);
  const many = source.transaction(async manager => {
    for (let i = 0; i < 50; i++) await manager.query(insert, [`many${i}`, 'x'.repeat(20_000)]);
  });
  await expect(many).rejects.toThrow(/full/);
  // Steps within steps end the same way.
  const nested = source.transaction(manager =>
    manager.transaction(async inner => {
      for (let i = 0; i < 50; i++) await inner.query(insert, [`nested${i}`, 'x'.repeat(20_000)]);
    }),
  );
  await expect(nested).rejects.toThrow(/full/);
  await source.query('PRAGMA max_page_count = 1000000');
  await source.transaction(manager => manager.query(insert, ['one', 'One']));
  await source.query(insert, ['two', 'Two']);
  expect(await source.query('SELECT uuid FROM china_cities ORDER BY uuid')).toEqual([{ uuid: 'one' }, { uuid: 'two' }]);
});
