import { ApprovalStatus } from './approval-codes.ts';
import type { Row } from './demo/types.ts';
import type { Records } from './records.ts';
import type { Viewer } from './resources.ts';

const VISIT_COMPLETED = 350003;

/** Figures of this month for the user and everybody below him. */
export function visitPlanDashboard({ store, clock }: Records, { team }: Viewer): object[] {
  const today = clock.now().slice(0, 10);
  const month = today.slice(0, 7);
  const done = store
    .rows('visits', `deleted_at IS NULL AND ${store.column('visits', 'status_id', true)} = ?`, VISIT_COMPLETED)
    .filter(visit => String(visit['checkout_datetime']).startsWith(month));
  const plans = store.rows('visit-plans', 'deleted_at IS NULL').filter(plan => isCurrent(plan, today));
  const accounts = store.rows('accounts', 'deleted_at IS NULL');
  return team.map(user => {
    const own = done.filter(visit => visit.owner_id === user);
    const visited = new Set(own.map(visit => visit['account_id']));
    const plan = plans.find(candidate => candidate.owner_id === user) ?? null;
    return {
      user_id: user,
      number_completed_visits_month: own.length,
      number_completed_visits_today: own.filter(visit => String(visit['checkout_datetime']).startsWith(today)).length,
      number_completed_prospect_visits_month: 0,
      number_completed_visits_month_with_engagement_strategy: own.length,
      number_completed_visits_current_visit_plan: own.filter(visit => visit['visit_plan_id'] === plan?.id).length,
      number_unvisited_accounts: accounts.filter(({ id, owner_id }) => owner_id === user && !visited.has(id)).length,
      current_visit_plan: plan,
    };
  });
}

function isCurrent(plan: Row, today: string): boolean {
  const [start, end] = [plan['start_date'], plan['end_date']].map(date => String(date).slice(0, 10));
  return plan['approval_status_id'] === ApprovalStatus.approved && start! <= today && today <= end!;
}
