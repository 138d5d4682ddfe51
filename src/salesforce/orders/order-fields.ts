/*
 * Describes, as data for a field card, what is shown of an order's account and of its progress in
 * the back office. An entry pairs a label key with a column of the order or with a function that
 * formats one, and may name a permission and a text for an empty value. The account's columns are
 * there because the order is read with its joins.
 */
import type { ShownField } from '../../ui/card/field-card.component';
import { formatAmount } from '../../ui/pipes/amount.pipe';
import type { OrderDetail } from './order-joins';

/**
 * ofHeader('credit_limit') gives 'order_detail_header_credit_limit_tarvik_sfa_app'. The name need
 * not be that of the column: the owner's permission has account_owner_name, its column is
 * account_owner_fullname.
 */
const ofHeader = (name: string): string => `order_detail_header_${name}_tarvik_sfa_app`;
/**
 * Takes the column first and the order later, so one function serves both amounts. Null gives an
 * empty string, while 0 is an amount like any other and is formatted.
 */
const amountOf =
  (name: 'account_credit_limit' | 'account_amount_credit_status') =>
  ({ [name]: value }: OrderDetail): string =>
    value === null ? '' : formatAmount(value);

/** What the order's page tells of the account. */
export const accountFields: ShownField<OrderDetail>[] = [
  { label: 'orderDetail.account', value: 'account_name', permission: ofHeader('account_name') },
  { label: 'orderDetail.sapId', value: 'account_sap_id', permission: ofHeader('account_sap_id') },
  // In this edition an account's number in the back office is its external one.
  { label: 'orderDetail.externalId', value: 'account_sap_id', permission: 'account_show_external_id_tarvik_sfa_app' },
  { label: 'orderDetail.owner', value: 'account_owner_fullname', permission: ofHeader('account_owner_name') },
  {
    label: 'orderDetail.contacts',
    value: 'account_contact_full_name',
    permission: ofHeader('account_main_contact_name'),
    emptyText: 'common.na',
  },
  {
    label: 'orderDetail.creditLimit',
    value: amountOf('account_credit_limit'),
    permission: ofHeader('credit_limit'),
    emptyText: 'common.na',
  },
  {
    label: 'orderDetail.creditStatus',
    value: amountOf('account_amount_credit_status'),
    permission: ofHeader('credit_status'),
    emptyText: 'common.na',
  },
];

/** How far the back office is with the order. */
export const sapFields: ShownField<OrderDetail>[] = [
  { label: 'orderDetail.sapCreditStatus', value: 'sap_credit_status', emptyText: 'common.na' },
  { label: 'orderDetail.sapSalesOrderStatus', value: 'sap_sales_order_status', emptyText: 'common.na' },
  { label: 'orderDetail.sapDeliveryStatus', value: 'sap_delivery_status', emptyText: 'common.na' },
];
