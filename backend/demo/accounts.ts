/*
 * Fills the demo world with customers: accounts with their addresses and contacts, in proportions
 * set by weights. For each customer a kind, a place, a free name and an owner are drawn; then the
 * account is added, and after it the rows that need its id. Shops are linked to large stores at
 * the end, when all accounts are there. One random source is handed through these steps, so the
 * order of the calls decides which draw each value gets.
 */
import { gcj02ToBd09, wgs84ToGcj02 } from '../../src/services/device/china-datum.ts';
import type { Random } from './random.ts';
import { itemId, itemIds } from './std-lists.ts';
import { digits, location, person, plain, territories, tradeName } from './territory.ts';
import type { Team } from './users.ts';
import { countryId } from './words/countries.ts';
import type { AccountKind, Place } from './words/territory.ts';
import { stamp, type Stored, type World } from './world.ts';

const CUSTOMERS = 460;

/**
 * The address is the visiting address; a postal address is added to the world but not kept here.
 * The list of contacts may still grow, as addShowcaseContacts appends to it.
 */
export interface Customer {
  kind: AccountKind;
  account: Stored;
  address: Stored;
  contacts: Stored[];
}

interface KindProfile {
  /**
   * Weight in the draw of a kind, relative to the other kinds.
   */
  share: number;
  outlet: number;
  /**
   * The text is looked up in a standard list, so it has to match an item there; the same holds for
   * subType.
   */
  industry: string;
  /** Yearly sales in euro. */
  sales: number;
  subType: string;
}

/**
 * The shares add up to 100 and so read as percentages: of 460 customers about 267 are stores.
 * Specifiers buy nothing themselves, and their level of 0 makes all their sales figures 0.
 */
const kinds: Record<AccountKind, KindProfile> = {
  store: { share: 58, outlet: 10130046, industry: 'Paint retail', sales: 38_000, subType: 'Dealer' },
  largeStore: { share: 7, outlet: 10130031, industry: 'Building materials', sales: 160_000, subType: 'Key account' },
  wholesaler: { share: 4, outlet: 10130017, industry: 'Building materials', sales: 420_000, subType: 'Trade' },
  painter: { share: 15, outlet: 10130005, industry: 'Painting contractors', sales: 14_000, subType: 'Trade' },
  contractor: { share: 9, outlet: 10130013, industry: 'Construction', sales: 55_000, subType: 'Project' },
  specifier: { share: 5, outlet: 10130047, industry: 'Architects and specifiers', sales: 0, subType: 'Project' },
  webshop: { share: 2, outlet: 10130019, industry: 'Online retail', sales: 70_000, subType: 'Trade' },
};

/**
 * Pairs of weight and id for the segmentation of stores. The weights add up to 100, so the third
 * id goes to about 30 in 100 stores.
 */
const tiers: [number, number][] = [
  [6, 940003],
  [14, 940004],
  [30, 940006],
  [12, 940005],
  [10, 940008],
  [8, 940007],
  [8, 940009],
  [7, 940010],
  [5, 940011],
];

/**
 * Weights and ids for accounts that are no prospects. Status 110004, which prospects get, is also
 * drawn here for 3 in 100, so is_prospect tells the two apart and the status doesn't.
 */
const statuses: [number, number][] = [
  [86, 110001],
  [4, 110003],
  [3, 110004],
  [2, 110002],
  [1, 110015],
  [2, 110016],
  [1, 110017],
  [1, 110019],
];

export function addAccounts(world: World, team: Team): Customer[] {
  const random = world.random('accounts');
  const taken = new Set<string>();
  // The draw expects the weight first, hence the turned pairs.
  const shares = Object.entries(kinds).map(([kind, { share }]) => [share, kind as AccountKind] as const);
  const places = territories[world.edition].places.map(place => [place.weight, place] as const);
  const customers: Customer[] = [];
  while (customers.length < CUSTOMERS) {
    const kind = random.weighted(shares);
    const place = random.weighted(places);
    const name = freeName(world, kind, place, random, taken);
    customers.push(addCustomer(world, { kind, place, name, owner: ownerFor(place, team, random), random }));
  }
  linkChains(customers, random);
  return customers;
}

/** Two shops of one name are told apart by where they are. */
function freeName(world: World, kind: AccountKind, place: Place, random: Random, taken: Set<string>): string {
  // Tries the bare name, then the name with the district, and draws a new name if both are taken.
  // The loop ends when a free one turns up, so there must be more possible names than customers.
  for (;;) {
    const name = tradeName(territories[world.edition], kind, random);
    const free = [name, `${name} ${place.district}`].find(candidate => !taken.has(candidate));
    if (!free) continue;
    taken.add(free);
    return free;
  }
}

