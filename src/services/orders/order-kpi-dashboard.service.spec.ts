import { Account } from '../../data/entities/accounts';
import { AssortmentPlan } from '../../data/entities/tasks';
import { ApprovalStatus } from '../../data/entities/visits';
import { storeRows } from '../testing';
import { OrderKPIDashboardService } from './order-kpi-dashboard.service';
import { segmentNodes } from './product-segments';
import { aLine, anOrder, aProduct, startOrdering } from './testing';

const march = { startDate: '2024-03-01 00:00:00', endDate: '2024-03-31 23:59:59' };

test('orders and targets of a period', async () => {
  const engine = await startOrdering();
  await storeRows(engine, Account, [
    { uuid: 'own', id: 7, owner_id: 1 },
    { uuid: 'of another currency', id: 8, owner_id: 1, currency_id: 5 },
  ]);
  const approved = { approval_status_id: ApprovalStatus.APPROVED, submitted_at: '2024-03-31 23:59:59', price: 300 };
  const cancelled = { ...approved, sent_cancellation_at: '2024-04-02 08:00:00', price: 50 };
  await engine.storeOrders(
    anOrder(approved),
    anOrder({ ...approved, uuid: 'without price', id: 101, price: null }),
    anOrder({ ...approved, uuid: 'of another currency', account_id: 8 }),
    anOrder({ ...approved, uuid: 'later', submitted_at: '2024-04-01 00:00:00' }),
    anOrder({ ...approved, uuid: 'in approval', approval_status_id: ApprovalStatus.IN_APPROVAL }),
    anOrder({ ...approved, uuid: 'of a colleague', owner_id: 2 }),
    anOrder({ ...cancelled, uuid: 'cancelled' }),
    anOrder({ ...cancelled, uuid: 'cancelled now, made before', created_at: '2024-02-28 08:00:00' }),
  );
  await engine.storeProducts(aProduct({ segment_id: 410008 }));
  await engine.storeLines(aLine('a', { quantity: 3, price: 100, total_discount_percentage: 50 }));
  const plan = { month: 3500003, year: 2024, total_value: 100 };
  await storeRows(engine, AssortmentPlan, [
    { ...plan, uuid: 'a', account_id: 7 },
    { ...plan, uuid: 'b', account_id: 7 },
    { ...plan, uuid: 'another month', account_id: 7, month: 3500004 },
    { ...plan, uuid: 'another currency', account_id: 8 },
  ]);
  const figures = engine.get(OrderKPIDashboardService);
  const { infoBySegmentMap, ...own } = await figures.getKPIData({ ...march, loadSegmentMap: true });
  expect(own).toEqual({
    currencyTransKey: '',
    ordersSubmitted: 2,
    avgOrderValue: 150,
    ordersCancelled: 1,
    valueOfCancelledOrders: 50,
    totalOrderValue: 300,
    targetAssortmentPlan: 200,
    totalValuePercentage: 150,
  });
  expect(infoBySegmentMap.filter(node => 'parent' in node)).toMatchObject([{ parent: 'PEP', total: 150, value: 50 }]);
  expect(await figures.getKPIData({ ...march, userIds: [1, 2] })).toMatchObject({
    ordersSubmitted: 3,
    infoBySegmentMap: [],
  });
});

test('segments of orders without a value have no share, unknown segments no node', () => {
  const sold = [410007, null, 5].map(id => ({ id, total: 10 }));
  const nodes = segmentNodes(sold, 0);
  expect(nodes).toHaveLength(13);
  expect(nodes.at(-1)).toMatchObject({ parent: 'PIP', total: 10, value: 0, name: '10 (0%)' });
});
