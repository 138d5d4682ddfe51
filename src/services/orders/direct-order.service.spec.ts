/*
 * Runs the order service and the line service together against a local database and a simulated
 * server, and checks what ends up on both sides. Each test calls `start`, which can seed the
 * server, and then fills the device through helpers such as `storeOrders` and `storeLines`. After
 * the calls under test it reads the local rows back, and where requests or messages matter it
 * looks at `sent()` and `feedback.shown`. Server failures and delays are switched on through
 * `backend.switches` just before the call that has to meet them.
 */
import { firstValueFrom } from 'rxjs';
import { AccountAccountGroup } from '../../data/entities/links';
import { DirectOrder, Pricelist, PricelistType, PricingRule, PricingRuleType } from '../../data/entities/orders';
import { ApprovalStatus } from '../../data/entities/visits';
import { DirectOrderProductService } from './direct-order-product.service';
import { DirectOrderService } from './direct-order.service';
import { aLine, anOrder, aProduct, startOrdering } from './testing';

const { IN_APPROVAL, APPROVED, REJECTED, IN_CANCELATION } = ApprovalStatus;

/**
 * The argument maps an API path such as `direct-orders` to the rows that the server holds at the
 * start. Its type is taken from `startOrdering`, so the two cannot drift apart.
 */
async function start(resources?: Parameters<typeof startOrdering>[0]) {
  const engine = await startOrdering(resources);
  return { ...engine, orders: engine.get(DirectOrderService), lines: engine.get(DirectOrderProductService) };
}

test('a new order needs a price list that is valid today', async () => {
  const { orders, store } = await start();
  const pricelist = { name: 'SFA', status_id: 1, country_id: 152, type_id: PricelistType.SFA_APP, currency_id: 1 };
  // The price list of 2020 is the only one stored, so creation has to fail. The empty result below
  // shows that the check comes before anything is written.
  await store(Pricelist, [{ ...pricelist, id: 8, valid_to: '2020-01-01' }]);
  await expect(orders.createOrder({ account: { id: 7 } })).rejects.toThrow(orders.pricelistErrorMessageKey);
  expect(await orders.findLocalP()).toEqual([]);

  // Without a `valid_to` the list counts as valid. The expired list 8 is still stored, so getting
  // 9 also shows that the choice goes by date.
  await store(Pricelist, [{ ...pricelist, id: 9 }]);
  const { uuid } = await orders.createOrder({ account: { id: 7 } });
  expect(await orders.findOneLocalP({ uuid })).toMatchObject({
    account_id: 7,
    pricelist_id: 9,
    owner_id: 1,
    created_by_id: 1,
    approval_status_id: ApprovalStatus.OPEN,
    request_approval: 0,
  });
});

test('the total counts live lines of known products by the rules of today', async () => {
  const { orders, store, storeLines, storeProducts } = await start();
  // An order without lines costs 0 and needs neither products nor rules.
  expect(await orders.calculateTotalOrder('order', 7)).toBe(0);
  await storeProducts(aProduct());
  // Just the first line may count: product 6 is not stored, the third line is deleted, and the
  // last one belongs to another order. The price of 1 stored with the first line must not matter
  // either.
  await storeLines(
    aLine('a', { quantity: 2, user_discount_percentage: 5, price: 1 }),
    aLine('unknown product', { product_id: 6 }),
    aLine('deleted', { deleted_at: '2024-03-01 09:00:00' }),
    aLine('of another order', { direct_order_uuid: 'other' }),
  );
  // Two pieces at a list price of 100 make 200, less the user's 5% is 190.
  expect(await orders.calculateTotalOrder('order', 7)).toBe(190);

  const forever = { start_date: '2000-01-01', end_date: '2100-01-01' };
  const rule = { pricing_rule_type_id: PricingRuleType.PERCENTAGE_DISCOUNT, product_id: 5, value: 10, ...forever };
  await store(PricingRule, [{ ...rule, account_group_id: 3 }]);
  const link = { uuid: 'link', account_id: 7, account_group_id: 3 };
  // The older link puts the account in group 4, for which there is no rule. The total can change
  // only if the newer link to group 3 is the one used.
  const left = { uuid: 'earlier', account_id: 7, account_group_id: 4, created_at: '2020-01-01 00:00:00' };
  await store(AccountAccountGroup, [left, link]);
  // The 10% of the rule and the 5% of the user are added up: 200 less 15% is 170. Applied one
  // after the other they would give 171.
  expect(await orders.calculateTotalOrder('order', 7)).toBe(170);
  // Once the link to group 3 is deleted, the rule no longer reaches this account and the total is
  // back at 190.
  await store(AccountAccountGroup, [{ ...link, deleted_at: '2024-03-01 09:00:00' }]);
  expect(await orders.calculateTotalOrder('order', 7)).toBe(190);
});

