/*
 * Works out one object of visit figures for each member of the viewer's team. Visits, plans and
 * accounts are read once and then filtered in memory per user. Days and months are compared as
 * text, which works because they are written with the year first.
 */
import { ApprovalStatus } from './approval-codes.ts';
import type { Row } from './demo/types.ts';
import type { Records } from './records.ts';
import type { Viewer } from './resources.ts';

const VISIT_COMPLETED = 350003;

/** Figures of this month for the user and everybody below him. */
export function visitPlanDashboard({ store, clock }: Records, { team }: Viewer): object[] {
  // The clock gives UTC text, so the day and the month change at midnight UTC, not at the user's
  // midnight.
  const today = clock.now().slice(0, 10);
  const month = today.slice(0, 7);
  const done = store
    .rows('visits', `deleted_at IS NULL AND ${store.column('visits', 'status_id', true)} = ?`, VISIT_COMPLETED)
    .filter(visit => String(visit['checkout_datetime']).startsWith(month));
  const plans = store.rows('visit-plans', 'deleted_at IS NULL').filter(plan => isCurrent(plan, today));
  const accounts = store.rows('accounts', 'deleted_at IS NULL');
  return team.map(user => {
    const own = done.filter(visit => visit.owner_id === user);
    const visits = new Map<unknown, number>();
    for (const { account_id } of own) visits.set(account_id, (visits.get(account_id) ?? 0) + 1);
    const customers = accounts.filter(({ owner_id }) => owner_id === user);
    // Goes through the accounts the user owns. A visit to somebody else's account therefore counts
    // in the totals of completed visits, but not in these sums.
    const sum = (figure: (account: Row, visits: number) => number) =>
      customers.reduce((total, account) => total + figure(account, visits.get(account.id) ?? 0), 0);
    // The first current plan counts if there are several; without one, the number of visits for
    // the plan is 0.
    const plan = plans.find(candidate => candidate.owner_id === user) ?? null;
    // For the engagement figure, a target of 2 with 5 visits adds 2, a target of 4 with 1 visit
    // adds 1, and a target of 0 adds nothing.
    return {
      user_id: user,
      number_completed_visits_month: own.length,
      number_completed_visits_today: own.filter(visit => String(visit['checkout_datetime']).startsWith(today)).length,
      number_completed_prospect_visits_month: sum((account, count) => (account['is_prospect'] ? count : 0)),
      // Nobody gets nearer to his target by calling on one customer again and again.
      number_completed_visits_month_with_engagement_strategy: sum((account, count) =>
        Math.min(Number(account['engagement_target'] ?? 0), count),
      ),
      number_completed_visits_current_visit_plan: own.filter(visit => plan && visit['visit_plan_id'] === plan.id)
        .length,
      number_unvisited_accounts: sum((_, count) => (count ? 0 : 1)),
      current_visit_plan: plan,
    };
  });
}

/**
 * The first and the last day both belong to the plan. A missing date turns into a word that sorts
 * after digits: without a start the plan is never current, without an end it has no last day.
 */
function isCurrent(plan: Row, today: string): boolean {
  const [start, end] = [plan['start_date'], plan['end_date']].map(date => String(date).slice(0, 10));
  return plan['approval_status_id'] === ApprovalStatus.approved && start! <= today && today <= end!;
}
