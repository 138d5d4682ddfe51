/*
 * Fills the demo world with customer visits, each with one calendar event and its attendees.
 * addVisit is the centre: it derives times from the day and the place in the day, lets statusAt
 * compare them with the world's clock, and stores the visit row, whose id the event and attendee
 * rows then refer to. addFreeVisits and addCampaignVisits choose customer, owner and day, and call
 * it for each visit. Both read rows already in the world, such as users, projects, campaigns and
 * earlier visits, so those must be added first.
 */
import type { Customer } from './accounts.ts';
import type { Random } from './random.ts';
import { itemId, itemIds } from './std-lists.ts';
import type { Team } from './users.ts';
import { date, DAY, HOUR, modelType, MORNING, stamp, type Stored, type World } from './world.ts';

export const PLANNED = 350001;
export const IN_PROGRESS = 350002;
export const COMPLETED = 350003;
export const CANCELED = 350004;
export const DRAFT = 350006;

const [TARGET_PLANNED, TARGET_COMPLETED] = [6200004, 6200005];
const [OPTIONAL, REQUIRED, ORGANIZER] = [2700001, 2700002, 2700003];

export interface VisitPlan {
  customer: Customer;
  owner: Stored;
  /** Midnight of the day. */
  day: number;
  /** Place in the day, from 0. */
  order: number;
  /**
   * Gives the visit its plan id and uuid, and makes addEvent use a whole day or a fixed hour in
   * place of the visit's own times.
   */
  plan?: Stored;
  /**
   * Skips statusAt, so a draft is never checked in, whatever its day.
   */
  draft?: boolean;
  project?: Stored;
  campaign?: Stored;
  random: Random;
}

export function addVisit(world: World, options: VisitPlan): Stored {
  const { customer, owner, day, order, plan, draft, project, campaign, random } = options;
  const { account, address } = customer;
  // Starts lie 1.4 hours apart with up to 0.4 hours of shift. A 60-minute visit at the latest
  // shift ends 1.4 hours into its slot, just as the next slot opens, so visits with successive
  // orders don't overlap. Raising the shift or the length alone breaks that.
  const start = day + (MORNING[world.edition] + order * 1.4 + random.next() * 0.4) * HOUR;
  const end = start + random.int(20, 60) * 60_000;
  const status = draft ? DRAFT : statusAt(world, options, start, end);
  const checkedIn = status === COMPLETED || status === IN_PROGRESS;
  // Null without a check-in, otherwise a point near the address as text with six decimals. Each
  // call draws again, so check-out gets its own point.
  const here = (value: unknown) => (checkedIn ? random.near(Number(value), 0.0003).toFixed(6) : null);
  // The cap of one hour ago matters for days ahead: a visit in 20 days, less 12 days, would
  // otherwise be created 8 days from now.
  const created_at = stamp(Math.min(day - random.int(2, 12) * DAY, world.now.getTime() - HOUR));
  // Missing links differ by column: no project gives 0, no campaign or plan gives null. report is
  // spread first, so a column named here would win over it. updated_at never passes the world's
  // clock.
  const visit = world.add('visits', {
    ...report,
    project_id: project?.id ?? 0,
    primary_campaign_id: campaign?.id ?? null,
    account_id: account.id,
    status_id: status,
    checkin_datetime: checkedIn ? stamp(start) : null,
    checkin_latitude: here(address['lat']),
    checkin_longitude: here(address['lon']),
    checkout_datetime: status === COMPLETED ? stamp(end) : null,
    checkout_latitude: status === COMPLETED ? here(address['lat']) : null,
    checkout_longitude: status === COMPLETED ? here(address['lon']) : null,
    visit_notes: status === COMPLETED && random.chance(0.6) ? random.pick(notes) : '',
    location: address['address'],
    activity_type_ids: random.sample(itemIds('SelectionVisitActivityTypes').slice(0, 12), random.int(1, 3)),
    sales_done_in_visit: status === COMPLETED && random.chance(0.3) ? 1 : 0,
    visit_plan_id: plan?.id ?? null,
    visit_plan_uuid: plan?.uuid ?? null,
    sort_order: order,
    distance_check_disabled: checkedIn && random.chance(0.04) ? 1 : 0,
    rejection_reason_id: status === CANCELED ? random.pick(itemIds('SelectionVisitRejectionReason')) : null,
    checked_out_automatically: 0,
    owner_id: owner.id,
    created_at,
    updated_at: checkedIn ? stamp(Math.min(end, world.now.getTime())) : created_at,
  });
  addEvent(world, visit, { options, start, end });
  addAttendees(world, visit, customer, random);
  return visit;
}

