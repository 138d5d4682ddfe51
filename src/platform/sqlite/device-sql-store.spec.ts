import { createEngine } from '../../testing/engine';
import { DeviceSqlStore } from './device-sql-store';

const plugin = vi.hoisted(() => ({ known: new Set<string>(), isBusy: true }));

vi.mock('@capacitor-community/sqlite', () => ({
  CapacitorSQLite: {},
  SQLiteConnection: class {
    checkConnectionsConsistency = async () => ({ result: true });
    isConnection = async (file: string) => ({ result: plugin.known.has(file) });
    closeConnection = async (file: string) => void plugin.known.delete(file);
    createConnection = async (file: string) => {
      if (plugin.known.has(file)) throw new Error(`CreateConnection: Connection ${file} already exists`);
      plugin.known.add(file);
      const open = async () => {
        if (plugin.isBusy) throw new Error('Open: database is locked');
      };
      return { open };
    };
  },
}));

test('a database that could not be opened can be opened later', async () => {
  const { run } = await createEngine();
  const store = run(() => new DeviceSqlStore());
  const open = async () => (await store.createConnection('ann.sqlite')).open();
  await expect(open()).rejects.toThrow('locked');
  plugin.isBusy = false;
  await open();
});
