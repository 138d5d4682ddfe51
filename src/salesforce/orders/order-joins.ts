/*
 * Names the related rows that are read along with an order and with its lines, and the type an
 * order has once they are joined. The editor casts what it reads to that type, so a column added
 * to the type must be added to the joins as well.
 */
import type { Account, Address, Contact, User } from '../../data/entities/accounts';
import type { DirectOrder } from '../../data/entities/orders';
import type { StandardListItem } from '../../data/entities/system';
import type { LeftJoinSpec } from '../../data/sql/rule-query';
import { mainContact, related, stdList, user } from '../../services/common/joins';
import type { WithJoined } from '../../services/common/joined-columns';
import { PRODUCT_COLUMNS } from './order-lines';

/**
 * Joined<'account', Account, 'name'> stands for the column account_name.
 */
type Joined<Alias extends string, Record, Column extends keyof Record> = WithJoined<
  object,
  Alias,
  Pick<Record, Column>
>;

/** An order as its page shows it. */
export type OrderDetail = DirectOrder &
  Joined<'account', Account, 'name' | 'sap_id' | 'credit_limit' | 'amount_credit_status'> &
  Joined<'account_contact', Contact, 'full_name'> &
  Joined<'account_owner', User, 'fullname'> &
  Joined<'currency' | 'status', StandardListItem, 'i18n_key'> &
  Joined<'ship_to', Address, 'address'>;

/**
 * The owner and the currency are joined on columns of account, so that join comes before them. The
 * contact's extra condition is plain SQL that spells out the alias: rename both together.
 */
export const orderJoins: LeftJoinSpec[] = [
  {
    ...related('accounts', 'account', 'account_id'),
    columns: ['name', 'sap_id', 'credit_limit', 'amount_credit_status'],
  },
  {
    ...mainContact(),
    alias: 'account_contact',
    onExtraQuery: 'account_contact.deleted_at IS NULL AND account_contact.account_main_contact = 1',
    columns: ['full_name'],
  },
  { ...user('account_owner', 'account.owner_id'), columns: ['fullname'] },
  { ...stdList('currency', 'account.currency_id'), columns: ['i18n_key'] },
  { ...stdList('status', 'status_id'), columns: ['i18n_key'] },
  { ...related('addresses', 'ship_to', 'delivery_address_id'), columns: ['address'] },
];

/**
 * As these are left joins, a line without a colour is still read.
 */
export const lineJoins: LeftJoinSpec[] = [
  { ...related('products', 'product', 'product_id'), columns: [...PRODUCT_COLUMNS] },
  { ...related('product_colors', 'color', 'product_color_id'), columns: ['name'] },
];
