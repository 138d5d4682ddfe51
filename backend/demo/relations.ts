/*
 * Ties the demo customers to each other, to groups and to colleagues by adding rows to the world.
 * The accounts must exist beforehand, because the new rows copy their ids, owners and often their
 * creation times. Ship-to points are the one case where further accounts are made, each below an
 * existing customer. Ship-tos, groups and team members each ask the world for a random stream
 * under a name of their own, while order desks and delegations follow fixed rules.
 */
import { accountColumns, addressColumns, type Customer } from './accounts.ts';
import { itemId } from './std-lists.ts';
import { territories } from './territory.ts';
import type { Team } from './users.ts';
import { countryId } from './words/countries.ts';
import { date, modelType, stamp, type Stored, type World } from './world.ts';

const SHIP_TO = 10130015;
/** Access levels of team members; no standard list of the app names them. */
const READ = 1;
const WRITE = 2;

export function addRelations(world: World, customers: Customer[], team: Team): void {
  addShipTos(world, customers);
  addWholesalerMail(world, customers);
  addGroups(world, customers);
  addTeammembers(world, customers, team);
  // Delegations exist in the 'sfa' edition alone; the other steps run for each edition.
  if (world.edition === 'sfa') addDelegations(world, customers, team);
}

function addShipTos(world: World, customers: Customer[]): void {
  const random = world.random('relationships');
  const country_id = countryId[world.edition];
  // Taken by position: the first row made is the ship-to type and the second the bill-to type, so
  // the order of the list below matters.
  const [shipTo, billTo] = [
    ['SH SHIP TO', 'Sold to', 'Ship to'],
    ['BP BILL TO', 'Sold to', 'Bill to'],
    ['Member of buying group', 'Member', 'Buying group'],
  ].map(([name, from, to]) => world.add('relationship-types', { name, from, to, country_id }));
  // Only customers with a SAP id and one of these three kinds can get a ship-to or a payer.
  const buyers = customers.filter(
    ({ kind, account }) => account['sap_id'] && ['store', 'largeStore', 'contractor'].includes(kind),
  );
  // sample() repeats nobody, so a buyer gets at most one depot, and fewer than 45 buyers simply
  // give fewer depots.
  for (const customer of random.sample(buyers, 45)) {
    const { account, address } = customer;
    // The depot is placed in the district of its customer's main record, which must be among the
    // places of this edition.
    const place = territories[world.edition].places.find(({ district }) => district === address['district'])!;
    const name = territories[world.edition].warehouse.replace('{name}', String(account['name']));
    const owner = { id: account.owner_id } as Stored;
    // The general account columns come first and the ones below override them. The depot keeps the
    // kind and owner of its customer, but gets its own SAP number and points back through
    // parent_id.
    const depot = world.add('accounts', {
      ...accountColumns(world, { kind: customer.kind, place, name, owner, random }),
      type_id: itemId('SelectionAccountType', 'Customer'),
      sub_type_id: itemId('SelectionAccountSubType', 'Delivery point'),
      ocf_account_type_3_id: SHIP_TO,
      sap_id: random.digits(8),
      status_id: 110001,
      parent_id: account.id,
      store_type_id: null,
      is_prospect: 0,
      engagement_target: 0,
    });
    // Again the specific columns come last and win. The address takes its owner from the customer
    // and its creation time from the depot, so it is as old as the account it belongs to.
    world.add('addresses', {
      ...addressColumns(world, place, random),
      account_id: depot.id,
      main_address: 1,
      type_id: itemId('SelectionAddressType', 'Delivery address'),
      owner_id: account.owner_id,
      created_at: depot.created_at,
    });
    // The customer is the 'Sold to' side and the depot the 'Ship to' side; swapping the two
    // accounts would turn the relation round.
    link(world, account, depot, shipTo!, name);
  }
  // A second sample from the same buyers, so an account can have both a ship-to and a payer. The
  // draws above come first in this stream: changing their number changes who is picked here.
  for (const { account } of random.sample(buyers, 15)) {
    const payer = random.pick(buyers).account;
    // A buyer may be picked as its own payer; that pair is skipped, so 15 is the upper limit and
    // not a fixed number of links.
    if (payer !== account) link(world, account, payer, billTo!, null);
  }
}

function link(world: World, account: Stored, related: Stored, type: Stored, name: string | null): void {
  world.add('account-relationships', {
    name,
    account_id: account.id,
    rel_account_id: related.id,
    relationship_type_id: type.id,
    owner_id: account.owner_id,
  });
}