function ownerFor(place: Place, team: Team, random: Random): Stored {
  // The team must have a seller for the area "all"; the code relies on finding one.
  const all = team.sellers.find(({ area }) => area === 'all')!;
  const local = team.sellers.filter(({ area }) => area === place.area);
  // About 28 in 100 customers go to the seller for all areas, the others to a seller of the
  // place's own area.
  return (random.chance(0.28) ? all : random.pick(local)).user;
}

/** The best customer of the first user: something of every kind is found there. */
export function showcaseOf(customers: Customer[], { by }: Team): Customer {
  // The reduce has no start value, so it throws if no active store of the demo user is left after
  // the filter. With equal sales the earlier customer stays.
  return customers
    .filter(
      ({ kind, account }) =>
        kind === 'store' &&
        account.owner_id === by['demo']!.id &&
        account['status_id'] === 110001 &&
        account['is_prospect'] === 0,
    )
    .reduce((best, customer) =>
      Number(customer.account['ytd_sales']) > Number(best.account['ytd_sales']) ? customer : best,
    );
}

export function addShowcaseContacts(world: World, { account, contacts }: Customer): void {
  const random = world.random('showcase');
  // Just the first of the four can become the main contact, and only if the customer had no
  // contacts yet.
  for (let count = 0; count < 4; count++) contacts.push(addContact(world, account, contacts.length === 0, random));
}

interface Plan {
  kind: AccountKind;
  place: Place;
  name: string;
  owner: Stored;
  random: Random;
}

export function addCustomer(world: World, plan: Plan): Customer {
  const { kind, place, owner, random } = plan;
  // The account comes first, since addresses and contacts refer to its id and take over its phone,
  // owner and creation time.
  const account = world.add('accounts', accountColumns(world, plan));
  const shared = { owner_id: owner.id, created_at: account.created_at };
  const columns = addressColumns(world, place, random);
  // The order of the spreads matters: the Chinese coordinates replace the nulls from
  // addressColumns, and main_address replaces its 0.
  const address = world.add('addresses', {
    ...columns,
    ...(world.edition === 'crm' && kind === 'store' ? chinaColumns(columns) : {}),
    ...shared,
    account_id: account.id,
    main_address: 1,
    phone: account['general_phone'],
  });
  // About 12 in 100 get a postal address as well; it keeps main_address 0, so there is one main
  // address per account.
  if (random.chance(0.12)) {
    world.add('addresses', {
      ...addressColumns(world, place, random),
      ...shared,
      account_id: account.id,
      type_id: itemId('SelectionAddressType', 'Postal address'),
    });
  }
  // The weights give 1.6 contacts on average: 45 × 1 + 35 × 2 + 15 × 3, divided by 100. About 5 in
  // 100 customers have no contact and so no main contact either.
  const count = random.weighted([
    [45, 1],
    [35, 2],
    [15, 3],
    [5, 0],
  ]);
  const contacts = Array.from({ length: count }, (_, at) => addContact(world, account, at === 0, random));
  return { kind, account, address, contacts };
}

