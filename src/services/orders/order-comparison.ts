import { formatUtc, parseUtc } from '../../core/dates';

type Values = Record<string, unknown>;
type Normalise = (value: unknown) => string;

const decimal: Normalise = value => Number(value).toFixed(3);
const time: Normalise = value => formatUtc(parseUtc(String(value)));

/** The server writes decimals and dates in other forms than the device. */
const forms: Record<string, Normalise> = {
  price: decimal,
  pricing_rule_discount_percentage: decimal,
  user_discount_percentage: decimal,
  total_discount_percentage: decimal,
  requested_delivery_date: time,
};

const NOT_COMPARED = ['table', 'modified_by_id', 'synced_at', 'updated_at'];
const ORDER_FLAGS = ['approval_refusal', 'recall_approval', 'request_approval', 'request_cancellation'];
const LINE_RECORD = ['created_at', 'created_by_id', 'deleted_at', 'owner_id', 'direct_order_id'];

function normalise(name: string, value: unknown): string {
  if (value === null || value === undefined || value === '') return '';
  if (typeof value === 'boolean') return String(Number(value));
  return (forms[name] ?? String)(value);
}

const isEqual =
  (leftOut: string[]) =>
  (local: object, server: object): boolean =>
    Object.entries(local)
      .filter(([name]) => !NOT_COMPARED.includes(name) && !leftOut.includes(name))
      .every(([name, value]) => normalise(name, value) === normalise(name, (server as Values)[name]));

export const isSameOrder = isEqual(ORDER_FLAGS);
export const isSameLine = isEqual(LINE_RECORD);
