/*
 * Tells how long ago an account last ordered and how pressing that is. lastOrder() turns a UTC
 * time into a local day and a number of days, which orderWarning() then grades.
 */
import dayjs from 'dayjs';
import { parseUtc } from '../../core/dates';

export interface LastOrder {
  /** "YYYY-MM-DD" on the device, or the key of "Never". */
  last_order_date: string;
  days_since_last_order: number | null;
}

export type OrderWarning = 'late' | 'overdue' | null;

const LATE_AFTER = 7;
const OVERDUE_AFTER = 28;

export function lastOrder(submittedAt: string | undefined): LastOrder {
  if (!submittedAt) return { last_order_date: 'accountList.never', days_since_last_order: null };
  const time = parseUtc(submittedAt).local();
  // Only full days count: 7 days and 23 hours give 7.
  return { last_order_date: time.format('YYYY-MM-DD'), days_since_last_order: dayjs().diff(time, 'day') };
}

export function orderWarning({ days_since_last_order: days }: LastOrder): OrderWarning {
  // No order at all counts as overdue. Both limits are exclusive: 7 days give no warning, 8 and 28
  // are late, 29 is overdue.
  if (days === null || days > OVERDUE_AFTER) return 'overdue';
  return days > LATE_AFTER ? 'late' : null;
}
