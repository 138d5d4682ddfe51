import { DirectOrderStatus } from '../data/entities/orders';
import { ApprovalStatus } from '../data/entities/visits';
import { DirectOrderProductService } from '../services/orders/direct-order-product.service';
import { DirectOrderService } from '../services/orders/direct-order.service';
import { startDemo } from './testing';

vi.setConfig({ testTimeout: 60_000 });

const later = () => vi.setSystemTime(Date.now() + 3500);

test.each([
  ['sfa', 'khoa'],
  ['crm', 'demo'],
] as const)(
  '%s: a draft that the office deletes while its user goes on with it comes back with all lines',
  async (edition, username) => {
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() });
    onTestFinished(() => void vi.useRealTimers());
    const { sync, jobs, get, switches, server } = await startDemo(edition, username);
    await sync.synchroniseP();
    const [orders, lines] = [get(DirectOrderService), get(DirectOrderProductService)];
    const open = { approval_status_id: ApprovalStatus.OPEN, status_id: DirectOrderStatus.OPEN, deleted_at: null };
    const drafts = new Set((await orders.findLocalP(open)).map(({ uuid }) => uuid));
    const ofDrafts = (await lines.findLocalP()).filter(line => drafts.has(line.direct_order_uuid!));
    const [uuid, ordered] = [...Map.groupBy(ofDrafts, line => line.direct_order_uuid!)].find(
      ([, own]) => own.length > 2,
    )!;
    const deleted_at = new Date().toISOString().slice(0, 19).replace('T', ' ');
    switches.put({ resource: 'direct-orders', rows: [{ uuid, deleted_at }] });
    switches.put({ resource: 'direct-order-products', rows: ordered.map(line => ({ uuid: line.uuid, deleted_at })) });
    later();
    await lines.storeWithTotal([{ uuid: ordered[0]!.uuid, quantity: 77 }], { uuid, price: 1234 });
    await sync.synchroniseP();
    later();
    await jobs.singleEntitySync({ table: 'direct_orders', uuid });
    await sync.synchroniseP();
    const products = (rows: object[]) => rows.map(row => (row as { product_id?: number }).product_id).sort();
    const live = switches
      .rows('direct-order-products')
      .filter(row => row['direct_order_uuid'] === uuid && !row.deleted_at);
    expect(server('direct-orders', uuid)).toMatchObject({ deleted_at: null });
    expect(products(live)).toEqual(products(ordered));
    expect(products(await lines.findLocalP({ direct_order_uuid: uuid, deleted_at: null }))).toEqual(products(ordered));
  },
);