test('the last order is the latest submitted one that was not cancelled', async () => {
  const { orders, storeOrders } = await start();
  // Each order but `last` breaks one condition. The cancelled one and the one of account 8 have
  // later dates, so sorting by date alone would choose wrongly.
  await storeOrders(
    anOrder({ uuid: 'old', submitted_at: '2024-01-01 00:00:00' }),
    anOrder({ uuid: 'last', submitted_at: '2024-02-01 00:00:00' }),
    anOrder({ uuid: 'open' }),
    anOrder({ uuid: 'cancelled', submitted_at: '2024-03-01 00:00:00', sent_cancellation_at: '2024-03-02 00:00:00' }),
    anOrder({ uuid: 'of another account', account_id: 8, submitted_at: '2024-03-01 00:00:00' }),
  );
  expect((await orders.getAccountLastOrder({ id: 7 })).map(({ uuid }) => uuid)).toEqual(['last']);
  expect(await orders.getAccountLastOrder({ id: 9 })).toEqual([]);
});

test('only an approved order that the server knows is cancelled there', async () => {
  const approved = anOrder({ approval_status_id: APPROVED });
  const { orders, storeOrders, sent, backend } = await start({ 'direct-orders': [approved] });
  const asked = { ...approved, request_cancellation: 1, cancellation_reason: 'Wrong colour' };
  await storeOrders(asked);
  const order = (await orders.findOneLocalP({ uuid: 'order' }))!;
  // These copies each miss one precondition, the approval here and the server's id below, while
  // the stored row stays untouched. Neither may lead to a request.
  await orders.cancelOrder(Object.assign(new DirectOrder(), order, { approval_status_id: IN_APPROVAL }));
  await orders.cancelOrder(Object.assign(new DirectOrder(), order, { id: null }));
  expect(sent()).toEqual([]);

  // A refusal has to reach the caller and also undo the request on the device. The row must then
  // count as synced, or it would be sent again.
  backend.switches.fault({ path: '*/request-cancellation', status: 422 });
  await expect(orders.cancelOrder(order)).rejects.toMatchObject({ status: 422 });
  const refused = (await orders.findOneLocalP({ uuid: 'order' }))!;
  expect([refused.request_cancellation, refused.cancellation_reason, refused.needsSync()]).toEqual([0, null, false]);
  // The refusal cleared the flag and the reason from the row, so the request is stored anew before
  // the attempt that succeeds.
  await storeOrders(asked);
  backend.switches.clear();

  await orders.cancelOrder(order);
  expect(sent()).toEqual(['PUT direct-orders/order/request-cancellation']);
  const stored = (await orders.findOneLocalP({ uuid: 'order' }))!;
  expect(stored).toMatchObject({
    approval_status_id: IN_CANCELATION,
    request_cancellation: 0,
    cancellation_reason: 'Wrong colour',
  });
  expect(stored.needsSync()).toBe(false);
});

// An order still in approval is no news, so there is no answer to read an account from. Both
// decisions count as news, a rejection as much as an approval.
test.each([
  [IN_APPROVAL, false],
  [APPROVED, true],
  [REJECTED, true],
])('an order with approval %s on the server is news: %s', async (approval_status_id, isNews) => {
  const { orders, storeOrders } = await start({
    accounts: [{ uuid: 'account', id: 7, name: 'Van Dijk Verf' }],
    'direct-orders': [anOrder({ approval_status_id })],
  });
  // The device starts at `IN_APPROVAL` in each case, so a decided status can only have come from
  // the server.
  await storeOrders(anOrder({ approval_status_id: IN_APPROVAL }));
  const { headers } = await orders.getRequestOptionsHeaderObject();
  const answer = await orders.checkForOrderApprovalStatusRemotely('order', headers);
  expect(answer?.data['account']).toEqual(isNews ? { data: expect.objectContaining({ id: 7 }) } : undefined);
  const stored = (await orders.findOneLocalP({ uuid: 'order' }))!;
  expect(stored.approval_status_id).toBe(approval_status_id);
});

