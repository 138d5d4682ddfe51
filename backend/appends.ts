/*
 * Adds attributes to rows that are worked out instead of stored. attachAppends looks up a function
 * for each requested name and writes its result onto the row itself, returning nothing. Functions
 * that need other resources query the store again for each row, so long lists with such names cost
 * many queries.
 */
import type { Row } from './demo/types.ts';
import type { Store } from './store.ts';

type Append = (row: Row, store: Store, resource: string) => unknown;

/**
 * An undefined value is bound as null, and in SQL a comparison with null is never true, so the
 * count is then 0.
 */
const count = (store: Store, resource: string, column: string, value: unknown): number => {
  const condition = `deleted_at IS NULL AND ${store.column(resource, column, true)} = ?`;
  const sql = `SELECT count(*) AS number FROM ${store.table(resource)} WHERE ${condition}`;
  return store.one<{ number: number }>(sql, (value ?? null) as string | number | null)!.number;
};

/**
 * Resources spell these columns in two ways. The caller filters out missing parts, so a last name
 * alone gets no space before it.
 */
const name = (row: Row) => [row['first_name'] ?? row['firstname'], row['last_name'] ?? row['lastname']];
const fullName: Append = row => row['fullname'] ?? row['full_name'] ?? name(row).filter(Boolean).join(' ');
const eventOf = (row: Row, store: Store): Row | undefined =>
  store.rows('calendar-events', `${store.column('calendar-events', 'eventable_uuid', true)} = ?`, row.uuid)[0];

/** Attributes worked out when asked for; a column of the same name goes before. */
const appends: Record<string, Append> = {
  fullname: fullName,
  full_name: fullName,
  timezone: () => 'Europe/Amsterdam',
  number_decoration: () => '1.234,56',
  parent_name: (row, store) => related(store, 'accounts', row['parent_id'])?.['name'],
  // Lines of 2 at 3.50 and 1 at 4 give 11; a missing price or quantity counts as 0.
  value: (row, store) =>
    store
      .rows(
        'direct-order-products',
        `${store.column('direct-order-products', 'direct_order_uuid', true)} = ?`,
        row.uuid,
      )
      .filter(line => !line.deleted_at)
      .reduce((sum, line) => sum + Number(line['price'] ?? 0) * Number(line['quantity'] ?? 0), 0),
  has_attachments: (row, store) => count(store, 'attachments', 'entity_uuid', row.uuid) > 0,
  has_surveys: (row, store) => count(store, 'visit-surveys', 'visit_id', row.id) > 0,
  start_calculated: (row, store) => eventOf(row, store)?.['start'],
  subject_value: (row, store) => eventOf(row, store)?.['subject'],
  is_recurring: () => false,
  start_date_time: row => row['start'],
  end_date_time: row => row['end'],
  in_approval_types: row => row['type_id'] === 570003,
  step_number: row => row['order'],
  links: (row, store) => ({ uri_full: `${store.address}/api/attachments/${row.uuid}` }),
  attachment_link: row => `attachments/${row.uuid}/download`,
};

function related(store: Store, resource: string, id: unknown): Row | undefined {
  // Null has to be caught before the conversion, since Number(null) is 0 and would search for id
  // 0.
  return id == null ? undefined : store.rows(resource, 'id = ?', Number(id))[0];
}

export function attachAppends(store: Store, resource: string, rows: Row[], names: string[]): void {
  for (const row of rows) {
    // A name without a function gives null, so the key is there anyway. Values such as 0 and false
    // count as present and stay.
    for (const name of names) row[name] ??= appends[name]?.(row, store, resource) ?? null;
  }
}
