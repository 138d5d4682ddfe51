import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { NodeSqlStore } from '../platform/sqlite/node-sql-store';
import { anAccount } from '../testing/builders';
import { createEngine } from '../testing/engine';
import { DatabaseService } from './database.service';
import { Account } from './entities/accounts';
import { isMerged, MERGED_TABLES } from './local-edits';
import { NOTES } from './merge-notes';
import { models } from './models';
import { RECORD_LINKS } from './record-links';
import { writeRecords } from './record-writer';

const FILE = 'kestrix.ann.sqlite';

test('an older file keeps every row and column, and takes new rows', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'schema-'));
  const old = new DatabaseSync(join(folder, FILE));
  old.exec(`
    CREATE TABLE accounts (uuid text, name text, dropped_column text NOT NULL);
    INSERT INTO accounts VALUES ('a', 'Old', 'kept');
    CREATE TABLE unknown_table (x int); INSERT INTO unknown_table VALUES (1);
    CREATE TABLE competitors (uuid text PRIMARY KEY NOT NULL); INSERT INTO competitors VALUES ('c');
    CREATE INDEX list_competitors_replaced ON competitors (uuid);
  `);
  old.close();

  const engine = await createEngine({ sqlStore: new NodeSqlStore(folder) });
  const source = await engine.openDatabase('ann');
  await writeRecords(source, Account, [Object.assign(new Account(), anAccount({ uuid: 'b' }))]);
  await source.destroy();

  const again = await (await createEngine({ sqlStore: new NodeSqlStore(folder) })).openDatabase('ann');
  expect(await again.query('SELECT uuid, dropped_column FROM accounts ORDER BY uuid')).toEqual([
    { uuid: 'a', dropped_column: 'kept' },
    { uuid: 'b', dropped_column: null },
  ]);
  expect(await again.query('SELECT COUNT(*) AS total FROM unknown_table')).toEqual([{ total: 1 }]);
  expect(await again.query('SELECT uuid, deleted_at FROM competitors')).toEqual([{ uuid: 'c', deleted_at: null }]);
  const tables: { name: string }[] = await again.query("SELECT name FROM sqlite_master WHERE type = 'table'");
  const indexes: { name: string }[] = await again.query("SELECT name FROM sqlite_master WHERE name LIKE 'list_%'");
  const names = indexes.map(({ name }) => name);
  expect([names.includes('list_competitors_replaced'), names.includes('list_visits_account_id')]).toEqual([
    false,
    true,
  ]);
  const created = new Set(tables.map(({ name }) => name));
  expect(Object.entries(models).filter(([, type]) => !created.has(again.getMetadata(type).tableName))).toEqual([]);
});

test.each([
  ["name LIKE '%a%' ORDER BY name", 'list_accounts_name'],
  ["name LIKE '%a%' ORDER BY LOWER(account.name)", 'list_accounts_LOWER_name'],
])('accounts are listed in the order of an index: %s', async (query, index) => {
  const source = await (await createEngine()).openDatabase('ann');
  const plan: { detail: string }[] = await source.query(
    `EXPLAIN QUERY PLAN SELECT * FROM accounts AS account WHERE deleted_at IS NULL AND ${query} LIMIT 20`,
  );
  expect(plan.map(({ detail }) => detail)).toEqual([expect.stringContaining(index)]);
});

test('all who ask for the database while it opens get one connection', async () => {
  const store = new NodeSqlStore(mkdtempSync(join(tmpdir(), 'schema-')));
  const create = vi.spyOn(store, 'createConnection');
  const engine = await createEngine({ sqlStore: store });
  const [first, second] = await Promise.all([engine.openDatabase('ann'), engine.openDatabase('ann')]);
  expect(first).toBe(second);
  expect(create).toHaveBeenCalledOnce();
});

test('a damaged file is refused and stays until the user begins anew, which keeps a copy, or erases it', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'schema-'));
  const { readdirSync, readFileSync, writeFileSync } = await import('node:fs');
  writeFileSync(join(folder, FILE), 'x'.repeat(5000));
  const engine = await createEngine({ sqlStore: new NodeSqlStore(folder) });
  await expect(engine.openDatabase('ann')).rejects.toThrow(/not a database/);
  expect(readFileSync(join(folder, FILE), 'utf8')).toHaveLength(5000);
  const database = engine.get(DatabaseService);
  await database.setAside('ann');
  expect(await database.hasDatabase('ann')).toBe(false);
  await engine.openDatabase('ann');
  expect(readFileSync(join(folder, `${FILE}.damaged`), 'utf8')).toHaveLength(5000);
  expect([await database.deleteDbFile(), readdirSync(folder)]).toEqual([true, []]);
});

test('a file that has lost its content counts as none, so that the data come again', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'schema-'));
  const { writeFileSync } = await import('node:fs');
  writeFileSync(join(folder, FILE), '');
  const engine = await createEngine({ sqlStore: new NodeSqlStore(folder) });
  const database = engine.get(DatabaseService);
  expect(await database.hasDatabase('ann')).toBe(false);
  await engine.openDatabase('ann');
  expect(await database.hasDatabase('ann')).toBe(true);
});

test('records are linked by columns that their tables have', async () => {
  const source = await (await createEngine()).openDatabase('ann');
  const missing = RECORD_LINKS.filter(({ table, uuid, id = uuid }) => {
    const columns = source.getMetadata(table).columns.map(({ propertyName }) => propertyName);
    return !columns.includes(uuid) || !columns.includes(id);
  });
  expect(missing).toEqual([]);
});

test('records that are merged, and their notes, are those of the tables', async () => {
  const source = await (await createEngine()).openDatabase('ann');
  const tables = source.entityMetadatas.filter(({ tableName }) => isMerged(tableName));
  expect(tables.map(({ tableName }) => tableName).sort()).toEqual([...MERGED_TABLES].sort());
  const columns = tables.flatMap(table => table.columns.map(({ propertyName }) => propertyName));
  expect(NOTES.filter(name => !columns.includes(name))).toEqual([]);
});
