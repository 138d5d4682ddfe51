/*
 * Runs the page of a direct order from the first product to the saved order and compares screen,
 * database and the list of orders to be handled. The first tests take new orders. The later ones
 * open stored orders and let changes from elsewhere arrive at awkward moments: while a picker is
 * open, while a quantity is being edited, or just before a save. Totals are the quickest proof of
 * which lines and quantities the page works with.
 */
import { Events } from '../../core/events';
import { Account } from '../../data/entities/accounts';
import { DirectOrder, DirectOrderProduct, Pricelist, Product } from '../../data/entities/orders';
import { Campaign } from '../../data/entities/surveys';
import { Country } from '../../data/entities/system';
import { AccountContactService } from '../../services/accounts/account-contact.service';
import { DirectOrderHandlingList } from '../../services/orders/direct-order-handling-list';
import { DirectOrderProductService } from '../../services/orders/direct-order-product.service';
import { DirectOrderService } from '../../services/orders/direct-order.service';
import { openScreen, type Rows, rowsOf } from '../../testing/screen';
import { DirectOrderDetailPage } from './direct-order-detail.page';

/**
 * The primer has no list price, so it adds nothing to a total however many are ordered.
 */
const products = [
  { uuid: 'p1', id: 11, name: 'Wall paint', listprice: 12.5, listprice_currency: 'EUR' },
  { uuid: 'p2', id: 12, name: 'Primer', listprice: null, listprice_currency: 'EUR' },
];

/**
 * Without an order the page gets only the account and starts a new one. With an order the row is
 * stored as well, and the page is given its uuid. Both parameters are JSON text.
 */
const open = (order?: Partial<DirectOrder>, user = {}, ...rows: Rows[]) =>
  openScreen(DirectOrderDetailPage, {
    edition: 'crm',
    user,
    queryParams: {
      account: JSON.stringify({ uuid: 'a5' }),
      ...(order && { directOrder: JSON.stringify({ uuid: order.uuid }) }),
    },
    rows: [
      rowsOf(Account, { uuid: 'a5', id: 5, name: 'Verf & Co' }),
      rowsOf(Campaign, { uuid: 'c', id: 3, name: 'Spring sale', pricelist_id: 8 }),
      rowsOf(Pricelist, { uuid: 'l', id: 8, name: 'Dealers' }),
      rowsOf(Product, ...products),
      ...(order ? [rowsOf(DirectOrder, order)] : []),
      ...rows,
    ],
  });

test('an order is taken: products, quantities, campaign and its price list', async () => {
  const screen = await open();
  // Opening the page must not leave an empty order behind.
  expect(await screen.read(DirectOrder)).toEqual([]);
  await screen.tap('Add: Products');
  await screen.overlay().dismiss({ products });
  await screen.settle();
  // Adding products stores the order at once, although "Save" has not been tapped.
  expect(await screen.read(DirectOrder)).toMatchObject([
    { account_id: 5, campaign_id: 0, pricelist_id: 0, status_id: 6930001 },
  ]);
  await screen.tap('Quantity +');
  // The first line goes from 1 to 2: 2 × 12.50 is 25.00, and the primer has no price.
  expect(screen.text('.totals')).toContain('25.00 EUR');
  // Choosing campaign 3 must also bring in its price list 8, which is not entered here.
  await screen.fill('Campaign', 3);
  await screen.fill('Send to Order Handling', true);
  await screen.tap('Save');
  const [order] = await screen.read(DirectOrder);
  expect(order).toMatchObject({ campaign_id: 3, pricelist_id: 8, send_to_order_handling: 1 });
  const lines = await screen.read(DirectOrderProduct);
  expect(lines.map(line => [line.product_id, line.quantity, line.direct_order_uuid])).toEqual([
    [11, 2, order.uuid],
    [12, 1, order.uuid],
  ]);
  // The saved order is noted for order handling by its uuid.
  expect(await screen.get(DirectOrderHandlingList).read()).toEqual([order.uuid]);
  expect(screen.toasts).toEqual(['The order was succesfully saved.']);
});

test('the page of a new order, opened again, goes on with that order', async () => {
  // No row has the uuid "new", so the page has to take it as the uuid of an order still to be
  // made.
  const queryParams = { account: JSON.stringify({ uuid: 'a5' }), directOrder: JSON.stringify({ uuid: 'new' }) };
  const screen = await openScreen(DirectOrderDetailPage, {
    edition: 'crm',
    queryParams,
    rows: [rowsOf(Account, { uuid: 'a5', id: 5, name: 'Verf & Co' })],
  });
  await screen.tap('Save');
  expect(await screen.read(DirectOrder)).toMatchObject([{ uuid: 'new', account_id: 5, status_id: 6930001 }]);
  // The brackets reach a method that is not public. Called again for the same account, it must
  // find the stored order instead of making a second one.
  const again = screen.page['openOrder'](5);
  expect(await again).toMatchObject({ uuid: 'new' });
  expect(await screen.read(DirectOrder)).toHaveLength(1);
});

