/*
 * Fills the world with marketing campaigns and, separately, with monthly assortment plans. Each
 * campaign gets products from the assortment, a sample of customers as targets, and two subjects
 * for visits; the state of the campaign decides which states its targets can have. Assortment
 * plans rank the customers by sales and derive their amounts from last year's turnover. Dates are
 * relative to the world's clock, and creation dates are kept at least a day in the past, except
 * that targets copy theirs from the campaign.
 */
import type { Customer } from './accounts.ts';
import type { Assortment } from './products.ts';
import { itemId, itemIds } from './std-lists.ts';
import type { Team } from './users.ts';
import { countryId } from './words/countries.ts';
import { DAY, modelType, stamp, type Stored, type World } from './world.ts';

const [OPEN, EXECUTED, NOT_INTERESTED, PLANNED, COMPLETED] = [6200001, 6200002, 6200003, 6200004, 6200005];

interface CampaignPlan {
  name: string;
  objective: string;
  /**
   * Has to be the name of an item in `SelectionCampaignStatus`. `Completed` is also compared
   * literally, for the conclusion and the states of targets.
   */
  status: string;
  /** First and last day, from today. */
  days: [number, number];
  targets: number;
}

const plans: CampaignPlan[] = [
  {
    name: 'Facade season',
    objective: 'Place a facade display in every second dealer.',
    status: 'Active',
    days: [-40, 35],
    targets: 90,
  },
  {
    name: 'Colour of the year',
    objective: 'Hand out the new colour cards.',
    status: 'Active',
    days: [-15, 75],
    targets: 60,
  },
  {
    name: 'Painter breakfast',
    objective: 'Invite professional painters to the dealer.',
    status: 'Planned',
    days: [25, 60],
    targets: 25,
  },
  {
    name: 'Winter stock',
    objective: 'Fill the stock of interior paint.',
    status: 'Completed',
    days: [-190, -120],
    targets: 70,
  },
  {
    name: 'Trade-in of tinting machines',
    objective: 'Replace machines older than eight years.',
    status: 'Inactive',
    days: [-90, 90],
    targets: 12,
  },
];

export function addCampaigns(world: World, customers: Customer[], assortment: Assortment, { by }: Team): void {
  const random = world.random('campaigns');
  // The manager owns the campaigns, their products and visits; a target belongs to the owner of
  // its account.
  const owner_id = by['manager']!.id;
  for (const { name, objective, status, days, targets } of plans) {
    // Created 20 days before the start, or a day ago if that is earlier: a start at -40 gives day
    // -60, a start at 25 gives yesterday. The conclusion is a fixed text that fits the 70 targets
    // of Winter stock, so a second completed plan would need its own.
    const campaign = world.add('campaigns', {
      name,
      description: objective,
      objective,
      conclusion: status === 'Completed' ? 'Target reached: 62 of 70 dealers took part.' : null,
      start_date: stamp(world.day(days[0])),
      end_date: stamp(world.day(days[1])),
      status_id: itemId('SelectionCampaignStatus', status),
      type_id: 1,
      pricelist_id: assortment.promotion.id,
      country_id: countryId[world.edition],
      visibility_id: 1,
      approval_status_id: itemId('SelectionCommonApprovalStatus', 'Approved'),
      brand_id: null,
      primary_vh_brand_id: random.pick(itemIds('SelectionPrimaryVhBrands')),
      owner_id,
      created_at: stamp(Math.min(world.day(days[0] - 20).getTime(), world.now.getTime() - DAY)),
    });
    for (const product of random.sample(assortment.products, 6)) {
      // Ten percent off the list price, in whole units: 1,250 becomes 1,125.
      const indicative_promotion_price = Math.round(Number(product['listprice']) * 0.9);
      world.add('campaign-products', {
        campaign_id: campaign.id,
        product_id: product.id,
        indicative_promotion_price,
        owner_id,
      });
    }
    for (const customer of random.sample(customers, targets)) {
      const done = status === 'Completed';
      // A completed campaign leaves no target open or planned: of 70, about 56 are completed, 7
      // executed and 7 not interested. A campaign in another state, even a planned one, has all
      // three of the other outcomes.
      const status_id = done
        ? random.weighted([
            [80, COMPLETED],
            [10, EXECUTED],
            [10, NOT_INTERESTED],
          ])
        : random.weighted([
            [65, OPEN],
            [20, PLANNED],
            [15, COMPLETED],
          ]);
      addTarget(world, campaign, customer, Number(status_id));
    }
    // These visits name no customer, type or place; they belong to the campaign as a whole.
    for (const subject of ['Introduce the campaign', 'Check the display']) {
      world.add('campaign-visits', {
        campaign_id: campaign.id,
        type_id: null,
        subject,
        location: null,
        description: objective,
        campaign_activity_id: null,
        owner_id,
      });
    }
  }
}

/**
 * The link to the customer is a type and an id together, and the contact is the customer's first,
 * or null if there is none.
 */
function addTarget(world: World, campaign: Stored, { account, address, contacts }: Customer, status_id: number): void {
  world.add('campaign-targets', {
    campaign_id: campaign.id,
    targetable_id: account.id,
    targetable_type: modelType('Account'),
    contact_id: contacts[0]?.id ?? null,
    address_id: address.id,
    status_id,
    report_id: null,
    owner_id: account.owner_id,
    created_at: campaign.created_at,
  });
}

/** Monthly targets of the product segments, for the largest customers. */
export function addAssortmentPlans(world: World, customers: Customer[]): void {
  const random = world.random('assortment plans');
  const country_id = countryId[world.edition];
  // The segments are stored first, because each plan refers to one by its id.
  const segments = ['Interior paint', 'Facade paint', 'Wood care', 'Waterproofing', 'Tools'].map(name =>
    world.add('unit-types', { name, country_id, month: null, value: null, visible_for_ids: null }),
  );
  // Sorted as a copy, since `sort` works in place and would reorder the caller's customers.
  const bySales = [...customers].sort((a, b) => Number(b.account['ytd_sales']) - Number(a.account['ytd_sales']));
  for (const { account } of bySales.slice(0, 170)) {
    const monthly = Number(account['total_sales_last_year']) / 12;
    // Last month, this month and the next, with two segments drawn for each: up to six plans per
    // customer and 1,020 for 170 customers.
    for (const offset of [-1, 0, 1]) {
      const month = world.month(offset);
      for (const segment of random.sample(segments, 2)) {
        // A share of around 0.2 of an average month, rounded to hundreds: 12,345 a month at
        // exactly 0.2 is 2,469 and becomes 2,500.
        const total_value = Math.round((monthly * random.near(0.2, 0.08)) / 100) * 100;
        // Volume is value divided by a price that depends on the edition: 2,500 at 9 gives 278.
        // Month ids count on from January, so 3500001 is January and 3500012 December.
        world.add('assortment-plans', {
          unit_type_id: segment.id,
          total_value,
          total_volume: Math.round(total_value / (world.edition === 'sfa' ? 60_000 : 9)),
          month: 3500001 + month.getUTCMonth(),
          year: month.getUTCFullYear(),
          account_id: account.id,
          owner_id: account.owner_id,
          created_at: stamp(Math.min(month.getTime() - 10 * DAY, world.now.getTime() - DAY)),
        });
      }
    }
  }
}
