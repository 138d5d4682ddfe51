/*
 * Checks how an order is started, against a real test database with navigation replaced by a
 * recorder. `setUp` signs in a user, stores the price lists a test names, and hands back the
 * service with what the test observes.
 */
import { ModalController, NavController } from '@ionic/angular';
import { Feedback } from '../../core/feedback';
import { USER_KEY } from '../../core/signed-in-user';
import { DirectOrder, Pricelist, PricelistType } from '../../data/entities/orders';
import { QueueJob } from '../../data/entities/system';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { storeRows } from '../../services/testing';
import { createEngine } from '../../testing/engine';
import { StartOrderService } from './start-order.service';

async function setUp(...pricelists: Partial<Pricelist>[]) {
  // Collects the closing of the dialog and the navigation in one list, so that their order can be
  // checked.
  const steps: string[] = [];
  const engine = await createEngine({}, [
    { provide: ModalController, useValue: {} },
    {
      provide: NavController,
      useValue: { navigateForward: async (way: string[]) => void steps.push(way.join('/')) },
    },
  ]);
  // The spy records the calls and still lets the real method run.
  const feedback = vi.spyOn(engine.get(Feedback), 'handleError');
  const database = await engine.openDatabase('ann');
  await engine.get(KeyValueStorage).set(USER_KEY, { username: 'ann', id: 7 });
  await storeRows(engine, Pricelist, pricelists);
  return { steps, feedback, start: engine.get(StartOrderService), database };
}

test('an order is made once for two taps, waits for its upload and opens when the dialog is gone', async () => {
  const { start, steps, database } = await setUp({ id: 5, type_id: PricelistType.SFA_APP });
  const close = async () => steps.push('closed');
  // Both calls begin before either order is finished. The second finds the first under way and
  // gets false, without making an order or closing the dialog.
  expect(await Promise.all([start.start({ id: 3 }, close), start.start({ id: 3 }, close)])).toEqual([true, false]);
  const orders = await database.getRepository(DirectOrder).find();
  expect(orders).toMatchObject([{ account_id: 3, pricelist_id: 5, owner_id: 7 }]);
  expect(steps).toEqual(['closed', `/sfa-quenta/order-detail/${orders[0].uuid}`]);
  const [job] = await database.getRepository(QueueJob).find();
  // The queued job has to name the very order that was made, or another record would be uploaded.
  expect(job.payload_value.eventParams).toMatchObject({ table: 'direct_orders', uuid: orders[0].uuid });
});

// `setUp` without arguments stores no price list, which makes the creation fail.
test('without a price list the user is told and stays', async () => {
  const { start, steps, feedback } = await setUp();
  expect(await start.start({ id: 3 })).toBe(false);
  expect(steps).toEqual([]);
  expect(feedback).toHaveBeenCalledWith(expect.any(Error), 'app-error', 'directOrders.messages.pricelistErrorMessage');
});