test('a link from outside orders nothing', async () => {
  // The parameters are those of the test before. Only the mark as a link differs, and it must keep
  // the page from making an order.
  const screen = await openScreen(DirectOrderDetailPage, {
    edition: 'crm',
    isLinked: true,
    queryParams: { account: JSON.stringify({ uuid: 'a5' }), directOrder: JSON.stringify({ uuid: 'new' }) },
    rows: [rowsOf(Account, { uuid: 'a5', id: 5, name: 'Verf & Co' })],
  });
  expect(screen.page.isMissing()).toBe(true);
  expect(await screen.read(DirectOrder)).toEqual([]);
});

test('a new order is of the day that its user has', async () => {
  vi.stubEnv('TZ', 'Asia/Ho_Chi_Minh');
  // Months count from 0, so this is 18:00 UTC on 25 December, which is already 01:00 on the 26th
  // in a zone seven hours ahead. Only Date is faked, so that real timers go on and the page can
  // settle.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.UTC(2026, 11, 25, 18) });
  try {
    const screen = await open();
    await screen.tap('Save');
    expect(await screen.read(DirectOrder)).toMatchObject([{ order_date: '2026-12-26' }]);
  } finally {
    // Done even if the test fails, or the tests after it would run with this clock and time zone.
    vi.useRealTimers();
    vi.unstubAllEnvs();
  }
});

test('an order that was not changed is not handed over again; lines deleted elsewhere stay away', async () => {
  const line = { direct_order_uuid: 'o', product_id: 11, quantity: 4 };
  const screen = await open(
    { uuid: 'o', id: 9, account_id: 5, order_date: '2024-03-01', send_to_order_handling: 1 },
    {},
    rowsOf(DirectOrderProduct, { uuid: 'x', ...line }, { uuid: 'y', ...line, deleted_at: '2024-03-02 00:00:00' }),
  );
  // 4 × 12.50 is 50.00; the deleted line would have made it 100.00.
  expect(screen.text('.totals')).toContain('50.00 EUR');
  expect(screen.text()).toContain('2024-03-01');
  // Nobody can tell what this means.
  await screen.fill('Quantity', '1.500');
  await screen.tap('Save');
  // The order is already marked for handling, and the unreadable quantity changed nothing, so this
  // save must not hand it over.
  expect(await screen.get(DirectOrderHandlingList).read()).toEqual([]);
  // Goes from 4 to 3, which shows that the text entered before never became the quantity.
  await screen.tap('Quantity −');
  await screen.tap('Save');
  expect(await screen.get(DirectOrderHandlingList).read()).toEqual(['o']);
  expect(await screen.read(DirectOrderProduct, { uuid: 'x' })).toMatchObject([{ quantity: 3 }]);
});

test('in Hungary order handling needs an address of the wholesaler', async () => {
  // The order is new and has no wholesaler yet, so there is no address to be found.
  const screen = await open(undefined, { country_id: Country.HUNGARY });
  await screen.fill('Send to Order Handling', true);
  await screen.settle();
  expect(screen.toasts).toEqual([expect.stringContaining('no e-mail address')]);
  // The tick is taken back, so the form does not promise a handover that cannot happen.
  expect(screen.field('Send to Order Handling')?.checked).toBe(false);
});

test('an address that only the server knows will do', async () => {
  const order = { uuid: 'o', account_id: 5, wholesaler_id: 6 };
  const screen = await open(order, { country_id: Country.HUNGARY });
  // No contact is stored on the device, so only the server's answer can allow the tick.
  const ask = vi.spyOn(screen.get(AccountContactService), 'findRemoteP').mockResolvedValueOnce([{ uuid: 'c' }]);
  await screen.fill('Send to Order Handling', true);
  // The question has to be about wholesaler 6, not about account 5, which places the order.
  expect(JSON.stringify(ask.mock.calls)).toContain(
    '"field":"account_id","type":"integer","input":"text","operator":"equal","value":6',
  );
  expect(screen.toasts).toEqual([]);
  expect(screen.field('Send to Order Handling')?.checked).toBe(true);
});

