/*
 * Generates monthly visit plans for sellers that have a schedule, together with their visits,
 * summary figures and approval steps. A plan row is stored first, visits are spread over its
 * working days, and the figures counted from them are then merged into the row. Customers come
 * from the caller, and users must have a manager, who decides on submitted plans. In one edition
 * the sellers also get templates for weekly rounds.
 */
import type { Customer } from './accounts.ts';
import { addApproval, APPROVED, PENDING, REJECTED, SUBMITTED } from './approvals.ts';
import type { Random } from './random.ts';
import type { Team } from './users.ts';
import { addVisit, COMPLETED, IN_PROGRESS } from './visits.ts';
import { date, DAY, HOUR, stamp, type Stored, type World } from './world.ts';

const plan = { draft: 590001, inApproval: 590002, approved: 590003, rejected: 590004 };
type PlanState = keyof typeof plan;

const MOST_VISITS_A_DAY = 6;
/**
 * Least number of visits for today, as far as there are customers enough.
 */
const VISITS_TODAY = 5;
const STORE = 10130046;

/** State of the plans of last month, this month and so on; a month without one is left to try things out. */
const schedules: Record<string, (PlanState | null)[]> = {
  demo: ['approved', 'approved', 'rejected', null, 'draft'],
  khoa: ['approved', 'approved'],
  nhung: ['approved', 'approved', 'inApproval'],
  manh: ['approved', 'approved', 'rejected', 'inApproval'],
  trang: ['approved', 'approved', 'inApproval'],
  bao: ['approved', 'approved', 'draft'],
  my: ['approved', 'approved', 'inApproval'],
  pieter: ['approved', 'approved', 'inApproval'],
  joris: ['approved', 'approved', 'rejected', 'inApproval'],
};

export function addVisitPlans(world: World, customers: Customer[], { sellers }: Team): void {
  for (const { user } of sellers) {
    const schedule = schedules[String(user['username'])];
    if (!schedule) continue;
    const random = world.random(`plans of ${user['username']}`);
    // Only the seller's own customers below this status take part, and in the edition with store
    // plans only stores.
    const own = customers.filter(
      ({ account }) =>
        account.owner_id === user.id &&
        Number(account['status_id']) < 110016 &&
        (world.edition === 'sfa' || account['ocf_account_type_3_id'] === STORE),
    );
    // Index 0 is last month. For "demo" the rejected plan at index 2 falls in next month, the null
    // leaves the month after free, and the draft lies three months ahead.
    schedule.forEach((state, at) => {
      if (state) addPlan(world, { user, state, month: at - 1, customers: own, random });
    });
    if (user['username'] === 'joris') {
      // Lies in the month after the last scheduled one and covers its first 14 days.
      addPlan(world, { user, state: 'draft', month: schedule.length - 1, days: 14, customers: own, random });
      // Needs the visits of the plans above, so it comes after them.
      leaveOpen(world, user);
    }
    if (world.edition === 'crm') addTemplates(world, user, own, random);
  }
}

/** He did everything in the last store before today but check out. */
function leaveOpen(world: World, { id }: Stored): void {
  // The start of a visit is kept in its calendar event, so events are looked up by the visit's
  // uuid.
  const startOf = new Map(
    world.rows('calendar-events').map(event => [event['eventable_uuid'], String(event['start'])]),
  );
  const done = world
    .rows('visits')
    .filter(
      visit =>
        visit.owner_id === id && visit['status_id'] === COMPLETED && startOf.get(visit.uuid)! < date(world.day()),
    )
    .sort((a, b) => (startOf.get(a.uuid)! < startOf.get(b.uuid)! ? 1 : -1));
  // Newest first, so this is the latest completed visit before today. There must be one, or the
  // assignment below throws.
  const visit = done[0]!;
  const open = { status_id: IN_PROGRESS, checkout_datetime: null, checkout_latitude: null, checkout_longitude: null };
  Object.assign(visit, open, { updated_at: visit['checkin_datetime'], visit_notes: '' });
}

interface PlanOptions {
  user: Stored;
  state: PlanState;
  /** Months from now. */
  month: number;
  /** From the first of the month; without it the plan is for the whole month. */
  days?: number;
  customers: Customer[];
  random: Random;
}

export function addPlan(world: World, options: PlanOptions): void {
  const { user, state, month, days, customers, random } = options;
  const first = world.month(month);
  // One day is taken off because the end date is inclusive: 14 days from the 1st end on the 14th,
  // and a whole month ends the day before the next begins.
  const last = new Date((days ? first.getTime() + days * DAY : world.month(month + 1).getTime()) - DAY);
  const now = world.now.getTime();
  // A plan for a future month would otherwise be created in the future; this keeps creation at
  // least two days back. Submission follows 27 hours later, so the decision an hour after that is
  // in the past, too.
  const created = Math.min(first.getTime() - 9 * DAY, now - 2 * DAY);
  const submitted = Math.min(created + DAY + 3 * HOUR, now - 4 * HOUR);
  // Without UTC a time zone west of it would name the month before.
  const name = first.toLocaleString('en-GB', { month: 'long', year: 'numeric', timeZone: 'UTC' });
  const row = world.add('visit-plans', {
    name,
    approval_status_id: plan[state],
    start_date: date(first),
    end_date: date(last),
    month: first.getUTCMonth() + 1,
    year: first.getUTCFullYear(),
    notes:
      state === 'draft'
        ? null
        : random.pick(['Focus on the new facade paints.', 'Two days of training in week 3.', null]),
    request_approval: 0,
    recall_approval: 0,
    owner_id: user.id,
    created_at: stamp(created),
    updated_at: stamp(state === 'draft' ? created : submitted + (state === 'inApproval' ? 0 : HOUR)),
  });
  // Visits need the plan row, and the figures need the visits, hence a row that is completed
  // afterwards.
  const visits = addPlanVisits(world, row, options, state !== 'approved');
  Object.assign(row, figures(customers, visits));
  // A draft has not been submitted and so has no approval steps.
  if (state === 'draft') return;
  const step = { record: row, model: 'VisitPlan', at: submitted };
  addApproval(world, { ...step, order: 0, status: SUBMITTED, by: user.id });
  const status = { inApproval: PENDING, approved: APPROVED, rejected: REJECTED }[state];
  const comment =
    state === 'rejected' ? 'Please plan the Gold dealers twice and leave the 15th free for the sales meeting.' : '';
  addApproval(world, { ...step, order: 1, status, by: Number(user['manager_id']), comment });
}

