/// <reference lib="webworker" />
import sqlite3InitModule, {
  type Database,
  type PreparedStatement,
  type SAHPoolUtil,
  type Sqlite3Static,
} from '@sqlite.org/sqlite-wasm';
import type { SqlRow, SqlStatement, SqlValue } from './sql-store';

interface OpenDatabase {
  db: Database;
  /** Prepared statements, the latest used last. */
  statements: Map<string, PreparedStatement>;
}

/**
 * The id comes back as the first item of the reply, followed by null and the result, or by the
 * text of an error.
 */
type Request = [id: number, operation: string, args: unknown[]];

/**
 * Counted for each database, since every open one keeps a map of its own.
 */
const STATEMENT_LIMIT = 100;
const databases = new Map<string, OpenDatabase>();
let sqlite3: Sqlite3Static;
/**
 * Stays undefined until getPool() succeeds. The functions that write `pool!` rely on an operation
 * that has awaited getPool() before it calls them.
 */
let pool: SAHPoolUtil | undefined;

async function getPool(): Promise<SAHPoolUtil> {
  if (pool) return pool;
  const init = sqlite3InitModule as unknown as (options: object) => Promise<Sqlite3Static>;
  sqlite3 = await init({ locateFile: (file: string) => new URL(`/${file}`, self.location.origin).href });
  const options = {
    name: 'opfs-sahpool',
    initialCapacity: 12,
    forceReinitIfPreviouslyFailed: true,
    // Else an attempt that fails deletes all files.
    preserveOnInitFailure: true,
  };
  // Another window may still be letting go of the files.
  for (let attempt = 0; !pool; attempt++) {
    try {
      pool = await sqlite3.installOpfsSAHPoolVfs(options);
    } catch (error) {
      // The first try and 50 more, 100 ms apart: about five seconds of waiting before the error
      // reaches the request.
      if (attempt >= 50) throw error;
      await new Promise(resolve => setTimeout(resolve, 100));
    }
  }
  return pool;
}

function opened(name: string): OpenDatabase {
  const database = databases.get(name);
  if (!database) throw new Error(`Database ${name} is not open`);
  return database;
}

function prepare({ db, statements }: OpenDatabase, sql: string): PreparedStatement {
  const known = statements.get(sql);
  const statement = known ?? db.prepare(sql);
  // A Map keeps the order of insertion, so taking the entry out and putting it back makes it the
  // last. The first entry is then the one unused for longest.
  statements.delete(sql);
  statements.set(sql, statement);
  if (statements.size > STATEMENT_LIMIT) {
    // The statement to be returned was just put last, so the one finalized here is never the one
    // that the caller gets.
    const [oldest, unused] = statements.entries().next().value!;
    unused.finalize();
    statements.delete(oldest);
  }
  return statement;
}

function openFile(name: string): void {
  const db = new pool!.OpfsSAHPoolDb(`/${name}`);
  try {
    // The locking mode must come first: without it a database in WAL mode cannot be opened again.
    db.exec('PRAGMA locking_mode=exclusive; PRAGMA journal_mode=WAL; PRAGMA synchronous=NORMAL;');
    // A negative cache size counts in KiB, not in pages: about 32 MB.
    db.exec('PRAGMA temp_store=MEMORY; PRAGMA cache_size=-32000;');
  } catch (error) {
    // The database is entered in the map only after its settings have worked. A connection that
    // fails before that must be closed here, as closeFile() would not find it.
    db.close();
    throw error;
  }
  databases.set(name, { db, statements: new Map() });
}

function closeFile(name: string): void {
  const database = databases.get(name);
  // A file that is not open is no error, so remove() and setAside() can call this without asking
  // first.
  if (!database) return;
  // Statements belong to their connection and must be finalized before it closes.
  for (const statement of database.statements.values()) statement.finalize();
  database.db.close();
  databases.delete(name);
}

/** With what the database has left beside the file: a new one of the same name would take that for its own. */
const partsOf = (name: string) =>
  pool!.getFileNames().filter(path => path === `/${name}` || path.startsWith(`/${name}-`));

const damagedFolder = async () =>
  (await navigator.storage.getDirectory()).getDirectoryHandle('damaged', { create: true });

/** Beside the pool, which takes only files that can be read. */
async function copyAside(path: string): Promise<void> {
  // Names in the pool begin with a slash, which a file name in a folder may not contain:
  // "/a.db-wal" becomes "a.db-wal".
  const file = await (await damagedFolder()).getFileHandle(path.slice(1), { create: true });
  const handle = await file.createSyncAccessHandle();
  try {
    // Writing alone would leave the end of a longer file in place behind the new content.
    handle.truncate(0);
    handle.write(pool!.exportFile(path) as Uint8Array<ArrayBuffer>);
    handle.flush();
  } finally {
    // The handle locks the file until it is closed, so this must happen after a failed write too.
    handle.close();
  }
}

async function forgetAside(name: string): Promise<void> {
  const folder = await damagedFolder();
  for await (const file of folder.keys()) if (file.startsWith(name)) await folder.removeEntry(file);
}

