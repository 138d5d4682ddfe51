import { BrowserStorage } from './browser-storage';

const system = vi.hoisted(() => ({ entries: new Map<string, unknown>(), isClosed: false }));

type Store = (mode: string, work: (entries: typeof system.entries) => unknown) => Promise<unknown>;

vi.mock('idb-keyval', () => ({
  createStore: (): Store => {
    system.isClosed = false;
    return async (_mode, work) => {
      if (system.isClosed) throw new DOMException('The database connection is closing.', 'InvalidStateError');
      return work(system.entries);
    };
  },
  set: (key: string, value: unknown, store: Store) => store('readwrite', entries => entries.set(key, value)),
}));

test('what is stored after the system has closed the connection is stored all the same', async () => {
  const storage = new BrowserStorage();
  system.isClosed = true;
  await storage.set('ann.settings.language', 'nl');
  expect(system.entries.get('ann.settings.language')).toBe('nl');
});
