/*
 * Runs the list page on stored transfer orders and reads the result from the shown rows. The first
 * test walks through the filters in turn, each step building on the state that the one before
 * left. The second confirms an item through the service alone, to see that the list notices
 * without any action on the page.
 */
import { Events } from '../../core/events';
import { SapTransferOrder, SapTransferOrderStatus } from '../../data/entities/orders';
import { NativeHttpClient } from '../../platform/http-client';
import { TransferOrderService } from '../../services/orders/transfer-order.service';
import { openScreen, rowsOf } from '../../testing/screen';
import { SapTransferOrderListPage } from './sap-transfer-order-list.page';

const { PROCESSED, UNPROCESSED } = SapTransferOrderStatus;
/**
 * By default an item passes both filters that the page starts with, unprocessed and warehouse MHP.
 * A test names only what differs.
 */
const item = (uuid: string, more: Partial<SapTransferOrder> = {}) => ({
  ...{ uuid, Tanum: uuid, Lgnum: 'MHP', status_id: UNPROCESSED, Nsola: '7.5', Altme: 'ST' },
  ...more,
});

test('items are listed by state, warehouse and number, and anew after a sync', async () => {
  const screen = await openScreen(SapTransferOrderListPage, {
    rows: [
      rowsOf(
        SapTransferOrder,
        item('0011'),
        item('0022', { Lgnum: 'HAN' }),
        item('0033', { status_id: PROCESSED, processed_at: '2024-03-01 23:30:00' }),
        item('0044', { status_id: null }),
        item('0055', { deleted_at: '2024-03-01 00:00:00' }),
      ),
    ],
  });
  const numbers = () => screen.texts('ion-item').map(text => text.match(/00\d\d/)?.[0]);
  // Of the five items only 0011 is left: 0022 lies in another warehouse, 0033 is processed, 0044
  // has no status and 0055 is deleted. Its quantity of 7.5 is shown as 8.
  expect(screen.texts('ion-item')).toEqual([expect.stringMatching(/0011.*8 ST/)]);

  await screen.tap('Show processed');
  // 0044 is missing here too: in SQL a null status is neither equal nor unequal to a value.
  expect(screen.texts('ion-item')).toEqual([expect.stringMatching(/0033.*Confirmed at 01-03-2024/)]);
  await screen.tap('Show unprocessed');

  await screen.tap('MHP');
  expect(screen.overlay().inputs).toEqual({ selectedWarehouse: 'MHP' });
  await screen.overlay().dismiss({ selectedWarehouse: 'All' });
  await screen.settle();
  // Sorted before comparing, so the check doesn't depend on the order of the rows.
  expect(numbers().sort()).toEqual(['0011', '0022']);
  await screen.fill('Search..', '02');
  expect(numbers()).toEqual(['0022']);

  await screen.store(SapTransferOrder, item('0023'));
  screen.get(Events).publish('sync:finished');
  await screen.settle();
  // The search for '02' still holds after the sync, so 0023 comes in and 0011 stays out.
  expect(numbers().sort()).toEqual(['0022', '0023']);
  await screen.tap('0022');
  expect(screen.visited).toEqual(['/warehousing/sap-transfer-order-detail/0022']);
});

test('an item that is confirmed after the user has come back to the list leaves it', async () => {
  // Answers every request with status 200, so the confirmation goes through without a server.
  const http = { send: async () => ({ status: 200, data: '{}', headers: {}, url: '' }) };
  const screen = await openScreen(SapTransferOrderListPage, {
    rows: [rowsOf(SapTransferOrder, item('0011'), item('0022'))],
    providers: [{ provide: NativeHttpClient, useValue: http }],
  });
  const [first] = await screen.read(SapTransferOrder, { uuid: '0011' });
  // Called on the service directly, as when the work goes on after its popup has been closed.
  await screen.get(TransferOrderService).startProcessing(first!);
  await screen.settle();
  expect(screen.texts('ion-item')).toEqual([expect.stringContaining('0022')]);
});