/** Columns that the devices keep but don't use. */
const report = {
  subject_id: null,
  external_id: null,
  activity_type_id: 0,
  pre_visit_checks: '',
  develop_the_relationship: 0,
  validate_need: 0,
  potential_needs: '',
  actions_description: '',
  for_who: '',
  actions_plan: '',
  make_proposal: 0,
  solve_problem: 0,
  problem_description: '',
  solution_plan: '',
  information_and_actions: '',
  objective_achieved_state_id: 0,
  objective_achieved_comments: '',
  recurring_visit_id: 0,
  is_o365: 0,
  sync_to_o365: 0,
};

const notes = [
  'Shelf is tidy, topped up the colour cards.',
  'Asked for a better price on 15 L cans.',
  'Competitor offers free delivery until the end of the month.',
  'Owner was away, spoke with the shop assistant.',
  'Tinting machine needs cleaning, service has been called.',
  'Will order after the holidays.',
  'Wants training for two new employees.',
  'Window display agreed for next month.',
  'Satisfied with the last delivery.',
  'Customer returned two dented cans, credit note requested.',
];

/**
 * Today is recognised by exact milliseconds, so day must be the same midnight that world.day()
 * gives. That case returns before the cancel draw: today's visits are never canceled here, and
 * only order 0 can be completed.
 */
function statusAt(world: World, { day, order, random }: VisitPlan, start: number, end: number): number {
  const now = world.now.getTime();
  // Most of today's work is left at any hour.
  if (day === world.day().getTime()) return order === 0 && end < now ? COMPLETED : PLANNED;
  if (random.chance(0.05)) return CANCELED;
  // A visit that ended over a day ago has a 5% chance to stay planned; one that ended 10 hours ago
  // is always completed at this step.
  if (end < now) return now - end > DAY && random.chance(0.05) ? PLANNED : COMPLETED;
  return start < now ? IN_PROGRESS : PLANNED;
}

function addEvent(
  world: World,
  visit: Stored,
  { options, start, end }: { options: VisitPlan; start: number; end: number },
): void {
  const { customer, day, plan } = options;
  const allDay = world.edition === 'sfa' && !!plan;
  const quarter = HOUR / 4;
  // Visits without a plan are widened to whole quarters: 9:10 to 9:50 becomes 9:00 to 10:00.
  // Planned ones get the full day in sfa and 12:00 to 13:00 elsewhere, whatever start and end were
  // drawn.
  const times = allDay
    ? [day, day + DAY]
    : plan
      ? [day + 12 * HOUR, day + 13 * HOUR]
      : [Math.floor(start / quarter) * quarter, Math.ceil(end / quarter) * quarter];
  const [from, to] = times.map(stamp);
  world.add('calendar-events', {
    eventable_type: modelType('Visit'),
    eventable_id: visit.id,
    eventable_uuid: visit.uuid,
    start: from,
    end: to,
    original_start: from,
    original_end: to,
    type: null,
    legacy_free_busy_status: 'Busy',
    subject: customer.account['name'],
    body: '',
    location: visit['location'],
    is_all_day_event: allDay ? 1 : 0,
    is_cancelled: visit['status_id'] === CANCELED ? 1 : 0,
    is_meeting_request_sent: 0,
    organizer: null,
    send_invitations_mode: null,
    sensitivity: 'Normal',
    owner_id: visit.owner_id,
    created_at: visit.created_at,
    updated_at: visit.created_at,
  });
}

