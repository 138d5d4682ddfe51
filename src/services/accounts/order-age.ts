import dayjs from 'dayjs';
import type { EntityManager } from 'typeorm';
import { DATETIME_FORMAT, localToUtc, utcToday } from '../../core/dates';

/** Customers of this kind place no orders that the lists would wait for. */
export const TYPE_WITHOUT_ORDERS = 90003;

/** The latest UTC time of an order that is that many days old: days count from the device's midnight. */
export const lastOrderTime = (days: number): string =>
  localToUtc(dayjs(utcToday()).subtract(days, 'day').format(DATETIME_FORMAT));

/** Customers whose latest order is at least that many days old; cancelled and deleted orders do not count. */
export const findAccountsByOrderAge = (manager: EntityManager, days: number): Promise<{ id: number }[]> =>
  manager.query(
    `SELECT DISTINCT id FROM accounts account
     WHERE type_id != ? AND is_prospect = 0 AND
       (SELECT MAX(COALESCE(submitted_at, created_at)) FROM direct_orders
        WHERE account_id = account.id AND deleted_at IS NULL AND sent_cancellation_at IS NULL) <= ?`,
    [TYPE_WITHOUT_ORDERS, lastOrderTime(days)],
  );
