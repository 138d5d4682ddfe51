/*
 * Adds one login that owns a large, exactly known number of rows. Accounts with addresses come
 * first, then visits, plans, products and orders that build on them, and contacts fill what is
 * left up to the total. It draws from generators with names of their own and runs on a world that
 * already holds the normal data.
 */
import { accountColumns, addContact, addressColumns, type Customer } from './accounts.ts';
import { addManyOrders } from './orders.ts';
import { sfaPermissions, crmPermissions } from './permissions.ts';
import { addManyProducts, type Assortment } from './products.ts';
import { territories, tradeName } from './territory.ts';
import { addUser, PASSWORD, type Team } from './users.ts';
import { addPlan, addTemplates } from './visit-plans.ts';
import { addVisit } from './visits.ts';
import type { Stored, World } from './world.ts';

/**
 * The target for all rows added after the user. The numbers below must stay under it together,
 * with room for rows that come along, such as order lines and approvals.
 */
const ROWS = 50_000;
const ACCOUNTS = 14_000;
const VISITS = 900;
const ORDERS = 1_000;
const PRODUCTS = 1_400;

/** Somebody whose own records make 50,000 rows, for measuring. */
export function addLargeUser(world: World, team: Team, assortment: Assortment): void {
  const permissions = world.edition === 'sfa' ? sfaPermissions.representative : crmPermissions.representative;
  const user = addUser(
    world,
    {
      username: 'large',
      name: ['Max', 'Large'],
      position: 'Load test',
      description: '',
      permissions,
      roles: ['LOAD_TEST'],
    },
    team.by['manager']!,
  );
  team.logins.push({
    username: 'large',
    password: PASSWORD,
    description: `${user['fullname']}, ${ROWS} records for measuring`,
    uuid: user.uuid,
  });
  // Taken after the user was added, so that row is not part of the 50,000.
  const before = countRows(world);
  const customers = addCustomers(world, user);
  const random = world.random('visits of the large user');
  // Takes a different customer each time, up to index 6,293 of 14,000. The days run from 45 back
  // to 14 ahead, with 15 visits on each.
  for (let at = 0; at < VISITS; at++) {
    const day = world.day((at % 60) - 45).getTime();
    addVisit(world, { customer: customers[at * 7]!, owner: user, day, order: at % 5, random });
  }
  // Eight months: six past ones and the current one are approved, the next one still waits.
  for (let month = -6; month < 2; month++) {
    const state = month < 1 ? 'approved' : 'inApproval';
    addPlan(world, { user, state, month, customers: customers.slice(0, 400), random });
  }
  if (world.edition === 'crm') addTemplates(world, user, customers, random);
  const many = addManyProducts(world, assortment, PRODUCTS);
  // The last 1,000 customers, so the orders fall on others than the visits and plans.
  addManyOrders(world, customers.slice(-ORDERS), many, team);
  // The gap is measured once, before the loop, so addContact must add exactly one row per call.
  // There must also be at least as many customers as rows left, since each gets one.
  for (let at = 0, left = ROWS - (countRows(world) - before); left > 0; at++, left--) {
    addContact(world, customers[at]!.account, true, random);
  }
}

function addCustomers(world: World, owner: Stored): Customer[] {
  const random = world.random('accounts of the large user');
  const territory = territories[world.edition];
  const customers: Customer[] = [];
  while (customers.length < ACCOUNTS) {
    const place = random.pick(territory.places);
    const name = `${tradeName(territory, 'store', random)} ${place.district}`;
    const account = world.add('accounts', accountColumns(world, { kind: 'store', place, name, owner, random }));
    // Shares the created_at of its account, so the two begin together.
    const address = world.add('addresses', {
      ...addressColumns(world, place, random),
      account_id: account.id,
      main_address: 1,
      owner_id: owner.id,
      created_at: account.created_at,
    });
    customers.push({ kind: 'store', account, address, contacts: [] });
  }
  return customers;
}

const countRows = ({ resources }: World) => Object.values(resources).reduce((sum, rows) => sum + rows.length, 0);
