/*
 * Creates orders with their lines and approval steps from a table of possible states. A state
 * fixes the status columns and the range of ages, while customer, products and amounts are drawn
 * at random. addOrders and addManyOrders choose who orders and in which state; both hand over to
 * addOrder, which stores the order, adds the lines, writes their total back and then adds the
 * approval steps.
 */
import type { Customer } from './accounts.ts';
import { addApproval, APPROVED, OPEN, REJECTED, SUBMITTED } from './approvals.ts';
import type { Assortment } from './products.ts';
import type { Random } from './random.ts';
import type { Team } from './users.ts';
import { DAY, HOUR, parse, stamp, type Stored, type World } from './world.ts';

/**
 * One situation an order can be in, with codes that fit together.
 */
interface OrderState {
  /**
   * Weight in the random choice; the shares of the states add up to 100 and so read as
   * percentages.
   */
  share: number;
  status: number;
  approval: number;
  send: number;
  /** Youngest and oldest, in days. */
  age: [number, number];
  /**
   * Present once the order is known in SAP; it also leads to an external id and a later
   * updated_at.
   */
  sap?: [credit: string, order: string, delivery: string];
  cancelled?: boolean;
  /**
   * Number of order lines; left out, it is drawn from 1 to 8.
   */
  lines?: number;
}

/**
 * The names are bound by position, so the numbers must not be reordered.
 */
const [open, completed, processing, canceled] = [6930001, 6930002, 6930003, 6930004];
const [unsent, sending, sent, failed] = [9980001, 9980002, 9980003, 9980004];
const [draft, inApproval, approved, rejected, inCancellation] = [590001, 590002, 590003, 590004, 590005];

const states: OrderState[] = [
  { share: 8, status: open, approval: draft, send: unsent, age: [0, 6] },
  { share: 6, status: open, approval: inApproval, send: unsent, age: [0, 4] },
  { share: 4, status: open, approval: rejected, send: unsent, age: [2, 30] },
  { share: 3, status: processing, approval: approved, send: sending, age: [0, 2] },
  {
    share: 12,
    status: processing,
    approval: approved,
    send: sent,
    age: [1, 12],
    sap: ['Approved', 'Being processed', 'Not delivered'],
  },
  { share: 2, status: processing, approval: approved, send: failed, age: [1, 8] },
  {
    share: 2,
    status: processing,
    approval: inCancellation,
    send: sent,
    age: [1, 9],
    sap: ['Approved', 'Being processed', 'Not delivered'],
    cancelled: true,
  },
  {
    share: 5,
    status: canceled,
    approval: approved,
    send: sent,
    age: [8, 200],
    sap: ['Approved', 'Cancelled', 'Not delivered'],
    cancelled: true,
  },
  {
    share: 58,
    status: completed,
    approval: approved,
    send: sent,
    age: [8, 330],
    sap: ['Approved', 'Completed', 'Delivered'],
  },
];

/** Of the last hours, so that a dashboard of one day has something to show. */
const ofToday: OrderState = { share: 0, status: processing, approval: approved, send: sent, age: [0, 0] };

export function addOrders(
  world: World,
  customers: Customer[],
  assortment: Assortment,
  team: Team,
  showcase: Customer,
): void {
  const random = world.random('orders');
  const shares = states.map(state => [state.share, state] as const);
  // Prospects and specifiers do not order.
  const buyers = customers.filter(({ account, kind }) => account['is_prospect'] === 0 && kind !== 'specifier');
  const wholesalers = customers.filter(({ kind }) => kind === 'wholesaler');
  // Every state is seen at once in the lists of the first user.
  const own = random.sample(
    buyers.filter(({ account }) => account.owner_id === team.by['demo']!.id),
    states.length,
  );
  const around = { random, assortment, wholesalers, team };
  // The position of the customer picks the state, so the sample may not be larger than the list of
  // states.
  own.forEach((customer, at) => addOrder(world, customer, states[at]!, around));
  // The showcase customer gets an order in every state too.
  for (const state of states) addOrder(world, showcase, state, around);
  // The bulk follows the shares: of 560 orders about 325 are completed and 45 are drafts.
  for (let count = 0; count < 560; count++) addOrder(world, random.pick(buyers), random.weighted(shares), around);
  // Up to three customers of each seller get an order of today. The inner name customers hides the
  // parameter here.
  for (const { user } of team.sellers) {
    const customers = buyers.filter(({ account }) => account.owner_id === user.id);
    for (const customer of random.sample(customers, 3)) addOrder(world, customer, ofToday, around);
  }
}

