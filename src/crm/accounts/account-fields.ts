import type { Account } from '../../data/entities/accounts';
import type { ShownField } from '../../ui/card/field-card.component';

type Item =
  'account_type' | 'status' | 'subtype' | 'approval_status' | 'primary_vh_brand' | 'industry' | 'visit_frequency';

export type ShownAccount = Account & Partial<Record<`${Item}_value`, string>>;

/** The number stands where the list has no text for it. */
export const industryOf = ({ industry_value, industry_id }: ShownAccount) => industry_value || industry_id;

type Field = ShownField<ShownAccount>;

/** A value that users see who may read its column. */
const field = (label: string, column: keyof Account & string, value: Field['value'] = column): Field => ({
  label: `accounts.form.${label}`,
  value,
  permission: `read_accounts_field_${column}`,
});

export const generalFields: Field[] = [
  field('name', 'name'),
  field('type', 'type_id', 'account_type_value'),
  field('subtype', 'sub_type_id', 'subtype_value'),
  field('industry', 'industry_id', industryOf),
  field('status', 'status_id', 'status_value'),
  field('approvalStatus', 'approval_status_id', 'approval_status_value'),
  field('sapId', 'sap_id'),
  field('axaptaId', 'axaptaid'),
  field('generalEmail', 'general_email'),
  field('generalPhone', 'general_phone'),
  field('fax', 'fax'),
  field('website', 'website'),
  field('searchTerm', 'searchterm'),
  field('vatNumber', 'vat_number'),
  field('visitFrequency', 'visit_frequency_id', account => account.visit_frequency_value || account.visit_frequency_id),
  field('primaryVhBrand', 'primary_vh_brand_id', 'primary_vh_brand_value'),
  { ...field('isWholesaler', 'is_wholesaler'), isYesNo: true },
];

export const salesFields: Field[] = [
  field('totalSalesLastYear', 'total_sales_last_year'),
  field('ytdSales', 'ytd_sales'),
  field('lytdSales', 'lytd_sales'),
  field('mtdSales', 'mtd_sales'),
  field('lymtdSales', 'lymtd_sales'),
  field('ytdForecastedSales', 'ytd_forecasted_sales'),
  field('mtdForecastedSales', 'mtd_forecasted_sales'),
];

/** The last two have permissions of their own kind. */
export const statusFields: Field[] = [
  field('status', 'status_id', 'status_value'),
  {
    ...field('isFocusCustomer', 'is_focus_customer'),
    permission: 'read_account_field_is_focus_customer_brisco_app',
    isYesNo: true,
  },
  { ...field('isDormant', 'is_dormant'), permission: 'read_account_field_is_dormant_brisco_app', isYesNo: true },
];

export const outletFields: Field[] = [
  field('activityRadius', 'activity_radius'),
  field('paintsShare', 'paints_share'),
  field('totalStoreM2', 'total_store_m2'),
];
