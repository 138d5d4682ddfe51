import { TOKEN_KEY } from '../../core/signed-in-user';
import { DeviceStorage } from './device-storage';

const [files, keychain] = vi.hoisted(() => [new Map<string, unknown>(), new Map<string, unknown>()]);

vi.mock('idb-keyval', () => ({
  createStore: () => files,
  get: async (key: string) => files.get(key),
  set: async (key: string, value: unknown) => void files.set(key, value),
  del: async (key: string) => void files.delete(key),
}));
vi.mock('@aparajita/capacitor-secure-storage', () => ({
  SecureStorage: {
    get: async (key: string) => keychain.get(key) ?? null,
    set: async (key: string, value: unknown) => void keychain.set(key, value),
    remove: async (key: string) => keychain.delete(key),
  },
}));

test('the token, and only the token, is kept by the system', async () => {
  const storage = new DeviceStorage();
  const token = { access_token: 'abc', token_type: 'Bearer' };
  await storage.set(TOKEN_KEY, token);
  await storage.set('ann.settings.language', 'nl');
  expect([[...files.keys()], [...keychain.keys()]]).toEqual([['ann.settings.language'], [TOKEN_KEY]]);
  expect([await storage.get(TOKEN_KEY), await storage.get('ann.settings.language')]).toEqual([token, 'nl']);
  await storage.remove(TOKEN_KEY);
  expect(await storage.get(TOKEN_KEY)).toBeNull();
});