/** Region by region and route by route, first every customer once, then those that want more visits. */
function addPlanVisits(
  world: World,
  row: Stored,
  { user: owner, customers, random }: PlanOptions,
  draft: boolean,
): Stored[] {
  const target = ({ account }: Customer) => Number(account['engagement_target']);
  const byRoute = customers.filter(customer => target(customer) > 0).sort((a, b) => (routeOf(a) < routeOf(b) ? -1 : 1));
  // A customer appears once in each pass up to the target: targets A = 1 and B = 3 give A, B, B,
  // B. Targets above six count as six here, and customers with a target of zero are absent.
  const round = [1, 2, 3, 4, 5, 6].flatMap(wanted => byRoute.filter(customer => target(customer) >= wanted));
  const visits: Stored[] = [];
  // About one working day in twenty stays empty, but never today.
  const days = workingDays(world, row).filter(day => random.chance(0.95) || day === world.day().getTime());
  days.forEach((day, at) => {
    const isToday = day === world.day().getTime();
    // Spreads what is left over the days that are left: 50 visits on 20 days make 3, while 200
    // would make 10 and are held to 6.
    const fair = Math.min(MOST_VISITS_A_DAY, Math.ceil(round.length / (days.length - at)));
    // Nobody twice a day, and enough to do today even when the month's round is over.
    const next = [...new Set(isToday ? [...round, ...byRoute] : round)];
    next.slice(0, isToday ? Math.max(fair, VISITS_TODAY) : fair).forEach((customer, order) => {
      // Removes just one occurrence, so further wanted visits remain for later days. A customer no
      // longer in the round is an extra visit for today.
      if (round.includes(customer)) round.splice(round.indexOf(customer), 1);
      visits.push(addVisit(world, { customer, owner, day, order, plan: row, draft, random }));
    });
  });
  return visits;
}

function workingDays(world: World, row: Stored): number[] {
  const [first, last] = [row['start_date'], row['end_date']].map(day => Date.parse(String(day)));
  // Both ends count, so the 1st to the 14th gives 13 + 1 days.
  return Array.from({ length: (last! - first!) / DAY + 1 }, (_, at) => first! + at * DAY).filter(day =>
    world.isWorkingDay(day),
  );
}

const routeOf = ({ account }: Customer) => `${account['region_of_sales_id']} ${account['route']}`;

function figures(customers: Customer[], visits: Stored[]) {
  const planned = new Map<unknown, number>();
  for (const { account_id } of visits) planned.set(account_id, (planned.get(account_id) ?? 0) + 1);
  const accounts = customers.map(({ account }) => account);
  const target = (account: Stored) => Number(account['engagement_target']);
  const wanted = accounts.reduce((sum, account) => sum + target(account), 0);
  // Planned visits count only up to the target of each account: three visits at a target of two
  // add two here but three to the total. Days are counted by their first visit, the one with sort
  // order 0.
  return {
    number_total_visits: visits.length,
    number_planned_visits: accounts.reduce(
      (sum, account) => sum + Math.min(target(account), planned.get(account.id) ?? 0),
      0,
    ),
    number_engagement_strategy_visits: wanted,
    number_engagement_target_visits: wanted,
    number_accounts: accounts.length,
    number_planned_accounts: planned.size,
    number_unplanned_accounts: accounts.length - planned.size,
    number_fully_planned_accounts: accounts.filter(
      account => target(account) > 0 && (planned.get(account.id) ?? 0) >= target(account),
    ).length,
    number_prospect_accounts: accounts.filter(account => account['is_prospect'] === 1).length,
    number_prospect_visits: 0,
    total_days_planned: visits.filter(visit => visit['sort_order'] === 0).length,
  };
}

export function addTemplates(world: World, user: Stored, customers: Customer[], random: Random): void {
  for (const name of ['City round', 'Outer round']) {
    const stores = random.sample(customers, 14).map(({ account }) => account.id);
    // Each weekday takes the next three stores, so 14 stores fill four days and leave two for the
    // fifth. The weekend keeps its entries with empty lists.
    const details = [1, 2, 3, 4, 5, 6, 7].map(weekday => ({
      weekday,
      account_ids: weekday > 5 ? [] : stores.slice((weekday - 1) * 3, weekday * 3),
    }));
    world.add('visit-plan-templates', { name, details, owner_id: user.id });
  }
}