export function accountColumns(world: World, { kind, place, name, owner, random }: Plan) {
  const territory = territories[world.edition];
  const profile = kinds[kind];
  // A specifier is never a prospect. For the others this one draw settles several columns that
  // must agree: status, type, SAP number, sales and engagement target.
  const prospect = kind !== 'specifier' && random.chance(0.09);
  // The name in plain letters with hyphens serves the site, the mail address and the search term.
  // The search term takes the first four parts: "verf-en-behang-aan-zee" gives "VERF EN BEHANG
  // AAN".
  const latin = plain(name);
  const site = `${latin}.example`;
  const store = kind === 'store' || kind === 'largeStore';
  // Columns about the shop itself, such as floor area and segmentation, are null for kinds without
  // one. The floor area comes in steps of ten square metres, and parent_id stays null until
  // linkChains sets it for some shops.
  return {
    name,
    type_id: accountType(kind, prospect),
    sub_type_id: itemId('SelectionAccountSubType', profile.subType),
    ocf_account_type_3_id: profile.outlet,
    industry_id: itemId('SelectionAccountIndustry', profile.industry),
    status_id: prospect ? 110004 : random.weighted(statuses),
    approval_status_id: itemId('SelectionCommonApprovalStatus', 'Approved'),
    parent_id: null,
    sap_id: prospect ? '' : random.digits(8),
    external_id: `C${random.digits(6)}`,
    axaptaid: random.digits(6),
    general_email: `info@${site}`,
    general_phone: digits(territory.fixedPhone.replace('{dial}', String(place.dial)), random),
    fax: '',
    website: random.chance(0.6) ? `www.${site}` : '',
    searchterm: latin.split('-').slice(0, 4).join(' ').toUpperCase(),
    vat_number: digits(territory.vatNumber, random),
    visit_frequency_id: random.pick(itemIds('SelectionAccountVisitFrequency')),
    primary_vh_brand_id: random.pick(itemIds('SelectionPrimaryVhBrands')),
    ...sales(world, prospect ? 0 : profile.sales, random),
    is_dormant: 0,
    is_focus_customer: random.chance(0.15) ? 1 : 0,
    activity_radius: random.int(5, 40),
    paints_share: random.int(20, 90),
    total_store_m2: store ? random.int(4, kind === 'store' ? 30 : 180) * 10 : null,
    is_wholesaler: kind === 'wholesaler' ? 1 : 0,
    store_type_id: store ? storeType(kind, random) : null,
    remarks: random.chance(0.12) ? random.pick(remarks) : null,
    smd_id: store ? `S${random.digits(5)}` : null,
    engagement_target: prospect
      ? 0
      : random.weighted([
          [20, 0],
          [50, 1],
          [20, 2],
          [7, 4],
          [3, 6],
        ]),
    is_prospect: prospect ? 1 : 0,
    specifier_local_segmentation_three_id: store ? random.weighted(tiers) : null,
    region_of_sales_id: place.region,
    route: `${world.edition === 'sfa' ? place.district : place.city} ${random.int(1, 2)}`,
    country_id: countryId[world.edition],
    owner_id: owner.id,
  };
}

const remarks = [
  'Deliver before 10:00, the street is closed for trucks afterwards.',
  'Prefers to be called before a visit.',
  'Tinting machine installed last spring.',
  'Son takes over the shop next year.',
  'Pays on collection only.',
];

/**
 * Being a prospect goes before the kind, so a prospective wholesaler has the type Prospect.
 * Painters, contractors and shops all become Customer.
 */
function accountType(kind: AccountKind, prospect: boolean): number {
  if (prospect) return itemId('SelectionAccountType', 'Prospect');
  if (kind === 'wholesaler') return itemId('SelectionAccountType', 'Wholesaler');
  return itemId('SelectionAccountType', kind === 'specifier' ? 'Specifier' : 'Customer');
}

function storeType(kind: AccountKind, random: Random): number {
  const smallStores: [number, string][] = [
    [65, 'Paint shop'],
    [25, 'Hardware store'],
    [10, 'Flagship store'],
  ];
  // A large store has one fixed type; the weights apply to ordinary stores.
  return itemId('SelectionStoreTypes', kind === 'store' ? random.weighted(smallStores) : 'Building materials store');
}

/** Yearly, year-to-date and monthly figures that agree with each other. */
function sales(world: World, level: number, random: Random) {
  // Levels are in euro, so for the edition that counts in VND they are multiplied: 38,000 becomes
  // 342,000,000. Its results are rounded to thousands, the others to whole euros.
  const rate = world.edition === 'sfa' ? 9_000 : 1;
  const round = (value: number) => (world.edition === 'sfa' ? Math.round(value / 1000) * 1000 : Math.round(value));
  // Multiplying two draws makes low factors common and high ones rare. Draws of 0.5 and 0.5 give
  // 0.3 + 0.75 = 1.05, so a store with a level of 38,000 in euro sold for 39,900.
  const lastYear = level * rate * (0.3 + random.next() * random.next() * 3);
  // Drawn once and used for both the year and the month, so that both grow by the same rate
  // against last year.
  const growth = random.near(1.04, 0.25);
  // The part of the year that has passed: after 73 days it is 0.2, and a fifth of the yearly sales
  // counts as reached.
  const yearPart = (world.now.getTime() - Date.UTC(world.now.getUTCFullYear(), 0, 1)) / (365 * 86_400_000);
  // Days of this month as a part of a year, so on the 15th about 0.041.
  const monthPart = world.now.getUTCDate() / 365;
  return {
    total_sales_last_year: round(lastYear),
    total_sales_last_year_currency_id: currencyId(world),
    ytd_sales: round(lastYear * growth * yearPart),
    lytd_sales: round(lastYear * yearPart),
    mtd_sales: round(lastYear * growth * monthPart),
    lymtd_sales: round(lastYear * monthPart),
    ytd_forecasted_sales: round(lastYear * 1.05 * yearPart),
    mtd_forecasted_sales: round(lastYear * 1.05 * monthPart),
    currency_id: currencyId(world),
    credit_limit: round(level * rate * 0.2),
    amount_credit_status: round(lastYear * 0.1 * random.next()),
  };
}

