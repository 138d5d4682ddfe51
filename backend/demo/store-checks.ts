/*
 * Picks the completed visits to accounts of kind store and makes findings for a share of them, in
 * one of two forms depending on the edition. The visits must already be in the world, since each
 * finding copies its visit's id, owner and times. One form writes flat rows per cluster, the other
 * a pair of surveys with items below them.
 */
import type { Customer } from './accounts.ts';
import { currencyId } from './accounts.ts';
import type { Assortment } from './products.ts';
import { COMPLETED } from './visits.ts';
import type { Stored, World } from './world.ts';

/** What representatives found in the stores: clusters in the sales-force edition, counted and priced products in the other. */
export function addStoreChecks(world: World, customers: Customer[], assortment: Assortment): void {
  const stores = new Set(customers.filter(({ kind }) => kind === 'store').map(({ account }) => account.id));
  const visits = world
    .rows('visits')
    .filter(visit => visit['status_id'] === COMPLETED && stores.has(Number(visit['account_id'])));
  if (world.edition === 'sfa') addClusterChecks(world, visits);
  else addProductChecks(world, visits, assortment);
}

function addClusterChecks(world: World, visits: Stored[]): void {
  const random = world.random('cluster checks');
  const clusters = world.rows('product-clusters');
  for (const visit of visits.filter(() => random.chance(0.3))) {
    const { account_id, owner_id } = visit;
    // The check carries the visit's check-in time, rewritten from "2024-05-06 09:30:00" to
    // "2024-05-06T09:30:00.000Z".
    for (const cluster of random.sample(clusters, 5)) {
      world.add('account-product-clusters', {
        product_cluster_id: cluster.id,
        account_id,
        visit_id: visit.id,
        checked_at: `${String(visit['checkin_datetime']).replace(' ', 'T')}.000Z`,
        is_available: random.chance(0.7) ? 1 : 0,
        owner_id,
        created_at: visit['checkin_datetime'],
        updated_at: visit['checkin_datetime'],
      });
    }
  }
}

function addProductChecks(world: World, visits: Stored[], { products, pricelist }: Assortment): void {
  const random = world.random('product checks');
  // Visits that belong to a plan are left out; of the others about 40% are checked.
  for (const visit of visits.filter(row => row['visit_plan_id'] === null && random.chance(0.4))) {
    const common = {
      owner_id: visit.owner_id,
      created_at: visit['checkout_datetime'],
      updated_at: visit['checkout_datetime'],
    };
    const check = {
      taken_datetime: visit['checkout_datetime'],
      status_is: 1,
      pricelist_id: pricelist.id,
      desription: null,
      visit_id: visit.id,
      ...common,
    };
    // Both surveys take the same columns, but the items need the id of their own survey, so these
    // two rows come first.
    const counted = world.add('distribution-surveys', check);
    const priced = world.add('pricing-surveys', check);
    for (const product of random.sample(products, 4)) {
      world.add('distribution-survey-items', {
        distribution_survey_id: counted.id,
        product_id: product.id,
        quantity: random.int(0, 24),
        ...common,
      });
      // The store price lies around 1.35 times the list price, rounded to cents: 12.99 at exactly
      // 1.35 is 17.5365 and becomes 17.54.
      world.add('pricing-survey-items', {
        pricing_survey_id: priced.id,
        product_id: product.id,
        price_in_store: Math.round(Number(product['listprice']) * random.near(1.35, 0.15) * 100) / 100,
        price_in_store_currency_id: currencyId(world),
        ...common,
      });
    }
  }
}
