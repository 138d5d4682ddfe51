import { SapTransferOrderStatus } from '../../data/entities/orders';
import { Network } from '../../platform/network';
import type { TestNetwork } from '../../platform/testing';
import { startOrdering } from './testing';
import { TransferOrderService } from './transfer-order.service';

const { PROCESSED, UNPROCESSED } = SapTransferOrderStatus;

const anItem = (uuid: string, Lgnum: string) => ({
  uuid,
  id: uuid.length,
  Lgnum,
  status_id: UNPROCESSED,
  created_at: '2024-03-01 08:00:00',
  updated_at: '2024-03-01 08:00:00',
});

async function start() {
  const items = [anItem('a', '200'), anItem('bb', '100'), anItem('ccc', '100')];
  const engine = await startOrdering({ 'sap-transfer-orders': items });
  const service = engine.get(TransferOrderService);
  await service.synchroniseOneWayP();
  return { ...engine, service, read: async () => (await service.findOneLocalP({ uuid: 'a' }))! };
}

test('warehouses are listed once, in order', async () => {
  const { service } = await start();
  expect(await service.getAllWarehouses()).toEqual(['100', '200']);
});

test('an item is processed when the server has accepted it', async () => {
  const { service, read, backend, feedback } = await start();
  const item = await read();
  expect(await service.startProcessing(item)).toMatchObject({ uuid: 'a', status_id: PROCESSED });
  expect(item.status_id).toBe(PROCESSED);
  const stored = await read();
  expect([stored.status_id, stored.needsSync()]).toEqual([PROCESSED, false]);
  expect(stored.processed_at).toMatch(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/);
  expect(backend.store.get('sap-transfer-orders', 'a')).toMatchObject({ status_id: PROCESSED });
  expect(feedback.shown).toEqual([]);
});

test('an item that is asked for again while it is processed is sent once', async () => {
  const { service, read, sent, feedback } = await start();
  const answers = await Promise.all([await read(), await read()].map(item => service.startProcessing(item)));
  expect(answers).toMatchObject([{ status_id: PROCESSED }, { status_id: PROCESSED }]);
  expect(sent()).toHaveLength(1);
  expect(feedback.shown).toEqual([]);
});

test.each([
  [{ message: 'Bin is locked' }, 'Error while processing: Bin is locked'],
  ['Bad gateway', 'Error while processing: Bad gateway'],
])('a refusal with %j leaves the item as it was', async (body, shown) => {
  const { service, read, backend, feedback } = await start();
  const item = await read();
  backend.switches.fault({ path: '*/sap-transfer-orders/a', status: 502, body });
  expect(await service.startProcessing(item)).toBeUndefined();
  expect([item.status_id, (await read()).status_id]).toEqual([UNPROCESSED, UNPROCESSED]);
  expect(feedback.shown).toEqual([shown]);
});

test('an item whose confirmation arrived is processed, whatever became of the answer', async () => {
  const { service, read, backend, feedback } = await start();
  backend.switches.fault({ path: '*/sap-transfer-orders/a', method: 'PUT', loseAnswer: true });
  expect(await service.startProcessing(await read())).toMatchObject({ status_id: PROCESSED });
  expect([(await read()).status_id, feedback.shown]).toEqual([PROCESSED, []]);
});

test('a colleague was quicker: the refusal is told once and the item shows as processed', async () => {
  const { service, read, backend, feedback } = await start();
  const item = await read();
  backend.switches.put({ resource: 'sap-transfer-orders', rows: [{ uuid: 'a', Tanum: '42', status_id: PROCESSED }] });
  expect(await service.startProcessing(item)).toBeUndefined();
  expect((await read()).status_id).toBe(PROCESSED);
  expect(feedback.shown).toEqual(['Error while processing: Transfer order 42 is already confirmed']);
});

test('an item that was called off meanwhile is told once and not offered again', async () => {
  const { service, read, backend, feedback } = await start();
  const item = await read();
  backend.switches.remove({ resource: 'sap-transfer-orders', uuid: 'a' });
  expect(await service.startProcessing(item)).toBeUndefined();
  expect([await read(), feedback.shown]).toEqual([null, ['Error while processing: Not found']]);
});

test('nothing is sent without a network', async () => {
  const { service, read, sent, feedback, get } = await start();
  (get(Network) as TestNetwork).online = false;
  expect(await service.startProcessing(await read())).toBeUndefined();
  expect(sent()).toEqual([]);
  expect(feedback.shown).toEqual(['No internet connection']);
});
