/*
 * Creates the user rows of an edition: a fixed team whose members can sign in, then eleven
 * colleagues who merely appear as people. Both kinds go through the same function that turns a
 * member description into a stored row. The result gives other code the logins, the rows by user
 * name and the users who have customers. Members are handled in list order, since a manager's row
 * must exist before anyone refers to it.
 */
import { crmPermissions, sfaPermissions } from './permissions.ts';
import { itemId } from './std-lists.ts';
import { digits, named, person, plain, territories } from './territory.ts';
import type { DemoUser } from './types.ts';
import { countryId } from './words/countries.ts';
import { type Stored, type World } from './world.ts';

/**
 * Shared by all logins; it goes into the login list and not into the user rows.
 */
export const PASSWORD = 'demo1234';

/**
 * Describes a user before there is a row. Optional fields have a fallback in `addUser` or simply
 * mean that the user lacks the thing.
 */
interface Member {
  username: string;
  /**
   * Given name first, also where the full name is shown the other way round; `named` settles that
   * order.
   */
  name: [firstname: string, lastname: string];
  /**
   * Stored twice, as position and as job title.
   */
  position: string;
  /**
   * Shown in the login list behind the full name. It is not stored in the user row, so colleagues
   * can leave it empty.
   */
  description: string;
  /**
   * User name of a member further up in the same list. One further down would not be found yet,
   * and the row would silently get no manager.
   */
  manager?: string;
  permissions: string[];
  roles: string[];
  /**
   * Without a value the row gets "DECO".
   */
  businessArea?: 'COATINGS' | 'DECO';
  /** Part of the country in which he has customers; "all" for everywhere. */
  area?: string;
  /** Abroad. */
  countryId?: number;
}

// prettier-ignore
const sfaTeam: Member[] = [
  {
    username: 'manager', name: ['Quốc Hùng', 'Phạm'], position: 'Regional sales manager',
    description: 'heads two teams: dashboards, plans to approve', permissions: sfaPermissions.manager, roles: ['SFA_MANAGER'],
  },
  {
    username: 'demo', name: ['Thùy Linh', 'Nguyễn'], position: 'Area sales manager', area: 'all',
    description: 'start here: plans and orders in each state, a team of three', manager: 'manager',
    permissions: sfaPermissions.everything, roles: ['SFA_SALES_REP', 'SFA_MANAGER'],
  },
  {
    username: 'khoa', name: ['Đăng Khoa', 'Trần'], position: 'Sales representative', area: 'south',
    description: 'representative: visits today, next month still to plan', manager: 'demo',
    permissions: sfaPermissions.representative, roles: ['SFA_SALES_REP'],
  },
  {
    username: 'nhung', name: ['Thị Nhung', 'Lê'], position: 'Sales representative', area: 'south',
    description: 'on leave, has handed her accounts to demo', manager: 'demo',
    permissions: sfaPermissions.representative, roles: ['SFA_SALES_REP'],
  },
  {
    username: 'manh', name: ['Đức Mạnh', 'Vũ'], position: 'Sales representative', area: 'north',
    description: 'representative: his next plan was rejected', manager: 'demo',
    permissions: sfaPermissions.representative, roles: ['SFA_SALES_REP'],
  },
  {
    username: 'trang', name: ['Thu Trang', 'Huỳnh'], position: 'Area sales manager', area: 'central',
    description: 'area manager with a team of two', manager: 'manager',
    permissions: sfaPermissions.manager, roles: ['SFA_SALES_REP', 'SFA_MANAGER'],
  },
  {
    username: 'bao', name: ['Quốc Bảo', 'Phan'], position: 'Sales representative', area: 'central',
    description: 'representative: his next plan is a draft', manager: 'trang',
    permissions: sfaPermissions.representative, roles: ['SFA_SALES_REP'],
  },
  {
    username: 'my', name: ['Hoàng My', 'Võ'], position: 'Sales representative', area: 'central',
    description: 'representative: her next plan waits for approval', manager: 'trang',
    permissions: sfaPermissions.representative, roles: ['SFA_SALES_REP'],
  },
  {
    username: 'warehouse', name: ['Văn Thành', 'Bùi'], position: 'Warehouse operator',
    description: 'confirms transfer orders, does nothing else', permissions: sfaPermissions.warehouse, roles: ['SFA_WAREHOUSE'],
  },
  {
    username: 'guest', name: ['Hải Yến', 'Đỗ'], position: 'Trainee',
    description: 'may not sign in to the app', permissions: sfaPermissions.none, roles: ['GUEST'],
  },
];