export function addManyOrders(world: World, customers: Customer[], assortment: Assortment, team: Team): void {
  const random = world.random('many orders');
  // The customers themselves serve as wholesalers, since an order may refer to one and the list
  // must not be empty.
  const around = { random, assortment, wholesalers: customers, team };
  const shares = states.map(state => [state.share, state] as const);
  for (const customer of customers) addOrder(world, customer, random.weighted(shares), around);
  // One draft with 100 lines as the extreme case. It copies the state, so the shared table stays
  // as it is.
  addOrder(world, customers[0]!, { ...states[0]!, lines: 100 }, around);
}

/**
 * What stays the same for all orders of one run.
 */
interface Surroundings {
  random: Random;
  assortment: Assortment;
  wholesalers: Customer[];
  team: Team;
}

function addOrder(world: World, customer: Customer, state: OrderState, around: Surroundings): void {
  const { random, assortment, wholesalers, team } = around;
  const { account, address } = customer;
  const [youngest, oldest] = state.age;
  // The power pulls ages towards the young end: a draw of 0.25 becomes 0.125, which in a range of
  // 8 to 330 gives about 48 days instead of 88.
  const age = youngest + random.next() ** 1.5 * (oldest - youngest);
  const now = world.now.getTime();
  // Compares by identity, so a copy of ofToday would be dated like the rest. Its orders fall in
  // the last four hours but not before the start of the day, which matters for a build shortly
  // after midnight.
  const created =
    state === ofToday ? Math.max(world.day().getTime(), now - random.next() * 4 * HOUR) : world.atWork(age, random);
  // 24 minutes after creation, limited to now because an order may be that young. Drafts have no
  // such time.
  const submitted = state.approval === draft ? null : stamp(Math.min(created + 0.4 * HOUR, now));
  // Read from the world, so campaigns must be added before orders; with none, the column holds 0.
  const campaigns = world.rows('campaigns');
  // The price starts at 0 because the lines need the id of the order first. Delivery is asked for
  // 2 to 9 days after the next midnight: created on the 3rd at noon, with 2 drawn, gives the 6th.
  // The times of cancellation and update are capped at now, so that a young order has no dates in
  // the future.
  const order = world.add('direct-orders', {
    account_id: account.id,
    pricelist_id: assortment.pricelist.id,
    campaign_id: campaigns.length && random.chance(0.15) ? random.pick(campaigns).id : 0,
    order_date: stamp(created),
    price: 0,
    requested_delivery_date: stamp(Math.ceil(created / DAY) * DAY + random.int(2, 9) * DAY),
    status_id: state.status,
    delivery_address_id: address.id,
    wholesaler_id: random.chance(0.2) ? random.pick(wholesalers).account.id : null,
    send_to_order_handling: 0,
    send_email_related_account: 0,
    approval_status_id: state.approval,
    send_status_id: state.send,
    request_approval: 0,
    recall_approval: 0,
    submitted_at: submitted,
    logistics_notes: random.chance(0.2) ? random.pick(logisticsNotes) : null,
    customer_support_notes: null,
    customer_reference: random.chance(0.4) ? `PO-${random.digits(5)}` : null,
    sap_credit_status: state.sap?.[0] ?? null,
    sap_sales_order_status: state.sap?.[1] ?? null,
    sap_delivery_status: state.sap?.[2] ?? null,
    external_id: state.sap ? Number(random.digits(8)) : null,
    cancellation_reason: state.cancelled ? random.pick(['Ordered twice', 'Customer changed the colours']) : null,
    sent_cancellation_at: state.cancelled ? stamp(Math.min(created + 20 * HOUR, world.now.getTime())) : null,
    request_cancellation: 0,
    owner_id: account.owner_id,
    created_at: stamp(created),
    updated_at: stamp(Math.min(created + (state.sap ? 30 : 1) * HOUR, world.now.getTime())),
  });
  // Changes the row after it was added, so add has to hand back the stored row itself. An
  // undefined number of lines makes addLines draw one.
  order['price'] = addLines(world, order, assortment, random, state.lines);
  // Comes after the order is stored, because the steps refer to it and read its submitted_at.
  addSteps(world, order, state.approval, team);
}