/** Orders can only be handed to wholesalers that have an address for them. */
function addWholesalerMail(world: World, customers: Customer[]): void {
  for (const { account } of customers.filter(({ kind }) => kind === 'wholesaler')) {
    // The desk shares the phone of the account, and its email is the general one with info@ turned
    // into orders@. An email without info@ is taken over unchanged.
    world.add('contacts', {
      first_name: 'Order',
      last_name: 'desk',
      full_name: 'Order desk',
      account_id: account.id,
      account_main_contact: 0,
      email_opt_in: 1,
      email_opt_out: 0,
      faxes: 0,
      phone: account['general_phone'],
      email: String(account['general_email']).replace('info@', 'orders@'),
      mobile: '',
      fax: '',
      job_title: '',
      status_id: 240001,
      type_id: 2100002,
      owner_id: account.owner_id,
    });
  }
}

function addGroups(world: World, customers: Customer[]): void {
  const random = world.random('account groups');
  const columns = { type_id: null, status_id: 1, country_id: countryId[world.edition], parent_id: null };
  const year = world.now.getUTCFullYear();
  // Each entry carries its own membership test. The tests are independent, so one customer can
  // land in several groups.
  const groups: [name: string, purpose: string, of: (customer: Customer) => boolean][] = [
    [
      'Gold dealers',
      'Yearly bonus',
      ({ account }) => [940003, 940004].includes(Number(account['specifier_local_segmentation_three_id'])),
    ],
    ['Building materials chains', 'Framework agreement', ({ kind }) => kind === 'largeStore'],
    ['Professional painters', 'Loyalty programme', ({ kind }) => kind === 'painter'],
    ['Project customers', 'Project prices', ({ kind }) => kind === 'contractor'],
  ];
  for (const [name, purpose, belongs] of groups) {
    // Valid from the start of last year to the end of next year, so the group is current whatever
    // day of this year the data is made.
    const group = world.add('account-groups', {
      ...columns,
      name,
      purpose,
      valid_from: `${year - 1}-01-01`,
      valid_to: `${year + 1}-12-31`,
    });
    // The chance is drawn only for customers that pass the test, about four in five of whom join.
    // Widening a test therefore also shifts the draws of the groups after it.
    for (const { account } of customers.filter(customer => belongs(customer) && random.chance(0.8))) {
      world.add('account-account-groups', { account_id: account.id, account_group_id: group.id, remarks: null });
    }
  }
  // This group ran out at the end of the year before last and gets no members, which gives the
  // data an expired example.
  world.add('account-groups', {
    ...columns,
    name: 'Launch partners',
    purpose: 'Closed programme',
    valid_from: `${year - 3}-01-01`,
    valid_to: `${year - 2}-12-31`,
  });
}

function addTeammembers(world: World, customers: Customer[], team: Team): void {
  const random = world.random('teammembers');
  // A membership is written twice, once in the general table that names its target by model type
  // and once in the plain account table. Both rows must carry the same user, access and creation
  // time.
  const add = (account: Stored, user_id: number, access_id: number) => {
    const created_at = account.created_at;
    world.add('teammembers', {
      targetable_id: account.id,
      targetable_type: modelType('Account'),
      teammember_id: user_id,
      teammember_type: modelType('User'),
      access_id,
      role_id: null,
      role_ids: null,
      created_at,
    });
    world.add('account-team-members', { account_id: account.id, user_id, access_id, created_at });
  };
  for (const { account } of customers) {
    // The owner is a member of his own account with write access, without any draw.
    add(account, account.owner_id!, WRITE);
    const helper = random.pick(team.sellers).user;
    // The owner test comes first and keeps the owner from being added twice, with a lower access.
    // The chance is not drawn when it fails.
    if (helper.id !== account.owner_id && random.chance(0.15)) add(account, helper.id, READ);
  }
}

/** One colleague is on leave with all his accounts, another has handed over a few. */
function addDelegations(world: World, customers: Customer[], team: Team): void {
  const { demo, nhung, khoa, manh } = team.by as Record<string, Stored>;
  // Days are offsets from the world's present, negative for the past. The row is created five days
  // before the start: [-20, 60] is created at day -25 and still running.
  const delegate = (from: Stored, to: Stored, subject: string, days: [number, number], all: number) =>
    world.add('owner-delegations', {
      subject,
      source_user_id: from.id,
      target_user_id: to.id,
      start_date: date(world.day(days[0])),
      end_date: date(world.day(days[1])),
      notes: null,
      all_accounts: all,
      owner_id: from.id,
      created_at: stamp(world.day(days[0] - 5)),
    });
  delegate(nhung!, demo!, 'Maternity leave', [-20, 60], 1);
  // Ended 186 days ago, so this is the past delegation beside two running ones.
  delegate(manh!, demo!, 'Summer holiday', [-200, -186], 1);
  // With `all` at 0 the delegation covers only accounts listed for it, so its row is kept to link
  // them below.
  const few = delegate(khoa!, demo!, 'Hand-over of project customers', [-8, 40], 0);
  // The first eight accounts of this owner in customer order; fewer, or none, is fine.
  const handed = customers.filter(({ account }) => account.owner_id === khoa!.id).slice(0, 8);
  for (const { account } of handed) {
    world.add('account-owner-delegations', { owner_delegation_id: few.id, account_id: account.id });
  }
}
