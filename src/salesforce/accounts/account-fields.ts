/*
 * Describes the fields of an account for a card as plain data: each entry pairs a label key with
 * the column that holds the value and, except for the address, with the permission for that
 * column.
 */
import type { Account } from '../../data/entities/accounts';
import type { StandardListItem } from '../../data/entities/system';
import type { WithJoined } from '../../services/common/joined-columns';
import type { ShownField } from '../../ui/card/field-card.component';

/**
 * An account with the keys of three joined list items, which gives it columns such as
 * `store_type_i18n_key`.
 */
export type AccountDetail = WithJoined<
  Account,
  'ocfaccounttype3' | 'store_type' | 'currency',
  Pick<StandardListItem, 'i18n_key'>
>;

/**
 * `sap_id` gives "read_accounts_field_sap_id". As only columns of Account are accepted, a misspelt
 * one does not compile.
 */
const ofField = (column: keyof Account): string => `read_accounts_field_${column}`;

/**
 * Where the value comes from a join, the permission still names the account's own column:
 * `store_type_i18n_key` is shown under the permission for `store_type_id`. Entries with `isKey`
 * hold a key instead of text to show.
 */
export const generalFields: ShownField<AccountDetail>[] = [
  { label: 'accountDetail.name', value: 'name', permission: ofField('name') },
  {
    label: 'accountDetail.ocftype3',
    value: 'ocfaccounttype3_i18n_key',
    isKey: true,
    permission: ofField('ocf_account_type_3_id'),
  },
  { label: 'accountDetail.sapId', value: 'sap_id', permission: ofField('sap_id') },
  {
    label: 'accountDetail.storeType',
    value: 'store_type_i18n_key',
    isKey: true,
    permission: ofField('store_type_id'),
  },
  { label: 'accountDetail.generalPhone', value: 'general_phone', permission: ofField('general_phone') },
  { label: 'accountDetail.generalEmail', value: 'general_email', permission: ofField('general_email') },
  { label: 'accountDetail.address', value: 'primary_address' },
  {
    label: 'accountDetail.searchterm',
    value: 'searchterm',
    permission: ofField('searchterm'),
    emptyText: 'common.na',
  },
  { label: 'accountDetail.creditLimit', value: 'credit_limit', permission: ofField('credit_limit') },
  { label: 'accountDetail.creditStatus', value: 'amount_credit_status', permission: ofField('amount_credit_status') },
  {
    label: 'accountDetail.route',
    value: 'route',
    isKey: true,
    permission: ofField('route'),
    emptyText: 'common.na',
  },
];
