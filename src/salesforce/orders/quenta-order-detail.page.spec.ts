/*
 * Runs the order page on stored rows and drives it as a user would, through buttons, fields and
 * dialogs. The open helper stores an order with its lines, shows the page and returns ways to read
 * the stored rows and the waiting uploads. The tests compare what the screen shows, what is stored
 * and what will be sent. After a dialog's answer or a published event, screen.settle lets the work
 * this sets off finish before the result is read.
 */
import { Account, Address } from '../../data/entities/accounts';
import {
  DirectOrder,
  DirectOrderProduct,
  DirectOrderStatus,
  Product,
  ProductColor,
  ProductProductColor,
} from '../../data/entities/orders';
import { ApprovalStatus } from '../../data/entities/visits';
import { Events } from '../../core/events';
import { DirectOrderService } from '../../services/orders/direct-order.service';
import { openScreen, rowsOf } from '../../testing/screen';
import { QuentaOrderDetailPage } from './quenta-order-detail.page';

const SYNCED = { synced_at: '2024-01-01 00:00:00', updated_at: '2024-01-01 00:00:00', deleted_at: null };
const PERMISSIONS = [
  'order_detail_product_show_discount_tarvik_sfa_app',
  'order_discount_tarvik_sfa_app',
  'order_detail_header_ship_to_tarvik_sfa_app',
  'order_integration_email_direct_orders',
];
const product = (id: number, more: Partial<Product> = {}) => ({
  ...{ id, name: `Paint ${id}`, listprice: 10, listprice_currency: 'EUR', pack_size: 6, volume: 2 },
  ...{ user_discount_allowed: 1, deleted_at: null, ...more },
});
/**
 * Twelve pieces are two packs of 6 and worth 120, so the two default lines make up the 240 that
 * open gives the order.
 */
const line = (uuid: string, product_id: number, more: Partial<DirectOrderProduct> = {}) => ({
  ...{ uuid, product_id, direct_order_uuid: 'order', quantity: 12, price: 10, ...SYNCED, ...more },
});

/**
 * Product 3 comes in two colours, so the choice names one of them; its single pack adds 6 * 10 =
 * 60 to a total.
 */
const chosenPaint = { id: 3, quantity: 6, listprice: 10, product_group_id: 0, volume: 1, product_color_id: 21 };

async function open(order: Partial<DirectOrder> = {}, lines = [line('one', 1), line('two', 2)]) {
  const values = { uuid: 'order', id: 40, account_id: 3, pricelist_id: 5, price: 240, delivery_address_id: 8 };
  const status = { status_id: DirectOrderStatus.OPEN, approval_status_id: ApprovalStatus.OPEN };
  const screen = await openScreen(QuentaOrderDetailPage, {
    permissions: PERMISSIONS,
    params: { uuid: 'order' },
    rows: [
      rowsOf(Account, { id: 3, name: 'Shop', sap_id: '77' }),
      rowsOf(Address, { id: 8, address: 'Quay 1' }),
      rowsOf(Product, product(1), product(2), product(3, { volume: 1 })),
      rowsOf(ProductColor, { id: 21, name: 'Red' }, { id: 22, name: 'Blue' }),
      rowsOf(ProductProductColor, { product_id: 3, product_color_id: 21 }, { product_id: 3, product_color_id: 22 }),
      rowsOf(DirectOrder, { ...values, ...status, ...SYNCED, ...order }),
      rowsOf(DirectOrderProduct, ...lines),
    ],
  });
  // Reads the store anew at each call. Lines are keyed by uuid, and removed ones are still among
  // them with deleted_at set.
  const stored = async () => ({
    order: (await screen.read(DirectOrder, { uuid: 'order' }))[0],
    lines: Object.fromEntries((await screen.read(DirectOrderProduct)).map(each => [each.uuid, each])),
  });
  // Each waiting job is reduced to its parameters, so the length of the list tells how often
  // something goes up.
  const uploads = async () => (await screen.jobs()).map(({ eventParams }) => eventParams);
  return { screen, stored, uploads };
}