// prettier-ignore
const crmTeam: Member[] = [
  {
    username: 'manager', name: ['Jeroen', 'Bakker'], position: 'Sales manager', businessArea: 'DECO',
    description: 'approves plans of store visits', permissions: crmPermissions.manager, roles: ['CRM_MANAGER'],
  },
  {
    username: 'demo', name: ['Sanne', 'de Vries'], position: 'Key account manager', businessArea: 'COATINGS', area: 'all',
    description: 'start here: every permission, orders, cases and opportunities in each state', manager: 'manager',
    permissions: crmPermissions.everything, roles: ['CRM_SALES_REP', 'CRM_APP_VISIT_PLAN'],
  },
  {
    username: 'pieter', name: ['Pieter', 'van Dijk'], position: 'Sales representative', businessArea: 'DECO', area: 'south',
    description: 'accounts, orders and plans of store visits; as he approves plans, too, he checks in nowhere', manager: 'demo',
    permissions: crmPermissions.representative, roles: ['CRM_SALES_REP', 'CRM_APP_VISIT_PLAN'],
  },
  {
    username: 'fatima', name: ['Fatima', 'El Idrissi'], position: 'Sales representative', businessArea: 'COATINGS', area: 'north',
    description: 'checks her visits in and out (whoever approves plans cannot), opportunities, cases', manager: 'demo',
    permissions: crmPermissions.account, roles: ['CRM_SALES_REP'],
  },
  {
    username: 'hanneke', name: ['Hanneke', 'Brouwer'], position: 'Field manager', businessArea: 'COATINGS',
    description: 'manager of joris: forwards, approves and rejects his plans', manager: 'manager',
    permissions: crmPermissions.planApprover, roles: ['CRM_MANAGER'],
  },
  {
    username: 'joris', name: ['Joris', 'van der Meer'], position: 'Store representative', businessArea: 'COATINGS', area: 'south',
    description: 'start here for stores: plans store visits and does those of today', manager: 'hanneke',
    permissions: crmPermissions.storeVisitor, roles: ['CRM_APP_VISIT_PLAN'],
  },
  {
    username: 'noor', name: ['Noor', 'Yılmaz'], position: 'Trainee sales', businessArea: 'DECO', area: 'north',
    description: 'sees a few fields of her accounts only', manager: 'demo',
    permissions: crmPermissions.few, roles: ['CRM_SALES_REP'],
  },
  {
    username: 'adviser', name: ['Marieke', 'Postma'], position: 'Specification adviser', businessArea: 'DECO',
    description: 'writes paint specifications, more than one screen shows', manager: 'manager',
    permissions: crmPermissions.specifier, roles: ['CRM_SPECIFIER'],
  },
  {
    username: 'ruben', name: ['Ruben', 'Verhoeven'], position: 'Specification adviser', businessArea: 'DECO',
    description: 'three buildings: one just begun, one half surveyed, one with its reports', manager: 'manager',
    permissions: crmPermissions.unfilteredSpecifier, roles: ['CRM_SPECIFIER'],
  },
  {
    username: 'emma', name: ['Emma', 'Whitfield'], position: 'Specification adviser', businessArea: 'DECO',
    description: 'adviser in the United Kingdom, for whom parts of a specification are hidden', manager: 'manager',
    permissions: crmPermissions.specifier, roles: ['CRM_SPECIFIER'], countryId: 224,
  },
  {
    username: 'guest', name: ['Tom', 'Huisman'], position: 'Trainee', businessArea: 'DECO',
    description: 'may not sign in to the app', permissions: crmPermissions.none, roles: ['GUEST'],
  },
];

/**
 * What the rest of the data needs to know about the fixed team; the colleagues are in none of its
 * parts.
 */
export interface Team {
  /**
   * The "demo" login stands first, the others follow in team order.
   */
  logins: DemoUser[];
  /**
   * Stored rows by user name. The names differ between the editions, so a lookup can come back
   * undefined; "manager" and "demo" exist in both.
   */
  by: Record<string, Stored>;
  /** Everybody with customers of his own, and where these are. */
  sellers: { user: Stored; area: string }[];
}