function addAttendees(world: World, visit: Stored, { contacts }: Customer, random: Random): void {
  const add = (model: 'User' | 'Contact', id: number, attendee_type_id: number) =>
    world.add('attendees', {
      targetable_id: visit.id,
      targetable_uuid: visit.uuid,
      targetable_type: modelType('Visit'),
      attendable_id: id,
      attendable_type: modelType(model),
      attendee_type_id,
      owner_id: visit.owner_id,
      created_at: visit.created_at,
      updated_at: visit.created_at,
    });
  add('User', visit.owner_id!, ORGANIZER!);
  if (contacts.length && random.chance(0.5)) add('Contact', contacts[0]!.id, REQUIRED!);
  if (random.chance(0.08)) {
    // Leaves out the owner, who already attends as organizer; the pick needs at least one other
    // user in the world.
    const others = world.rows('users').filter(({ id }) => id !== visit.owner_id);
    add('User', random.pick(others).id, OPTIONAL!);
  }
}

/** Appointments outside the month plans. */
export function addFreeVisits(world: World, customers: Customer[], { sellers }: Team): void {
  const random = world.random('appointments');
  const perDay = world.edition === 'crm' ? 1.6 : 0.2;
  const projects = world.rows('projects');
  const today = world.day().getTime();
  const isToday = ({ start }: Record<string, unknown>) => String(start).startsWith(date(today));
  // A planned visit's row holds no day of its own, so today's visits are found through the start
  // of their calendar events.
  const visitsToday = new Set(
    world
      .rows('calendar-events')
      .filter(isToday)
      .map(event => event['eventable_id']),
  );
  const busy = new Set(
    world
      .rows('visits')
      .filter(({ id }) => visitsToday.has(id))
      .map(visit => visit['account_id']),
  );
  for (const { user: owner } of sellers) {
    const own = customers.filter(({ account }) => account.owner_id === owner.id);
    const last = world.day(21).getTime();
    for (let day = world.month(-1).getTime(); day <= last; day += DAY) {
      if (!world.isWorkingDay(day)) continue;
      // The random fraction turns the average into whole visits: 1.6 gives 2 when next() is 0.4 or
      // more, else 1; 0.2 gives 1 from 0.8 up, else 0.
      const count = Math.floor(perDay + random.next());
      // Only today avoids customers who already have a visit; busy was gathered once, before the
      // loop, and covers today alone.
      const free = day === today ? own.filter(({ account }) => !busy.has(account.id)) : own;
      for (let order = 0; order < count; order++) {
        const project = projects.length && random.chance(0.1) ? random.pick(projects) : undefined;
        // Gives orders 1 and 3, never 0, so statusAt leaves all of today's free visits planned.
        addVisit(world, { customer: random.pick(free), owner, day, order: order * 2 + 1, project, random });
      }
    }
  }
}

/** Customers of a running campaign whose visit for it is planned or done. */
export function addCampaignVisits(world: World, customers: Customer[]): void {
  const random = world.random('campaign visits');
  const users = new Map(world.rows('users').map(user => [user.id, user]));
  const running = new Map(
    world
      .rows('campaigns')
      .filter(campaign => campaign['status_id'] === itemId('SelectionCampaignStatus', 'Active'))
      .map(campaign => [campaign.id, campaign]),
  );
  const byAccount = new Map(customers.map(customer => [customer.account.id, customer]));
  for (const target of world.rows('campaign-targets')) {
    const campaign = running.get(Number(target['campaign_id']));
    const planned = target['status_id'] === TARGET_PLANNED;
    if (!campaign || (!planned && target['status_id'] !== TARGET_COMPLETED)) continue;
    // The target is looked up by account id, so customers must include every account that a
    // running campaign targets with one of these two statuses.
    const customer = byAccount.get(Number(target['targetable_id']))!;
    let day = world.day(planned ? random.int(1, 20) : -random.int(1, 14)).getTime();
    // Moves further away from today, so the day of a planned target stays ahead and that of a
    // completed one stays in the past.
    while (!world.isWorkingDay(day)) day += planned ? DAY : -DAY;
    const owner = users.get(customer.account.owner_id!)!;
    addVisit(world, { customer, owner, day, order: random.int(0, 4), campaign, random });
  }
}