test('before an approval the server gets exactly the lines of the device', async () => {
  // Each line is a case of its own: `equal` differs just in how the price is written, `changed` in
  // quantity, `removed` was deleted on the device, `taken` was deleted on the server but is still
  // live on the device, and `new` has no server row yet.
  const { orders, lines, storeOrders, storeLines, sent, backend } = await start({
    'direct-orders': [anOrder()],
    'direct-order-products': [
      aLine('equal', { id: 1, price: '10.000' }),
      aLine('changed', { id: 2 }),
      aLine('removed', { id: 3 }),
      aLine('taken', { id: 4, deleted_at: '2024-03-02 08:00:00' }),
    ],
  });
  // With a sync stamp this far ahead, the differences have to be found by comparing the lines with
  // the server's rows.
  const known = { synced_at: '2100-01-01 00:00:00' };
  await storeOrders(anOrder(known));
  await storeLines(
    aLine('equal', { id: 1, ...known }),
    aLine('changed', { id: 2, quantity: 4, ...known }),
    aLine('removed', { id: 3, deleted_at: '2024-03-01 09:00:00' }),
    aLine('taken', { id: 4, quantity: 9, ...known }),
    aLine('new', { direct_order_id: null }),
  );
  // The order itself is equal on both sides, so this step sends nothing. Its lines are left to the
  // line service.
  await orders.syncLocalAndRemote({ uuid: 'order' });
  expect(sent()).toEqual([]);
  await lines.syncLocalAndRemote({ id: 100, uuid: 'order' });

  const onServer = backend.store.rows('direct-order-products', 'deleted_at IS NULL');
  const onDevice = await lines.findLocalP();
  const summary = (rows: object[]) =>
    (rows as typeof onDevice).map(({ uuid, quantity, direct_order_id }) => `${uuid} ${quantity} ${direct_order_id}`);
  expect(summary(onServer).sort()).toEqual(summary(onDevice).sort());
  // The quantities 1 and 1 belong to `equal` and `new`, 4 to `changed` and 9 to `taken`.
  expect(onDevice.map(({ quantity }) => quantity).sort()).toEqual([1, 1, 4, 9]);
  // The line with quantity 9 is kept, but under another uuid, because the server has already
  // deleted the old one.
  expect(onDevice.some(({ uuid }) => uuid === 'taken')).toBe(false);
  expect(sent()).not.toContain('PATCH direct-order-products/equal');
});

test('a line and the total that it makes are stored together, or neither', async () => {
  const { orders, lines, storeOrders, storeLines } = await start();
  await storeOrders(anOrder({ price: 10 }));
  await storeLines(aLine('line'));
  // Writes a line and the order's total in one call. The price varies so that the second half can
  // be made to fail.
  const store = (price: number) => lines.storeWithTotal([{ uuid: 'line', quantity: 2 }], { uuid: 'order', price });
  const stored = async () => [(await lines.findOneLocalP())!.quantity, (await orders.findOneLocalP())!.price];
  // No text can be made of it.
  await expect(store(30n as never)).rejects.toThrow('BigInt');
  // The quantity is still 1 although it was valid by itself: the failing total takes the line's
  // change down with it.
  expect(await stored()).toEqual([1, 10]);
  await store(20);
  expect(await stored()).toEqual([2, 20]);
});

test('a deleted order takes its lines along once the server knows', async () => {
  const { orders, lines, storeOrders, storeLines, sent } = await start({ 'direct-orders': [anOrder()] });
  await storeOrders(anOrder({ synced_at: '2024-03-01 08:00:00' }));
  await storeLines(aLine('a'), aLine('b', { direct_order_uuid: 'other' }));
  await orders.deleteP({ uuid: 'order' });
  // Deleting the order locally does not touch its lines yet, and the order can still be found,
  // since the server has not been told.
  expect(await lines.findLocalP()).toHaveLength(2);
  await orders.singleEntitySync((await orders.findOneLocalP({ uuid: 'order' }))!);
  expect(sent()).toEqual(['DELETE direct-orders/order']);
  expect((await lines.findLocalP()).map(({ uuid }) => uuid)).toEqual(['b']);
});

test('only orders that reached order handling leave the list', async () => {
  const uuids = ['a', 'b', 'c'];
  // Ids start at 1 because the service takes a falsy id to mean that the server does not know the
  // order.
  const { orders, backend } = await start({ 'direct-orders': uuids.map((uuid, id) => anOrder({ uuid, id: id + 1 })) });
  const list = () => new Promise(resolve => orders.getDirectOrderHandlingList().subscribe(resolve));
  // The calls are neither awaited nor subscribed to, so the additions overlap. The list must still
  // keep their order and hold `a` once.
  for (const uuid of [...uuids, 'a']) orders.addDirectOrderToHandling({ uuid });
  await vi.waitFor(async () => expect(await list()).toEqual(uuids));

  // The fault hits one of the three requests. The other two orders must leave the list regardless.
  backend.switches.fault({ path: '*/send-to-order-handling', status: 500 });
  const sending = orders.sendOrdersToHandlingP();
  // Added while the requests are under way, this order must survive the removals that follow them.
  orders.addDirectOrderToHandling({ uuid: 'meanwhile' });
  await expect(sending).rejects.toMatchObject({ status: 500 });
  const left = (await list()) as string[];
  // What is left is the one order that failed plus the new one.
  expect(left).toHaveLength(2);
  expect(left).toContain('meanwhile');
});

