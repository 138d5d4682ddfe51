/*
 * Measures the app's services inside the browser and puts three functions on the global object,
 * where a caller outside the bundle can reach them by name. Each of them begins with open, which
 * starts a new application, signs the user in, waits for its state and hands back the injector,
 * the user's database and a timed sync. The fullest of them then copies the synced rows into an
 * empty database with plain SQL, so that the time of the sync can be set against the time of the
 * writing alone, and ends with the medians of listing and searching accounts.
 */
import { chunksOf } from '../../src/core/chunks';
import { createApplication } from '@angular/platform-browser';
import { appConfig } from '../../src/app/app.config';
import { SyncService } from '../../src/background/sync.service';
import { WRITE_CHUNK } from '../../src/data/record-writer';
import { DatabaseService } from '../../src/data/database.service';
import type { LeftJoinSpec, LocalRuleQuery } from '../../src/data/sql/rule-query';
import { SqlStore } from '../../src/platform/sqlite/sql-store';
import { AccountService } from '../../src/services/accounts/account.service';
import { AppStateService } from '../../src/services/users/app-state.service';
import { AuthService } from '../../src/services/users/auth.service';

/*
 * The app's own services without its screens. The benchmark calls these measurements in a headless browser; the
 * ordinary build does not contain them.
 */

const HEARTBEAT = 5;

/** The longest time in which nothing else could run. */
function watchStalls(): () => number {
  // The timer is due every 5 ms and comes late when something holds the thread, so the lateness is
  // the length of the stall: a gap of 48 ms counts as 43. Starting the maximum at 0 drops ticks
  // that come early.
  let last = performance.now();
  let longest = 0;
  const timer = setInterval(() => {
    const now = performance.now();
    longest = Math.max(longest, now - last - HEARTBEAT);
    last = now;
  }, HEARTBEAT);
  return () => {
    clearInterval(timer);
    return longest;
  };
}

/**
 * Runs the work one after the other, never side by side, so that runs don't slow each other down.
 * With 21 runs the sorted durations are read at index 10, which has ten on either side; an even
 * number would take the upper of the middle two.
 */
async function median(times: number, work: () => Promise<unknown>): Promise<number> {
  const durations: number[] = [];
  for (let run = 0; run < times; run++) {
    const start = performance.now();
    await work();
    durations.push(performance.now() - start);
  }
  return durations.sort((a, b) => a - b)[Math.floor(times / 2)];
}

const joins: LeftJoinSpec[] = [
  {
    table: 'addresses',
    alias: 'address',
    property: 'account_id',
    joinProperty: 'id',
    onExtraQuery: 'address.main_address = 1',
  },
  { table: 'users', alias: 'owner', property: 'id', joinProperty: 'owner_id' },
];

/**
 * Without a search term the only rule is that the row isn't deleted. The term 'anh' adds a nested
 * group, so that a row needs deleted_at to be null and its name or its id to match '%anh%'.
 */
const page = (search?: string): LocalRuleQuery => ({
  condition: 'AND',
  rules: [
    { property: 'deleted_at', operator: '=', value: null },
    ...(search
      ? [
          {
            condition: 'OR' as const,
            rules: (['name', 'id'] as const).map(property => ({
              property,
              operator: 'like' as const,
              value: `%${search}%`,
            })),
          },
        ]
      : []),
  ],
  orderBy: { sort: 'name', order: 'ASC' },
  limit: 20,
});

async function open(username: string, password: string) {
  const { injector } = await createApplication(appConfig);
  await injector.get(AuthService).login(username, password);
  const appState = injector.get(AppStateService);
  // Signing in can return before the state is filled, so this looks again every 10 ms, without a
  // limit of its own.
  while (!appState.state.appInfo) await new Promise(resolve => setTimeout(resolve, 10));
  const source = await injector.get(DatabaseService).openDatabase(username);
  const sync = async () => {
    const start = performance.now();
    await injector.get(SyncService).synchroniseP();
    return (performance.now() - start) / 1000;
  };
  return { injector, source, sync };
}

/** Seconds that the first sync of a user takes. */
const synchroniseOnce = async (username: string, password: string) => (await open(username, password)).sync();

/** Two syncs of a user, one right after the other; between them the caller can look at the back end. */
async function synchroniseTwice(username: string, password: string, between: () => Promise<void>): Promise<number> {
  const { sync } = await open(username, password);
  // Only the first sync is reported; the second runs for its effect on the back end.
  const seconds = await sync();
  await between();
  await sync();
  return seconds;
}

async function measure(username: string, password: string) {
  const { injector, source, sync } = await open(username, password);
  const stalls = watchStalls();
  const syncSeconds = await sync();
  const stall = stalls();

  const tables = new Map<string, object[]>();
  // Tables without rows are left out, which is why rows[0] can be read further on.
  for (const { tableName } of source.entityMetadatas) {
    const rows: object[] = await source.query(`SELECT * FROM "${tableName}"`);
    if (rows.length) tables.set(tableName, rows);
  }
  const total = [...tables.values()].reduce((sum, rows) => sum + rows.length, 0);

  const store = injector.get(SqlStore);
  const bare = await store.createConnection('bare.sqlite');
  await bare.open();
  // The comparison type = 'index' yields 0 or 1, so tables are created before the indexes that
  // need them. SQLite keeps no sql for the indexes it makes itself, and its own sqlite_ tables
  // can't be created by hand.
  const schema: { sql: string }[] = await source.query(
    `SELECT sql FROM sqlite_master WHERE sql IS NOT NULL AND name NOT LIKE 'sqlite_%' ORDER BY type = 'index'`,
  );
  await bare.execute(schema.map(({ sql }) => sql).join(';\n'));
  // The app's own statement, without anything around it.
  const statements = [...tables].flatMap(([table, rows]) =>
    chunksOf(rows as Record<string, unknown>[], WRITE_CHUNK).map(chunk => {
      // A column that is null in the whole chunk is left out, so two chunks of one table can have
      // different statements.
      const columns = Object.keys(rows[0]).filter(name => chunk.some(row => row[name] !== null));
      // Values are read by their position in the row's JSON array, so this order must be the one
      // in which the chunk is turned into arrays below.
      const values = columns.map((_, index) => `j.row->>${index}`).join(', ');
      const sql =
        `INSERT INTO "${table}" (${columns.map(name => `"${name}"`).join(', ')}) SELECT ${values} FROM ` +
        '(WITH parsed AS MATERIALIZED (SELECT jsonb(value) AS row FROM json_each(?)) SELECT row FROM parsed) j';
      return [sql, JSON.stringify(chunk.map(row => columns.map(name => row[name])))];
    }),
  );
  // The statements and their JSON are complete by now, so the time covers only the writing.
  const bareStart = performance.now();
  for (const [sql, json] of statements) await bare.run(sql, [json]);
  const bareSeconds = (performance.now() - bareStart) / 1000;
  await bare.close();
  await store.remove('bare.sqlite');

  const accounts = injector.get(AccountService);
  const list = await median(21, () => accounts.findLocalWhereP(page(), joins));
  // One run is the count and the page of results together, both with the same term and joins.
  const search = await median(21, async () => {
    await accounts.countWhereP(page('anh'), joins);
    await accounts.findLocalWhereP(page('anh'), joins);
  });
  return {
    rows: total,
    syncSeconds,
    bareSeconds,
    stall,
    list,
    search,
    tables: [...tables].map(([name, rows]) => [name, rows.length]),
  };
}

Object.assign(globalThis, { measure, synchroniseOnce, synchroniseTwice });