function run(name: string, sql: string, values?: SqlValue[]) {
  const database = opened(name);
  const statement = prepare(database, sql);
  try {
    if (values?.length) statement.bind(values);
    statement.step();
  } finally {
    // The statement stays in the cache. Without clearing its values, a later call that binds none
    // would run with those of this one.
    statement.reset(true);
  }
  // The row id belongs to the connection, not to the statement: after an update it is still that
  // of the last insert.
  const lastId = Number(sqlite3.capi.sqlite3_last_insert_rowid(database.db));
  return { changes: { changes: Number(database.db.changes()), lastId } };
}

function query(name: string, sql: string, parameters?: SqlValue[]) {
  const statement = prepare(opened(name), sql);
  const values: SqlRow[] = [];
  try {
    if (parameters?.length) statement.bind(parameters);
    let columns: string[] | undefined;
    while (statement.step()) {
      // The names are read once, at the first row. Of two columns with the same name the later one
      // wins: `a.id, b.id` leaves one `id`, that of b.
      columns ??= statement.getColumnNames([]);
      const row: SqlRow = {};
      for (let index = 0; index < columns.length; index++) row[columns[index]] = statement.get(index) as SqlValue;
      values.push(row);
    }
  } finally {
    statement.reset(true);
  }
  return { values };
}

/**
 * Looked up by the operation name of a request. The functions may return a value or a promise, as
 * work() awaits either; an unknown name throws there and is answered as an error.
 */
const operations: Record<string, (...args: never[]) => unknown> = {
  async open(name: string) {
    await getPool();
    if (!databases.has(name)) openFile(name);
  },
  close: closeFile,
  async exists(name: string) {
    return (await getPool()).getFileNames().includes(`/${name}`);
  },
  async remove(name: string) {
    await getPool();
    closeFile(name);
    await forgetAside(name);
    // True if the pool held at least one file of the database; a copy that was set aside does not
    // count.
    return partsOf(name).map(path => pool!.unlink(path)).length > 0;
  },
  async setAside(name: string) {
    await getPool();
    closeFile(name);
    await forgetAside(name);
    // All parts are copied before the first is deleted, so a copy that fails leaves the originals
    // in the pool.
    for (const path of partsOf(name)) await copyAside(path);
    for (const path of partsOf(name)) pool!.unlink(path);
  },
  async import(name: string, bytes: Uint8Array) {
    await (await getPool()).importDb(`/${name}`, bytes);
  },
  execute(name: string, sql: string) {
    opened(name).db.exec(sql);
    return { changes: { changes: 0 } };
  },
  run,
  query,
  executeSet(name: string, set: SqlStatement[]) {
    const { db } = opened(name);
    // A savepoint also works inside a transaction that the caller has begun, where BEGIN would
    // fail.
    db.exec('SAVEPOINT statement_set');
    try {
      for (const { statement, values } of set) run(name, statement, values);
      db.exec('RELEASE statement_set');
    } catch (error) {
      // ROLLBACK TO undoes the changes but keeps the savepoint open; only RELEASE ends it.
      db.exec('ROLLBACK TO statement_set; RELEASE statement_set');
      throw error;
    }
    // Counts statements, not rows: three statements that change ten rows give 3.
    return { changes: { changes: set.length } };
  },
};

/**
 * Another window can take the files over. They are let go between two transactions, never inside one; requests that
 * arrive afterwards wait here until this window starts anew.
 */
const requests: Request[] = [];
/**
 * Moves only forward, from running through pausing to paused.
 */
let state: 'running' | 'pausing' | 'paused' = 'running';
let busy = false;

/**
 * SQLite turns autocommit off between BEGIN and COMMIT. With no database open the answer is false
 * without touching `sqlite3`, which may not be loaded yet.
 */
const inTransaction = () =>
  [...databases.values()].some(({ db }) => sqlite3.capi.sqlite3_get_autocommit(db.pointer!) === 0);

function pause(): void {
  // The pool refuses to pause while one of its files is open.
  [...databases.keys()].forEach(closeFile);
  pool?.pauseVfs();
  state = 'paused';
  postMessage(['paused']);
}

async function work(): Promise<void> {
  // One loop serves the queue, so requests run one after another, also across an await. A call
  // that comes meanwhile can return, as the running loop will find its request.
  if (busy) return;
  busy = true;
  while (state !== 'paused') {
    // Checked before each request. With BEGIN, INSERT, COMMIT and SELECT queued and a pause that
    // arrives after BEGIN, the next two still run, then the files are let go and SELECT stays in
    // the queue.
    if (state === 'pausing' && !inTransaction()) {
      pause();
      break;
    }
    const request = requests.shift();
    if (!request) break;
    const [id, operation, args] = request;
    try {
      postMessage([id, null, await operations[operation](...(args as never[]))]);
    } catch (error) {
      postMessage([id, error instanceof Error ? error.message : String(error)]);
    }
  }
  busy = false;
}

addEventListener('message', ({ data }: MessageEvent<Request>) => {
  const [, operation] = data;
  if (operation === 'pause') {
    if (state === 'running') state = 'pausing';
  } else {
    requests.push(data);
  }
  // Needed for a pause as well: an idle worker has no loop running that would notice the new
  // state.
  void work();
});