test('what was tapped just before leaving is stored, and the order goes up once', async () => {
  const { screen, stored, uploads } = await open();
  expect(screen.text('ion-footer')).toContain('Total Value 240.00');
  await screen.tap('Quantity +');
  await screen.tap('Quantity +');
  await screen.tap('Discount % +');
  // Two packs more bring the list total from 240 to 360. The tapped line is then worth 240, and
  // one percent off it takes away 2.40.
  expect(screen.text('ion-footer')).toContain('Total Value 360.00 357.60');
  // The price is read at the moment view:update arrives, which shows that it was stored before
  // others were told to reload.
  const readBehind = Promise.withResolvers<number | null>();
  screen.get(Events).subscribe('view:update', async () => readBehind.resolve((await stored()).order.price));
  await screen.leave();
  expect(await readBehind.promise).toBe(357.6);
  const { order, lines } = await stored();
  expect(order.price).toBe(357.6);
  // Which of the two lines was tapped depends on their order on the screen, so the values are
  // looked for in both.
  expect(Object.values(lines)).toContainEqual(
    expect.objectContaining({ quantity: 24, user_discount_percentage: 1, total_discount_percentage: 1 }),
  );
  // Three taps and the leaving together make one upload.
  expect(await uploads()).toEqual([
    { table: 'direct_orders', uuid: 'order', options: { updateView: false, syncProducts: true } },
  ]);
});

test('two taps quicker than the screen count twice, in the line as in the total', async () => {
  const { screen, stored } = await open({}, [line('one', 1)]);
  // The clicks run in one synchronous stretch, so nothing is drawn between them and the second has
  // to build on the result of the first.
  const more = document.querySelector<HTMLElement>('[aria-label="Quantity +"]')!;
  for (let tap = 0; tap < 2; tap++) more.click();
  await screen.leave();
  const { order, lines } = await stored();
  // The order starts at 240 although its one line is worth 120: a change adds its difference to
  // the stored total, which is not summed anew from the lines.
  expect([order.price, lines['one'].quantity]).toEqual([240 + 12 * 10, 24]);
});

test('of two remarks only the one that was edited is stored', async () => {
  const { screen, stored, uploads } = await open({ logistics_notes: 'Back door', customer_support_notes: null });
  const answer = async (customer_support_notes: string) => {
    await screen.tap('Remarks');
    // This note changes in the store behind the open dialog. The dialog still answers with the old
    // "Back door", which must not overwrite it.
    await screen.get(DirectOrderService).updateLocal('order', { logistics_notes: 'Front door' });
    await screen.overlay().dismiss({ logistics_notes: 'Back door', customer_support_notes });
    await screen.settle();
  };
  // An empty text where the note was null counts as no change, so nothing is sent.
  await answer('');
  expect(await uploads()).toEqual([]);
  await answer('Call first');
  const remarks = { logistics_notes: 'Front door', customer_support_notes: 'Call first' };
  expect([(await stored()).order, await uploads()]).toMatchObject([remarks, [{ uuid: 'order' }]]);
});

test('should the app end right after a tap, it is stored and its upload is waiting', async () => {
  const { screen, stored, uploads } = await open();
  expect(await uploads()).toEqual([]);
  await screen.tap('Quantity +');
  // Nothing here leaves the page or flushes the editor: the tap alone has to bring 240 + 60 into
  // the store and the upload into the queue.
  expect((await stored()).order.price).toBe(300);
  expect(await uploads()).toMatchObject([{ table: 'direct_orders', uuid: 'order' }]);
});

test('leaving without a change sends nothing', async () => {
  const { screen, uploads } = await open();
  await screen.leave();
  expect(await uploads()).toEqual([]);
});

test('a reload in the middle of a change keeps it', async () => {
  const { screen, stored } = await open();
  const events = screen.get(Events);
  await screen.tap('Quantity +');
  events.publish('view:update', { sync_type: 'single-sync', model_table: 'direct_orders', model_uuid: 'order' });
  await screen.settle();
  // Had the reload put older rows over the change, the footer would be back at 240.00.
  expect(screen.text('ion-footer')).toContain('300.00');
  expect((await stored()).order.price).toBe(300);
});

test('what a colleague has changed counts as soon as a sync has brought it', async () => {
  const { screen, stored } = await open();
  // Line and total are replaced together, as six pieces more at 10 make 300. The next pack must
  // give 360; counted from the old 240 it would give 300.
  await screen.store(DirectOrderProduct, line('two', 2, { quantity: 18 }));
  await screen.store(DirectOrder, { ...(await stored()).order, price: 300 });
  screen.get(Events).publish('view:update', { sync_type: 'full-sync' });
  await screen.settle();
  await screen.tap('Quantity +');
  expect((await stored()).order.price).toBe(360);
});