test('an order that cannot be stored says so', async () => {
  const screen = await open();
  await screen.fill('Campaign', 3);
  // Fails once only, as a full disk would, and the page must tell the user instead of passing over
  // it.
  vi.spyOn(screen.get(DirectOrderService), 'upsertLocalP').mockRejectedValueOnce(new Error('disk full'));
  await screen.tap('Save');
  expect(screen.toasts).toEqual([expect.stringContaining('Something went wrong')]);
});

test('an order shows what a sync brings, but never in place of what is being entered', async () => {
  const line = { uuid: 'x', direct_order_uuid: 'o', product_id: 11, quantity: 4 };
  const screen = await open(
    { uuid: 'o', id: 9, account_id: 5, status_id: 6930001 },
    {},
    rowsOf(DirectOrderProduct, line),
  );
  // Stands in for a sync: the order is changed in the database, then the event tells the open
  // pages to read again.
  const sync = async (changes: Partial<DirectOrder>) => {
    await screen.get(DirectOrderService).updateLocal('o', changes);
    screen.get(Events).publish('view:update');
    await screen.settle();
  };
  // Nothing has been entered yet, so the page takes over the new state.
  await sync({ status_id: 6930002 });
  expect(screen.page.draft()?.record.status_id).toBe(6930002);
  await screen.tap('Quantity +');
  await sync({ status_id: 6930003 });
  // The line was raised from 4 to 5, and 5 × 12.50 is 62.50. Had the second sync replaced the
  // draft, the total would be back at 50.00.
  expect(screen.text('.totals')).toContain('62.50 EUR');
});

test('after "Save" the total counts what a colleague has changed meanwhile', async () => {
  const line = { uuid: 'x', direct_order_uuid: 'o', product_id: 11, quantity: 4 };
  const screen = await open({ uuid: 'o', id: 9, account_id: 5 }, {}, rowsOf(DirectOrderProduct, line));
  // Gives the save something to store that has nothing to do with the line the colleague changes.
  await screen.fill('Order Date', '2024-03-04');
  await screen.store(DirectOrderProduct, { ...line, quantity: 6 });
  await screen.tap('Save');
  // The colleague's 6 × 12.50 is 75.00; the 4 read at the start would give 50.00.
  expect(screen.text('.totals')).toContain('75.00 EUR');
});

test('a wholesaler that is chosen while the order is read anew is taken over', async () => {
  const screen = await open({ uuid: 'o', id: 9, account_id: 5 });
  await screen.tap('Wholesaler');
  // The order is read again while the picker is open. The choice made afterwards has to reach the
  // order that the page holds by then, not the one it held when the picker opened.
  screen.get(Events).publish('view:update');
  await screen.settle();
  await screen.overlay().dismiss({ id: 6, name: 'Groothandel Bos' });
  await screen.tap('Save');
  expect(await screen.read(DirectOrder)).toMatchObject([{ wholesaler_id: 6 }]);
});

test('nothing is added to an order that was deleted elsewhere', async () => {
  const screen = await open({ uuid: 'o', id: 9, account_id: 5 });
  await screen.tap('Add: Products');
  // Deleted between opening the picker and answering it, so the page has to look at the stored
  // order again before it adds lines.
  await screen.get(DirectOrderService).updateLocal('o', { deleted_at: '2026-03-02 08:00:00' });
  await screen.overlay().dismiss({ products });
  await screen.settle();
  expect(await screen.read(DirectOrderProduct)).toEqual([]);
  expect(screen.text()).toContain('not on the device');
});

test('an order that was deleted elsewhere while it was edited comes back with its lines when it is saved', async () => {
  const ofOrder = { direct_order_uuid: 'o', quantity: 4 };
  const lines = rowsOf(
    DirectOrderProduct,
    { uuid: 'x', product_id: 11, ...ofOrder },
    { uuid: 'y', product_id: 12, ...ofOrder },
  );
  const screen = await open({ uuid: 'o', id: 9, account_id: 5 }, {}, lines);
  // Changes the first line only, from 4 to 5; the second is left untouched.
  await screen.tap('Quantity +');
  const deleted = { deleted_at: '2026-03-02 08:00:00' };
  await screen.get(DirectOrderService).updateLocal('o', deleted);
  // The lines are deleted one by one, as deleting the order here does not touch them.
  for (const uuid of ['x', 'y']) await screen.get(DirectOrderProductService).updateLocal(uuid, deleted);
  await screen.tap('Save');
  expect(await screen.read(DirectOrder)).toMatchObject([{ deleted_at: null }]);
  // The untouched line has to come back as well, with its old quantity, or the saved order would
  // have lost a product.
  expect(await screen.read(DirectOrderProduct)).toMatchObject([
    { quantity: 5, deleted_at: null },
    { quantity: 4, deleted_at: null },
  ]);
});
