/*
 * Counts accounts, planned visits and visit targets with SQL on the local tables, for one owner or
 * several at once. Deleted rows are left out throughout. Accounts without a visit in the plan
 * don't appear in findPlannedAccounts, because of its inner join; countUnplannedAccounts counts
 * those instead.
 */
import type { EntityManager } from 'typeorm';

interface PlannedAccount {
  is_prospect: number | null;
  engagement_target: number | null;
  visits: number;
}

/** The owner's accounts that the plan visits, with the number of their visits. */
export const findPlannedAccounts = (
  manager: EntityManager,
  planUuid: string,
  ownerId: number,
): Promise<PlannedAccount[]> =>
  manager.query(
    `SELECT account.is_prospect, account.engagement_target, COUNT(*) AS visits
     FROM visits visit INNER JOIN accounts account ON account.id = visit.account_id
     WHERE visit.visit_plan_uuid = ? AND visit.deleted_at IS NULL AND account.owner_id = ? AND account.deleted_at IS NULL
     GROUP BY account.id`,
    [planUuid, ownerId],
  );

/**
 * With a target of 4, four visits are enough and three aren't. A target of null or 0 is never
 * fully planned, nor is a prospect or an account where is_prospect is null.
 */
export const isFullyPlanned = ({ is_prospect, engagement_target, visits }: PlannedAccount): boolean =>
  is_prospect === 0 && (engagement_target ?? 0) > 0 && visits >= engagement_target!;

export async function countUnplannedAccounts(
  manager: EntityManager,
  planUuid: string,
  ownerId: number | null,
): Promise<number> {
  // The check on account_id inside the subquery is needed: a single null there would make NOT IN
  // true for no account, and the total 0. An owner of null matches no account either, so the total
  // is 0 as well.
  const [{ total }] = await manager.query(
    `SELECT COUNT(*) AS total FROM accounts WHERE owner_id = ? AND deleted_at IS NULL AND id NOT IN
       (SELECT account_id FROM visits WHERE visit_plan_uuid = ? AND deleted_at IS NULL AND account_id IS NOT NULL)`,
    [ownerId, planUuid],
  );
  return total;
}

export interface OwnerTargets {
  prospects: number;
  target: number;
}

export async function sumEngagementTargets(manager: EntityManager, ownerId: number | undefined): Promise<number> {
  // SUM over no rows is null in SQL, so COALESCE turns an owner without accounts into 0.
  const [{ total }] = await manager.query(
    'SELECT COALESCE(SUM(engagement_target), 0) AS total FROM accounts WHERE owner_id = ? AND deleted_at IS NULL',
    [ownerId],
  );
  return total;
}

/** By owner: his prospects, and how many visits his accounts ask for in a month. */
export async function readTargetsByOwner(
  manager: EntityManager,
  ownerIds: number[],
): Promise<Map<number, OwnerTargets>> {
  // The ids travel as one JSON parameter, so the statement stays the same for any number of
  // owners. MAX with two arguments works per row and lifts a negative target to 0, while SUM skips
  // null: targets of 4, null and -1 add up to 4.
  const rows: (OwnerTargets & { owner_id: number })[] = await manager.query(
    `SELECT owner_id, COALESCE(SUM(is_prospect = 1), 0) AS prospects, COALESCE(SUM(MAX(engagement_target, 0)), 0) AS target
     FROM accounts WHERE owner_id IN (SELECT value FROM json_each(?)) AND deleted_at IS NULL GROUP BY owner_id`,
    [JSON.stringify(ownerIds)],
  );
  // An owner without live accounts has no row and so no entry in the map; callers have to expect
  // undefined for him.
  return new Map(rows.map(({ owner_id, ...targets }) => [owner_id, targets]));
}