test('a quantity of nought asks for the removal and counts only when confirmed', async () => {
  const { screen, stored } = await open({ price: 120 }, [line('one', 1)]);
  // Both start together, so the field's 0 and the tap on submit meet. The removal question must be
  // the only dialog that opens.
  await Promise.all([screen.fill('Quantity', '0'), screen.tap('Submit Order')]);
  expect(screen.overlays).toHaveLength(1);
  expect(screen.overlay().text).toContain('Are you sure you want to remove this product?');
  await screen.overlay().press('Cancel');
  await screen.tap('Discount % +');
  await screen.page.editor.flush();
  // One percent off 120 leaves 118.80, and the line still has its 12 pieces because the refused 0
  // was never applied.
  expect(await stored()).toMatchObject({ order: { price: 118.8 }, lines: { one: { quantity: 12 } } });
  await screen.fill('Quantity', '0');
  await screen.overlay().press('OK');
  await screen.settle();
  expect(screen.text()).toContain('This order has no products yet.');
  // A removed line keeps its row and is only marked by deleted_at, while its worth leaves the
  // total.
  expect(await stored()).toMatchObject({ order: { price: 0 }, lines: { one: { deleted_at: expect.any(String) } } });
});

test('an order is submitted as it stands on the screen, once nothing is wrong with it', async () => {
  const { screen, stored, uploads } = await open({}, [line('one', 3)]);
  // The line has a product with two colours and none chosen, so submitting stops at a message.
  await screen.tap('Submit Order');
  expect(screen.toasts.pop()).toContain('complete what is marked');
  await screen.tap('Select color');
  expect(screen.overlay().inputs).toEqual({ productId: 3 });
  await screen.overlay().dismiss({ color: { id: 22, name: 'Blue' } });
  await screen.settle();
  const dialogs = screen.overlays.length;
  // A tap on the button ends the typing: nothing is drawn in between.
  await Promise.all([screen.fill('Quantity', '7'), screen.tap('Submit Order')]);
  // Seven is not a multiple of 6, so the submit dialog must not be added to those counted before.
  expect(screen.overlays).toHaveLength(dialogs);
  // One pack more from 7 goes to the next full pack, 12, and the order can be submitted.
  await screen.tap('Quantity +');
  await screen.tap('Submit Order');
  await screen.overlay().dismiss({ submit: true });
  await screen.settle();
  expect(await stored()).toMatchObject({
    order: { request_approval: 1 },
    lines: { one: { quantity: 12, product_color_id: 22 } },
  });
  expect(screen.visited).toEqual(['/sfa-quenta/order-list']);
  await screen.leave();
  // A submitted order goes up with updateView true, whereas plain changes to an order go up with
  // false.
  expect(await uploads()).toMatchObject([{ options: { updateView: true } }]);
});

test('added products are priced and stored together with the total', async () => {
  const { screen, stored } = await open();
  await screen.tap('Add Products');
  // The products already in the order are handed to the dialog along with the account and the
  // price list.
  expect(screen.overlay().inputs).toMatchObject({ accountId: 3, pricelistId: 5, selectedProducts: [1, 2] });
  await screen.overlay().dismiss({ products: [chosenPaint] });
  await screen.settle();
  expect(screen.text()).toContain('Red');
  const { order, lines } = await stored();
  expect(order.price).toBe(300);
  // The uuid of the new line is not known beforehand, so it is found by its content. It must carry
  // both the id and the uuid of its order.
  expect(Object.values(lines)).toContainEqual(
    expect.objectContaining({ product_id: 3, quantity: 6, direct_order_id: 40, direct_order_uuid: 'order' }),
  );
});

test('a deleted order goes up once, whatever was changed before', async () => {
  const { screen, stored, uploads } = await open();
  await screen.tap('Quantity +');
  await screen.tap('Delete Order');
  await screen.overlay().press('Delete');
  await screen.settle();
  await screen.leave();
  expect((await stored()).order.deleted_at).toEqual(expect.any(String));
  // The tap had already asked for an upload; the deletion must not add a second one.
  expect(await uploads()).toHaveLength(1);
});

