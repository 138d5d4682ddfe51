import { DatabaseService } from '../data/database.service';
import { KeyValueStorage } from '../platform/key-value-storage';
import { SpecificationService } from '../services/specifications/specification.service';
import { DeleteObjectsService } from './delete-objects.service';
import { startDemo } from './testing';

vi.setConfig({ testTimeout: 60_000 });

async function startChecking(edition: 'sfa' | 'crm') {
  const app = await startDemo(edition);
  await app.sync.synchroniseP();
  const objects = app.get(DeleteObjectsService);
  const checkAll = async () => {
    for (let index = 0; index < objects.toDeleteLength(); index++) await objects.deleteLocalObjects(index);
  };
  return { ...app, checkAll };
}

test.each(['sfa', 'crm'] as const)('%s: a check of all models leaves what the server still has', async edition => {
  const { checkAll, writes, sync, feedback, get } = await startChecking(edition);
  const connection = get(DatabaseService).getConnection();
  const countDeleted = async () => {
    const tables = ['accounts', 'visits', 'specifications', 'direct_orders', 'direct_order_products', 'product_colors'];
    const counts = tables.map(name => `(SELECT COUNT(*) FROM "${name}" WHERE deleted_at IS NOT NULL)`);
    return (await connection.query(`SELECT ${counts.join(' + ')} AS total`))[0].total;
  };
  await get(KeyValueStorage).set('demo.todelete.tmp', '0');
  await checkAll();
  expect(feedback.shown).toEqual(['deleteObjects.messages.finish']);
  expect(await get(KeyValueStorage).get('demo.todelete.tmp')).toBeNull();
  expect(await countDeleted()).toBe(0);
  writes();
  await sync.synchroniseP();
  expect(writes()).toEqual([]);
});

test('a specification that went to a colleague disappears here, and only here, until it comes back', async () => {
  const { get, switches, checkAll, writes, sync, server } = await startChecking('crm');
  const specifications = get(SpecificationService);
  const [{ uuid, owner_id }, edited] = await specifications.findLocalP();
  const isShown = async () => !!(await specifications.findOneLocalP({ uuid, deleted_at: null }));
  const giveTo = (owner: number | null) =>
    switches.put({ resource: 'specifications', rows: [{ uuid, owner_id: owner }] });
  giveTo(9999);
  // What the user changes while the server is asked is not hidden.
  switches.put({ resource: 'specifications', rows: [{ uuid: edited.uuid, owner_id: 9999 }] });
  const ask = specifications.findRemoteP.bind(specifications);
  vi.spyOn(specifications, 'findRemoteP').mockImplementationOnce(async params => {
    const listed = await ask(params);
    await specifications.updateLocal(edited.uuid, { name: 'Edited' });
    return listed;
  });
  await checkAll();
  expect(await specifications.findOneLocalP({ uuid: edited.uuid, deleted_at: null })).toMatchObject({ name: 'Edited' });
  expect(await isShown()).toBe(false);
  writes();
  await sync.synchroniseP();
  expect(writes()).toEqual([`PATCH specifications/${edited.uuid}`]);
  expect(server('specifications', uuid)?.deleted_at ?? null).toBeNull();
  giveTo(owner_id);
  await sync.synchroniseP();
  expect(await isShown()).toBe(true);
});
