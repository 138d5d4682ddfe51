import type { Contact } from '../../data/entities/accounts';
import type { DirectOrder } from '../../data/entities/orders';
import type { AssortmentPlan } from '../../data/entities/tasks';
import type { ListColumn } from '../../ui/list/list-source';

type Shows<Names extends string> = Partial<Record<Names, string | null>>;

export type ListedOrder = DirectOrder & Shows<'campaign_name' | 'pricelist_name' | 'status_value'>;
export type ListedContact = Contact & Shows<'management_level_value' | 'account_name' | 'role_value'>;
export type ListedPlan = AssortmentPlan & Shows<'unit_type_name' | 'month_value'>;

export const orderColumns: ListColumn<ListedOrder>[] = [
  { title: 'directOrders.labels.orderNumber', value: 'paddedId' },
  { title: 'directOrders.labels.date', value: 'orderDate' },
  { title: 'directOrders.labels.campaign', value: 'campaign_name', width: 2 },
  { title: 'directOrders.labels.priceList', value: 'pricelist_name', width: 2 },
  { title: 'directOrders.labels.status', value: 'status_value' },
];

export const contactColumns: ListColumn<ListedContact>[] = [
  { title: 'contacts.form.fullname', value: 'full_name', width: 2 },
  { title: 'contacts.form.managementLevel', value: 'management_level_value', width: 2, tabletOnly: true },
  { title: 'contacts.form.parentAccount', value: 'account_name', width: 2, tabletOnly: true },
  { title: 'contacts.form.departament', value: 'role_value', width: 2 },
  { title: 'contacts.form.phone', value: 'phone', width: 2 },
  { title: 'contacts.form.email', value: 'email', width: 3 },
];

export const planColumns: ListColumn<ListedPlan>[] = [
  { title: 'assortmentPlans.form.productSegment', value: 'unit_type_name', width: 2 },
  { title: 'assortmentPlans.form.totalVolume', value: 'total_volume' },
  { title: 'assortmentPlans.form.totalValue', value: 'total_value' },
  { title: 'assortmentPlans.form.month', value: 'month_value' },
  { title: 'assortmentPlans.form.year', value: 'year' },
];