export function currencyId(world: World): number {
  return itemId('SelectionCurrencies', world.edition === 'sfa' ? 'VND' : 'EUR');
}

/**
 * Values for a plain, secondary address; callers overwrite what differs. A place with a weight
 * above 7 is class A, above 4 class B, and the rest C.
 */
export function addressColumns(world: World, place: Place, random: Random) {
  return {
    ...location(territories[world.edition], place, random),
    housenumber_addition: null,
    country_id: countryId[world.edition],
    state: null,
    cn_lat: null,
    cn_lon: null,
    phone: null,
    fax: null,
    type_id: itemId('SelectionAddressType', 'Visiting address'),
    main_address: 0,
    region_of_sales_id: place.region,
    city_class: place.weight > 7 ? 'A' : place.weight > 4 ? 'B' : 'C',
  };
}

/** Store visits compare positions in the datum of the map for China, wherever the store is. */
function chinaColumns({ lat, lon }: { lat: string; lon: string }) {
  // The conversion takes two steps, from WGS 84 to GCJ-02 and from there to BD-09. The pairs have
  // the longitude first, and the results become text with six decimals.
  const [cn_lon, cn_lat] = gcj02ToBd09(wgs84ToGcj02([Number(lon), Number(lat)]));
  return { cn_lat: cn_lat.toFixed(6), cn_lon: cn_lon.toFixed(6) };
}

export function addContact(world: World, account: Stored, main: boolean, random: Random): Stored {
  const territory = territories[world.edition];
  const { firstname, lastname, fullname } = person(territory, random);
  const handle = `${plain(firstname)}-${plain(lastname)}`;
  // One draw decides about both profiles, so a contact has both or neither; a third one follows
  // for half of those who have them.
  const online = random.chance(0.3);
  // Only a main contact can have a portal account; the name, expiry date and password reset below
  // depend on it.
  const portal = main && random.chance(0.3);
  return world.add('contacts', {
    first_name: firstname,
    last_name: lastname,
    full_name: fullname,
    number: `P${random.digits(6)}`,
    title: random.chance(0.1) ? 'Ir.' : null,
    smu_id: random.pick(itemIds('SelectionSmu')),
    twitter_username: online ? `@${handle.replace(/-/g, '')}` : null,
    linkedin_profile_url: online ? `https://network.example/in/${handle}` : null,
    facebook_profile_url: online && random.chance(0.5) ? `https://friends.example/${handle}` : null,
    ad_user_name: portal ? handle.replace('-', '.') : null,
    ad_account_expiration_date: portal ? stamp(world.day(random.int(30, 400))) : null,
    ad_password_reset: portal && random.chance(0.2) ? 1 : 0,
    ad_password_reset_date: null,
    initials: `${firstname[0]}.`,
    account_id: account.id,
    account_main_contact: main ? 1 : 0,
    email_opt_in: random.chance(0.5) ? 1 : 0,
    email_opt_out: 0,
    faxes: 0,
    phone: account['general_phone'],
    mobile: digits(territory.phone, random),
    fax: '',
    email: `${plain(firstname)}@${plain(String(account['name']))}.example`,
    job_title: main ? 'Owner' : random.pick(['Purchasing', 'Shop manager', 'Sales assistant', 'Bookkeeping']),
    language_id: itemId('SelectionContactLanguage', world.edition === 'sfa' ? 'Vietnamese' : 'Dutch'),
    management_level_id: itemId('SelectionContactManagementLevel', main ? 'Owner' : 'Staff'),
    role_id: itemId('SelectionContactRole', main ? 'Decision maker' : 'Buyer'),
    status_id: random.chance(0.96) ? 240001 : 240002,
    type_id: null,
    owner_id: account.owner_id,
    created_at: account.created_at,
  });
}

/** Some shops are branches of a large store nearby. */
function linkChains(customers: Customer[], random: Random): void {
  // Branches are taken from ordinary stores and their parents from large ones, so a parent is
  // never a branch itself and chains are one level deep.
  const heads = customers.filter(({ kind }) => kind === 'largeStore');
  const shops = customers.filter(({ kind }) => kind === 'store');
  // The sample takes 24 shops, and several of them may get the same parent. The branch keeps its
  // own owner, even if the large store has another.
  for (const { account } of random.sample(shops, 24)) account['parent_id'] = random.pick(heads).account.id;
}
