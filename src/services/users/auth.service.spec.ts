import { demoData } from '../../../backend/testing';
import { TOKEN_KEY, USER_KEY } from '../../core/signed-in-user';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { startSignedIn } from '../testing';
import { AuthService } from './auth.service';

test('a user signs in, is known with his permissions, and signs out', async () => {
  const { get, backend } = await startSignedIn(demoData({}));
  const auth = get(AuthService);
  const storage = get(KeyValueStorage);
  const user = (await auth.getAuthenticatedUserP())!;
  expect(user).toMatchObject({ username: 'ann', id: 1 });
  expect(user.hasPermissions(['app_login'])).toBe(true);
  expect(await auth.getUserLastLogin(user)).toMatch(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/);
  await storage.set('ann.settings.language', 'nl');
  expect(await auth.getUserSelectedLanguageP()).toBe('nl');
  expect(await auth.getUserSelectedLanguageP({ username: 'ben' })).toBeNull();

  await auth.logout();
  expect(await auth.getAuthenticatedUserP()).toBeNull();
  expect(await auth.getUserSelectedLanguageP()).toBeNull();
  expect(await storage.keys()).not.toContain(TOKEN_KEY);
  expect(await storage.get('ann.settings.language')).toBe('nl');
  await backend.close();
});

test('a refused sign-in leaves nobody signed in', async () => {
  const { get, backend } = await startSignedIn(demoData({}));
  const auth = get(AuthService);
  await auth.logout();
  await expect(auth.login('ann', 'wrong')).rejects.toMatchObject({ status: 401 });
  backend.switches.fault({ path: '/api/whoami', status: 503 });
  await expect(auth.login('ann', 'demo1234')).rejects.toMatchObject({ status: 503 });
  expect(await get(KeyValueStorage).get(USER_KEY)).toBeNull();
  await backend.close();
});