const logisticsNotes = ['Call the driver on arrival.', 'Unload at the back entrance.', 'Deliver before noon.'];

/** Gives the value of the order. */
function addLines(
  world: World,
  order: Stored,
  { products, colours }: Assortment,
  random: Random,
  count = random.int(1, 8),
): number {
  let total = 0;
  // Products with this status are left out of new lines.
  const active = products.filter(product => product['status_id'] !== 160002);
  for (const product of random.sample(active, count)) {
    // Whole packs: a pack size of 6 and a draw of 3 give 18 pieces.
    const quantity = Number(product['pack_size']) * random.int(1, 8);
    const price = Number(product['listprice']);
    // Pairs of weight and percentage: 60 in 100 lines get no discount by rule, 20 get 5 and 20 get
    // 10.
    const byRule = random.weighted([
      [60, 0],
      [20, 5],
      [20, 10],
    ]);
    // Extra discount from the seller, on about one in five lines of products that allow it.
    const byUser = product['user_discount_allowed'] && random.chance(0.2) ? random.int(1, 5) : 0;
    // Needs an entry for every active product; an empty one means that the product has no colour
    // to choose.
    const palette = colours.get(product.id)!;
    world.add('direct-order-products', {
      direct_order_id: order.id,
      direct_order_uuid: order.uuid,
      product_id: product.id,
      quantity,
      price,
      pricing_rule_discount_percentage: byRule,
      user_discount_percentage: byUser,
      total_discount_percentage: byRule + byUser,
      product_color_id: palette.length ? random.pick(palette) : null,
      owner_id: order.owner_id,
      created_at: order.created_at,
      updated_at: order.created_at,
    });
    // The two discounts are added, not applied in turn: 12 pieces at 10.50 with 10 and 2 percent
    // give 126 * 88 / 100 = 110.88.
    total += (quantity * price * (100 - byRule - byUser)) / 100;
  }
  // Rounded to cents once at the end, so that rounding per line does not add up.
  return Math.round(total * 100) / 100;
}

function addSteps(world: World, order: Stored, approval: number, { by }: Team): void {
  // Drafts have no submitted_at to parse, so this must come first.
  if (approval === draft) return;
  const at = parse(String(order['submitted_at']));
  const step = { record: order, model: 'DirectOrder', by: order.owner_id!, at };
  // The manager of the owner decides. An owner who is not among the named team members, or who has
  // no manager, falls back to the general manager.
  const manager = Object.values(by).find(({ id }) => id === order.owner_id)?.['manager_id'];
  const approver = Number(manager ?? by['manager']!.id);
  // Step 0 is the submission by the owner; the decision follows as step 1.
  addApproval(world, { ...step, order: 0, status: SUBMITTED });
  // The approver replaces the owner because by comes after the spread. Orders in cancellation take
  // the last branch, as they had been approved before.
  if (approval === inApproval) addApproval(world, { ...step, order: 1, by: approver, status: OPEN });
  else if (approval === rejected) {
    const comment = 'The discount is above the agreement for this customer.';
    addApproval(world, { ...step, order: 1, by: approver, status: REJECTED, comment });
  } else addApproval(world, { ...step, order: 1, by: approver, status: APPROVED });
}