export function addUsers(world: World): Team {
  const team: Team = { logins: [], by: {}, sellers: [] };
  for (const member of world.edition === 'sfa' ? sfaTeam : crmTeam) {
    // Works because managers precede their people: "khoa" needs "demo", and "demo" needs
    // "manager".
    const manager = member.manager ? team.by[member.manager]! : null;
    const user = addUser(world, member, manager);
    // Must happen before the next member is handled, who may name this one as manager.
    team.by[member.username] = user;
    // The full name is taken from the stored row and so has the order of names usual in the
    // territory.
    team.logins.push({
      username: member.username,
      password: PASSWORD,
      description: `${user['fullname']}, ${member.description}`,
      uuid: user.uuid,
    });
    // Members without an area, such as the guest, get no customers and are left out of the
    // sellers.
    if (member.area) team.sellers.push({ user, area: member.area });
  }
  // The comparison is negative when `a` is "demo" and zero between two others. As sorting is
  // stable, those keep their order.
  team.logins.sort((a, b) => Number(b.username === 'demo') - Number(a.username === 'demo'));
  addColleagues(world);
  return team;
}

/**
 * Stores one user and returns the row itself, which callers go on to use for ids or change
 * afterwards. The manager has to be stored already, because only the id is copied.
 */
export function addUser(world: World, member: Member, manager: Stored | null): Stored {
  const territory = territories[world.edition];
  // The source is named after the user and serves only the phone number here.
  const random = world.random(`user ${member.username}`);
  // Everyone lives in the first place of the territory, whatever area they sell in, so that list
  // must not be empty.
  const home = territory.places[0]!;
  const { firstname, lastname, fullname } = named(territory, ...member.name);
  const sfa = world.edition === 'sfa';
  // The mail address uses the plain form of both names, so "de Vries" contributes "de-vries".
  // Language is the same in both editions, while currency and time zone depend on the edition. A
  // country given by the member wins over that of the edition, and an absent manager is stored as
  // null.
  return world.add('users', {
    username: member.username,
    email: `${plain(firstname)}.${plain(lastname)}@varnhold.example`,
    firstname,
    lastname,
    fullname,
    phoneno1: digits(territory.phone, random),
    country_id: member.countryId ?? countryId[world.edition],
    region_id: home.region,
    city: home.city,
    province: home.province,
    position: member.position,
    job_title: member.position,
    language_id: itemId('SelectionLanguage', 'English'),
    currency_id: itemId('SelectionCurrencies', sfa ? 'VND' : 'EUR'),
    timezone: sfa ? 'Asia/Ho_Chi_Minh' : 'Europe/Amsterdam',
    manager_id: manager?.id ?? null,
    business_area: member.businessArea ?? 'DECO',
    is_active: 1,
    left_varnhold: 0,
    roles: member.roles,
    permissions: member.permissions,
  });
}

/** People whom one meets in pickers and teams but who don't use the app; the last one has left the company. */
function addColleagues(world: World): void {
  const territory = territories[world.edition];
  const random = world.random('colleagues');
  const positions = ['Customer service', 'Technical adviser', 'Marketing', 'Order handling', 'Colour consultant'];
  const taken = new Set<string>();
  // The header has no increment because only a stored colleague counts. The name lists must yield
  // at least eleven different user names, or the loop would not end.
  for (let count = 0; count < 11;) {
    const { firstname, lastname } = person(territory, random);
    // Hyphens go, so "van-dijk" becomes "vandijk", and the dot between the names stays. No
    // member's user name has a dot, so the two groups cannot clash.
    const username = `${plain(firstname)}.${plain(lastname)}`.replace(/-/g, '');
    // Comparing the plain form also catches names that differ only in accents. A repeated name is
    // drawn anew without using up a place.
    if (taken.has(username)) continue;
    taken.add(username);
    // Positions go round in turn: with eleven people and five positions the first is given three
    // times, the others twice. Empty roles and permissions go with the absence of a login.
    const user = addUser(
      world,
      {
        username,
        name: [firstname, lastname],
        position: positions[count % positions.length]!,
        description: '',
        permissions: [],
        roles: [],
      },
      null,
    );
    // Counts the stored colleague and, at the eleventh, overwrites the flags that `addUser` set to
    // an active employee.
    if (++count === 11) Object.assign(user, { is_active: 0, left_varnhold: 1 });
  }
}
