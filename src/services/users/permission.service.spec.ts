import { firstValueFrom } from 'rxjs';
import { environment } from '../../core/environment';
import { USER_KEY } from '../../core/signed-in-user';
import { MemoryStorage } from '../../platform/key-value-storage';
import { createEngine } from '../../testing/engine';
import { StdListService } from '../standard-lists/std-list.service';
import { PermissionService } from './permission.service';

test('permissions, roles and country of the signed-in user', async () => {
  environment.apploggw.enabled = false;
  const storage = new MemoryStorage();
  const { get, openDatabase } = await createEngine({ storage });
  await openDatabase('ann');
  const service = get(PermissionService);
  const lists = get(StdListService);
  expect(await firstValueFrom(service.can('read_tasks'))).toBe(false);

  const user = { username: 'ann', country_id: 7, permissions: { data: ['read_tasks'] }, roles: { data: ['REP'] } };
  await storage.set(USER_KEY, user);
  expect(await firstValueFrom(service.hasPermission(['read_tasks', 'read_cases']))).toEqual({
    read_tasks: true,
    read_cases: false,
  });
  expect(await firstValueFrom(service.hasRole(['MANAGER', 'REP']))).toBe(true);
  expect(await firstValueFrom(service.hasRole('MANAGER'))).toBe(false);

  expect(await service.isFromCountryP('Demo')).toBe(false);
  await lists.upsertLocalP(lists.buildStandardListItem(7, '7', 'SelectionCountries', 'Demo'));
  expect(await service.isFromCountryP('United Kingdom', 'Demo')).toBe(true);
  expect(await service.isFromCountryP('United Kingdom')).toBe(false);
});
