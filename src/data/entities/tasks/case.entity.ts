import { BeforeUpdate, Column, Entity } from 'typeorm';
import { formatUtc, parseUtc, utcNow } from '../../../core/dates';
import { BaseModel } from '../../base.model';

function toUtcStamp(time: string | null): string {
  const parsed = parseUtc(time ?? '');
  return parsed.isValid() ? formatUtc(parsed) : utcNow();
}

@Entity({ name: 'cases' })
export class Case extends BaseModel {
  table = 'cases';

  @Column({ type: 'varchar', nullable: true })
  display_name: string | null;

  @Column({ type: 'int', nullable: true })
  account_id: number | null;

  @Column({ type: 'varchar', nullable: true })
  summary: string | null;

  @Column({ type: 'varchar', nullable: true })
  description: string | null;

  @Column({ type: 'varchar', nullable: true })
  internal_status_sid: string | null;

  @Column({ type: 'varchar', nullable: true })
  customer_status_sid: string | null;

  @Column({ type: 'varchar', nullable: true })
  assigned_user_uuid: string | null;

  @Column({ type: 'varchar', nullable: true })
  reporter_uuid: string | null;

  @Column({ type: 'varchar', nullable: true })
  owner_uuid: string | null;

  @Column({ type: 'varchar', nullable: true })
  source_sid: string | null;

  @Column({ type: 'varchar', nullable: true })
  symptom_level_1_sid: string | null;

  @Column({ type: 'varchar', nullable: true })
  symptom_level_2_sid: string | null;

  @Column({ type: 'varchar', nullable: true })
  symptom_level_3_sid: string | null;

  @Column({ type: 'varchar', nullable: true })
  marketing_sales_unit_sid: string | null;

  @Column({ type: 'int', nullable: true })
  contact_id: number | null;

  @Column({ type: 'int', nullable: true })
  address_id: number | null;

  @Column({ type: 'varchar', nullable: true })
  business_unit_sid: string | null;

  @Column({ type: 'varchar', nullable: true })
  business_area_sid: string | null;

  @Column({ type: 'varchar', nullable: true })
  created_by: string | null;

  /** The case back end sends its time stamps in ISO form. */
  override onInsert(): void {
    super.onInsert();
    this.created_at = toUtcStamp(this.created_at);
    this.updated_at = toUtcStamp(this.updated_at);
  }

  /** Stamps are compared as texts, so a downloaded change needs the same form as a new case. */
  @BeforeUpdate()
  convertTimeStamps(): void {
    if (this.created_at) this.created_at = toUtcStamp(this.created_at);
    if (this.updated_at) this.updated_at = toUtcStamp(this.updated_at);
  }
}
