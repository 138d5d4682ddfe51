import { Events } from '../../core/events';
import { USER_KEY } from '../../core/signed-in-user';
import { User } from '../../data/entities/accounts';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { CurrentUser } from '../../services/users/current-user';
import { createEngine } from '../../testing/engine';
import { permissions } from './permissions';

test('permissions follow the signed-in user', async () => {
  const { get, run } = await createEngine();
  await get(KeyValueStorage).set(USER_KEY, { username: 'ann', permissions: { data: ['read_tasks'] } });
  const may = run(() => permissions('read_tasks', 'read_cases', 'app_default'));
  expect(may()).toEqual({ read_tasks: false, read_cases: false, app_default: false });
  await get(CurrentUser).loaded;
  expect(may()).toEqual({ read_tasks: true, read_cases: false, app_default: true });

  const events = get(Events);
  events.publish('user:updated', Object.assign(new User(), { permissions: { data: ['read_cases'] } }));
  expect(may()).toEqual({ read_tasks: false, read_cases: true, app_default: true });
  events.publish('logout:finished');
  expect(may().app_default).toBe(false);
});
