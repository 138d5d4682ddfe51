import dayjs from 'dayjs';
import type { EntityManager } from 'typeorm';
import { DATETIME_FORMAT, localToUtc, utcToday } from '../../core/dates';

/** Customers of this kind place no orders that the lists would wait for. */
const TYPE_WITHOUT_ORDERS = 90003;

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

/** Customers without an order, or with one that the server has not seen yet. Only their ids: there may be thousands. */
export const findAccountsWithoutOrders = (manager: EntityManager): Promise<{ id: number }[]> =>
  manager.query(
    `SELECT DISTINCT account.id FROM accounts account
     LEFT JOIN direct_orders direct_order ON direct_order.account_id = account.id
     WHERE account.type_id != ? AND account.is_prospect = 0 AND direct_order.id IS NULL`,
    [TYPE_WITHOUT_ORDERS],
  );
