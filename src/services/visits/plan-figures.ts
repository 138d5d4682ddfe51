interface TargetAccount {
  id: number | null;
  /** Visits a month that the account should get. */
  engagement_target: number | null;
}

type AccountVisit = { account_id: number | null };

function countByAccount(visits: readonly AccountVisit[]): (account: TargetAccount) => number {
  const counts = new Map<number | null, number>();
  for (const { account_id } of visits) counts.set(account_id, (counts.get(account_id) ?? 0) + 1);
  return ({ id }) => counts.get(id) ?? 0;
}

/** Visits that serve the accounts' targets; those beyond a target do not count. */
export function countTargetVisits(accounts: readonly TargetAccount[], visits: readonly AccountVisit[]): number {
  const visitsOf = countByAccount(visits);
  return accounts.reduce((sum, account) => sum + Math.min(visitsOf(account), account.engagement_target ?? 0), 0);
}

/** Accounts that get fewer visits than their target. An empty plan has none yet. */
export function countAccountsBelowTarget(accounts: readonly TargetAccount[], visits: readonly AccountVisit[]): number {
  const visitsOf = countByAccount(visits);
  return visits.length ? accounts.filter(account => visitsOf(account) < (account.engagement_target ?? 0)).length : 0;
}

interface CompletedVisit {
  checkin_datetime: string | null;
  calendar_event_original_start: string | null;
}

/** The visit took place on the day for which it was first planned. */
export const isOnPlannedDay = ({ checkin_datetime: done, calendar_event_original_start: planned }: CompletedVisit) =>
  !!done && !!planned && done.slice(0, 10) === planned.slice(0, 10);
