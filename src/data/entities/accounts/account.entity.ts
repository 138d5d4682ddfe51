import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';
import { type Position, choosePosition } from './position';

@Entity({ name: 'accounts' })
export class Account extends BaseModel {
  table = 'accounts';

  @Column({ type: 'text' })
  name: string;

  @Column({ type: 'int', nullable: true })
  type_id: number | null;

  @Column({ type: 'int', nullable: true })
  sub_type_id: number | null;

  @Column({ type: 'int', nullable: true, default: 0 })
  ocf_account_type_3_id: number | null;

  @Column({ type: 'int' })
  industry_id: number;

  @Column({ type: 'int' })
  status_id: number;

  @Column({ type: 'int' })
  approval_status_id: number;

  @Column({ type: 'int', nullable: true })
  parent_id: number | null;

  @Column({ type: 'text' })
  sap_id: string;

  @Column({ type: 'text', nullable: true })
  external_id: string | null;

  @Column({ type: 'text' })
  axaptaid: string;

  @Column({ type: 'text' })
  general_email: string;

  @Column({ type: 'text' })
  general_phone: string;

  @Column({ type: 'text' })
  fax: string;

  @Column({ type: 'text' })
  website: string;

  @Column({ type: 'text' })
  searchterm: string;

  @Column({ type: 'text' })
  vat_number: string;

  @Column({ type: 'int', nullable: true })
  visit_frequency_id: number | null;

  @Column({ type: 'int', nullable: true })
  primary_vh_brand_id: number | null;

  @Column({ type: 'decimal', nullable: true })
  total_sales_last_year: number | null;

  @Column({ type: 'int', nullable: true })
  total_sales_last_year_currency_id: number | null;

  @Column({ type: 'decimal', nullable: true })
  ytd_sales: number | null;

  @Column({ type: 'decimal', nullable: true })
  lytd_sales: number | null;

  @Column({ type: 'decimal', nullable: true })
  mtd_sales: number | null;

  @Column({ type: 'decimal', nullable: true })
  lymtd_sales: number | null;

  @Column({ type: 'decimal', nullable: true })
  ytd_forecasted_sales: number | null;

  @Column({ type: 'decimal', nullable: true })
  mtd_forecasted_sales: number | null;

  @Column({ type: 'int', nullable: true })
  is_dormant: number | null;

  @Column({ type: 'int', nullable: true })
  is_focus_customer: number | null;

  @Column({ type: 'decimal', nullable: true })
  activity_radius: number | null;

  @Column({ type: 'decimal', nullable: true })
  paints_share: number | null;

  @Column({ type: 'int', nullable: true })
  total_store_m2: number | null;

  @Column({ type: 'text', nullable: true })
  primary_address: string | null;

  @Column({ type: 'text', nullable: true })
  primary_address_lat: string | null;

  @Column({ type: 'text', nullable: true })
  primary_address_lon: string | null;

  @Column({ type: 'int', nullable: true })
  is_wholesaler: number | null;

  @Column({ type: 'int', nullable: true })
  store_type_id: number | null;

  @Column({ type: 'text', nullable: true })
  remarks: string | null;

  @Column({ type: 'text', nullable: true })
  smd_id: string | null;

  @Column({ type: 'text', nullable: true })
  parent_name: string | null;

  @Column({ type: 'int', nullable: true, default: 0 })
  engagement_target: number | null;

  @Column({ type: 'int', nullable: true })
  is_prospect: number | null;

  @Column({ type: 'int', nullable: true })
  specifier_local_segmentation_three_id: number | null;

  @Column({ type: 'int', nullable: true })
  currency_id: number | null;

  @Column({ type: 'int', nullable: true })
  credit_limit: number | null;

  @Column({ type: 'int', nullable: true })
  amount_credit_status: number | null;

  @Column({ type: 'int', nullable: true })
  region_of_sales_id: number | null;

  @Column({ type: 'text', nullable: true })
  route: string | null;

  /** Filled by reads that join the account's address. */
  address_lat?: string | null;
  address_lon?: string | null;
  address_cn_lat?: string | null;
  address_cn_lon?: string | null;

  get address_latitude(): string | null {
    return this.position?.latitude ?? null;
  }

  get address_longitude(): string | null {
    return this.position?.longitude ?? null;
  }

  get has_valid_location(): boolean {
    return this.position !== null;
  }

  private get position(): Position | null {
    return (
      choosePosition(this.address_cn_lat, this.address_cn_lon, this.address_lat, this.address_lon) ??
      choosePosition(null, null, this.primary_address_lat, this.primary_address_lon)
    );
  }
}