test('an order that is saved again while order handling is told of it is handled again', async () => {
  const { orders, lines, backend, storeOrders, storeLines } = await start({ 'direct-orders': [anOrder()] });
  await storeOrders(anOrder({ synced_at: '2024-03-01 08:00:00' }));
  await storeLines(aLine('line', { synced_at: '2024-03-01 08:00:00' }));
  const list = () => firstValueFrom(orders.getDirectOrderHandlingList());
  const add = () => firstValueFrom(orders.addDirectOrderToHandling({ uuid: 'order' }));
  await add();
  // The delay keeps the request open long enough for the line to be edited and the order to be
  // added again.
  backend.switches.fault({ path: '*/send-to-order-handling', delay: 200 });
  const sending = orders.sendOrdersToHandlingP();
  await lines.updateLocal('line', { quantity: 2 });
  await add();
  await sending;
  // The request succeeded, but the line was changed after its upload, so the order has to stay for
  // another round.
  expect(await list()).toEqual(['order']);
  // With the line uploaded nothing is outstanding, and the next round can empty the list.
  await lines.singleEntitySync((await lines.findOneLocalP())!);
  await orders.sendOrdersToHandlingP();
  expect(await list()).toEqual([]);
});

test('an order goes to order handling once the server has all of its lines', async () => {
  const { orders, lines, storeOrders, storeLines, sent } = await start({ 'direct-orders': [anOrder()] });
  await storeOrders(anOrder());
  await storeLines(aLine('a'), aLine('b'));
  // The edit leaves line `b` waiting for upload, which holds back the whole order although `a` is
  // in order.
  await lines.updateLocal('b', { quantity: 20 });
  await firstValueFrom(orders.addDirectOrderToHandling({ uuid: 'order' }));
  await orders.sendOrdersToHandlingP();
  expect(sent()).toEqual([]);
  await lines.synchroniseP();
  await orders.sendOrdersToHandlingP();
  // The line must reach the server before order handling hears of the order.
  expect(sent()).toEqual(['PATCH direct-order-products/b', 'POST direct-orders/send-to-order-handling']);
});

test('an order with a line that the server refuses leaves the list, and the user is told', async () => {
  const { orders, lines, backend, storeOrders, storeLines, sent, feedback } = await start({
    'direct-orders': [anOrder()],
  });
  await storeOrders(anOrder());
  await storeLines(aLine('a'));
  await lines.updateLocal('a', { quantity: 20 });
  await firstValueFrom(orders.addDirectOrderToHandling({ uuid: 'order' }));
  // A refused line would block its order for good. The order is therefore dropped without being
  // sent, as the list of requests below shows.
  backend.switches.fault({ path: '/api/direct-order-products/a', method: 'PATCH', status: 422 });
  await lines.synchroniseP();
  await orders.sendOrdersToHandlingP();
  expect(sent()).toEqual(['PATCH direct-order-products/a']);
  expect(await firstValueFrom(orders.getDirectOrderHandlingList())).toEqual([]);
  expect(feedback.shown).toEqual(['directOrders.messages.orderNotHandled']);
});

// Both statuses are final for an order that the server knows, so sending does not reject and the
// order is not tried again.
test.each([404, 422])(
  'an order that order handling refuses with %i leaves the list, and the user is told',
  async status => {
    const { orders, backend, feedback } = await start({
      'direct-orders': [anOrder({ uuid: 'a' }), anOrder({ uuid: 'b' })],
    });
    await firstValueFrom(orders.setDirectOrderHandlingList('["a","b"]'));
    backend.switches.fault({ path: '*/send-to-order-handling', status });
    await orders.sendOrdersToHandlingP();
    expect(await firstValueFrom(orders.getDirectOrderHandlingList())).toEqual([]);
    // Two orders leave the list but one message appears: the fault refuses a single request, and
    // the other order is simply handed over.
    expect(feedback.shown).toEqual(['directOrders.messages.orderNotHandled']);
  },
);
