import type { LeftJoinSpec } from '../../data/sql/rule-query';

/** The record that a column names by its server id. */
export const related = (table: string, alias: string, column: string): LeftJoinSpec => ({
  table,
  alias,
  property: 'id',
  joinProperty: column,
});

export const stdList = (alias: string, column: string): LeftJoinSpec => related('std_list_items', alias, column);

export const user = (alias: string, column: string): LeftJoinSpec => related('users', alias, column);

export const liveAccount = (column = 'account_id'): LeftJoinSpec => ({
  ...related('accounts', 'account', column),
  onExtraQuery: 'account.deleted_at IS NULL',
});

/** `column` holds the account's server id: `id` in queries on accounts, `account_id` elsewhere. */
export const mainContact = (column = 'account_id'): LeftJoinSpec => ({
  table: 'contacts',
  alias: 'contact',
  property: 'account_id',
  joinProperty: column,
  onExtraQuery: 'contact.deleted_at IS NULL AND contact.account_main_contact = 1',
});

export const mainAddress = (column = 'account_id'): LeftJoinSpec => ({
  table: 'addresses',
  alias: 'address',
  property: 'account_id',
  joinProperty: column,
  onExtraQuery: 'address.deleted_at IS NULL AND address.main_address = 1',
});

/** The time of a visit. */
export const calendarEvent: LeftJoinSpec = {
  table: 'calendar_events',
  alias: 'calendar_event',
  property: 'eventable_uuid',
  joinProperty: 'uuid',
};

/** Of each joined record only what the screens show. */
export const accountJoins: LeftJoinSpec[] = [
  stdList('account_type', 'type_id'),
  stdList('status', 'status_id'),
  stdList('subtype', 'sub_type_id'),
  stdList('approval_status', 'approval_status_id'),
  stdList('primary_vh_brand', 'primary_vh_brand_id'),
  stdList('industry', 'industry_id'),
  stdList('visit_frequency', 'visit_frequency_id'),
].map(join => ({ ...join, columns: ['value'] }));

/** What store screens show beside a store's own columns. */
export const storeJoins: LeftJoinSpec[] = [
  { ...mainAddress('id'), columns: ['uuid', 'id', 'address', 'lat', 'lon', 'cn_lat', 'cn_lon'] },
  { ...mainContact('id'), columns: ['full_name', 'phone'] },
  { ...stdList('account_type', 'store_type_id'), columns: ['i18n_key'] },
  { ...stdList('status', 'status_id'), columns: ['i18n_key'] },
];

export const contactJoins: LeftJoinSpec[] = [
  { ...related('accounts', 'account', 'account_id'), columns: ['name'] },
  ...['status', 'smu', 'language', 'management_level', 'role'].map(alias => ({
    ...stdList(alias, `${alias}_id`),
    columns: ['value'],
  })),
  ...['owner', 'created_by', 'modified_by'].map(alias => ({ ...user(alias, `${alias}_id`), columns: ['fullname'] })),
];
