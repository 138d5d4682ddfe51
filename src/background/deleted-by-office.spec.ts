import type { ProviderToken } from '@angular/core';
import type { BaseModel } from '../data/base.model';
import { TaskStatus } from '../data/entities/tasks';
import { AccountContactService } from '../services/accounts/account-contact.service';
import { AddressService } from '../services/accounts/address.service';
import { TaskService } from '../services/crm/task.service';
import type { RemoteModelService } from '../sync/remote-model.service';
import { startDemo } from './testing';

vi.setConfig({ testTimeout: 60_000 });

test.each([
  ['crm', 'demo', 'contacts', AccountContactService, {}],
  ['crm', 'demo', 'addresses', AddressService, {}],
  ['crm', 'demo', 'tasks', TaskService, { status_id: TaskStatus.PLANNED }],
  ['sfa', 'khoa', 'contacts', AccountContactService, {}],
  ['sfa', 'khoa', 'addresses', AddressService, {}],
] as const)('%s, %s: the office deletes one of the %s', async (edition, username, resource, type, kind) => {
  const { sync, get, switches, writes } = await startDemo(edition, username);
  await sync.synchroniseP();
  const service = get(type as ProviderToken<RemoteModelService<BaseModel>>);
  const live = async () => (await service.findLocalP({ deleted_at: null, ...kind })).map(({ uuid }) => uuid).sort();
  const [deleted, ...others] = await live();
  switches.put({ resource, rows: [{ uuid: deleted!, deleted_at: '2026-01-01 00:00:00' }] });
  writes();
  await sync.synchroniseP();
  expect(await live()).toEqual(expect.arrayContaining(others));
  expect(await live()).not.toContain(deleted);
  await sync.synchroniseP();
  expect(writes()).toEqual([]);
});