test('an approved order can be taken back within a day, and is only read otherwise', async () => {
  // Cuts the ISO time to seconds and puts a space for the T, the form of the stored times:
  // 2024-03-01T10:00:00.000Z becomes 2024-03-01 10:00:00. Being the present time, it lies within
  // the day for cancelling.
  const submitted_at = new Date().toISOString().slice(0, 19).replace('T', ' ');
  const { screen, stored, uploads } = await open({ approval_status_id: ApprovalStatus.APPROVED, submitted_at });
  await expect(screen.tap('Add Products')).rejects.toThrow('disabled');
  await screen.tap('Cancel Order');
  await screen.overlay().dismiss({ confirmDeletion: true, comment: 'Twice' });
  await screen.settle();
  expect((await stored()).order).toMatchObject({ request_cancellation: 1, cancellation_reason: 'Twice' });
  expect(screen.toasts.join()).toContain('cancel the order #40');
  await screen.leave();
  expect(await uploads()).toMatchObject([{ options: { updateView: true } }]);
});

test('an order that is gone says so', async () => {
  // A row that is marked as deleted counts as absent, although it is still stored.
  const { screen } = await open({ deleted_at: '2024-02-01 00:00:00' });
  expect(screen.text()).toContain('This record is not on the device');
});

test('a tap while products are being added counts beside them', async () => {
  const { screen, stored } = await open();
  const { editor } = screen.page;
  const adding = editor.addProducts([chosenPaint]);
  // Letting the microtask queue turn thirty times gets addProducts under way before the change
  // comes in beside it.
  for (let i = 0; i < 30; i++) await Promise.resolve();
  editor.change(editor.products()[0], { quantity: 18 });
  await adding;
  await screen.settle();
  expect(screen.text('ion-footer')).toContain('360.00');
  // The added pack and the six pieces more are worth 60 each, so 240 becomes 360. Had one
  // overwritten the other, it would be 300.
  expect((await stored()).order.price).toBe(360);
});

test('an order without products costs nothing, whatever the server had rounded', async () => {
  // Taking two lines of 120 from 239.9996 would leave -0.0004, yet an order without lines has to
  // show exactly 0.00.
  const { screen } = await open({ price: 239.9996 });
  for (const _ of [1, 2]) {
    await screen.tap('Remove Product');
    await screen.overlay().press('OK');
    await screen.settle();
  }
  expect(screen.text('ion-footer .total dd')).toBe('0.00');
});

test('a tap on an order that the server has taken away is dropped', async () => {
  const { screen, stored } = await open();
  // The row disappears without an event, so the page still shows the order when the tap comes. The
  // change must neither bring the row back nor raise a message.
  await screen.get(DirectOrderService).deleteLocalP({ uuid: 'order' });
  await screen.tap('Quantity +');
  screen.get(Events).publish('view:update', { model_table: 'direct_orders', model_uuid: 'order' });
  await screen.settle();
  expect(screen.text()).toContain('This record is not on the device');
  expect((await stored()).order).toBeUndefined();
  expect(screen.toasts).toEqual([]);
});

test('an order that was approved behind an open dialog is not changed any more', async () => {
  const { screen, stored, uploads } = await open();
  await screen.tap('Add Products');
  // The approval arrives while the product dialog is open, so its answer meets an order that is
  // closed to changes.
  await screen.store(DirectOrder, { uuid: 'order', approval_status_id: ApprovalStatus.APPROVED });
  screen.get(Events).publish('view:update', { model_table: 'direct_orders', model_uuid: 'order' });
  await screen.settle();
  await screen.overlay().dismiss({ products: [chosenPaint] });
  await screen.settle();
  // Still the two lines from the start: the chosen product was not added.
  expect(Object.keys((await stored()).lines)).toHaveLength(2);
  expect(screen.toasts.join()).toContain('can no longer be changed');
  await screen.leave();
  expect(await uploads()).toEqual([]);
});

test('a line shows the price that the total counts, and says when its product is gone', async () => {
  // The stored 228 is 120 less ten percent plus 120. Product 99 has no row and so no list price;
  // the line's own price of 10 stands in for it, which keeps the total before discount at 240.
  const { screen } = await open({ price: 228 }, [line('one', 1, { total_discount_percentage: 10 }), line('two', 99)]);
  const lines = screen.texts('app-order-line');
  expect(lines.find(text => text.includes('Paint 1'))).toContain('10.00 9.00');
  const gone = lines.find(text => text.includes('99'));
  expect(gone).toContain('Product 99 is no longer available. Please remove it.');
  expect(gone).toContain('10.00');
  expect(screen.text('ion-footer')).toContain('Total Value 240.00 228.00');
});
