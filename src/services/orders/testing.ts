import { demoData } from '../../../backend/testing';
import { Feedback } from '../../core/feedback';
import { DatabaseService } from '../../data/database.service';
import { DirectOrder, DirectOrderProduct, Product } from '../../data/entities/orders';
import { toEntity } from '../../data/entity-copy';
import type { ModelClass } from '../../data/models';
import { writeRecords } from '../../data/record-writer';
import { TestFeedback } from '../../testing/feedback';
import { startSignedIn } from '../testing';

const SYNCED = { created_at: '2024-03-01 08:00:00', updated_at: '2024-03-01 08:00:00' };

/** The same record for the server and for a device that knows what the server knows. */
export const anOrder = (values: object = {}) => ({
  uuid: 'order',
  id: 100,
  owner_id: 1,
  account_id: 7,
  pricelist_id: 1,
  campaign_id: 0,
  order_date: '2024-03-01 08:00:00',
  status_id: 6930001,
  approval_status_id: 590001,
  request_approval: 0,
  recall_approval: 0,
  request_cancellation: 0,
  ...SYNCED,
  ...values,
});

export const aLine = (uuid: string, values: object = {}) => ({
  uuid,
  direct_order_uuid: 'order',
  direct_order_id: 100,
  product_id: 5,
  quantity: 1,
  price: 10,
  pricing_rule_discount_percentage: 0,
  user_discount_percentage: 0,
  total_discount_percentage: 0,
  ...SYNCED,
  ...values,
});

export const aProduct = (values: object = {}) => ({
  id: 5,
  name: 'Primer',
  description: '',
  external_id: 'P5',
  listprice: 100,
  listprice_currency: 'EUR',
  costprice_currency: 'EUR',
  pricelist_id: 1,
  status_id: 160001,
  product_group_id: 0,
  ...values,
});

export async function startOrdering(
  resources: Parameters<typeof demoData>[0] = {},
  feedback: TestFeedback = new TestFeedback(),
) {
  const engine = await startSignedIn(demoData(resources), {}, [{ provide: Feedback, useValue: feedback }]);
  await engine.openDatabase('ann');
  const database = engine.get(DatabaseService);
  onTestFinished(async () => {
    await database.closeDatabaseP();
    await engine.backend.close();
  });
  const store = <T extends object>(type: ModelClass<T>, rows: object[]) =>
    writeRecords(
      database.getConnection(),
      type,
      rows.map(row => toEntity(type, row)),
    );
  return {
    ...engine,
    feedback,
    store,
    storeOrders: (...rows: object[]) => store(DirectOrder, rows),
    storeLines: (...rows: object[]) => store(DirectOrderProduct, rows),
    storeProducts: (...rows: object[]) => store(Product, rows),
    /** What was sent since the start, other than reads. */
    sent: () =>
      engine.backend.switches.requests
        .filter(({ method, path }) => method !== 'GET' && path.startsWith('/api/'))
        .map(({ method, path }) => `${method} ${path.replace('/api/', '')}`),
  };
}
