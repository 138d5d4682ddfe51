import { BeforeInsert, BeforeUpdate, Column, Index, PrimaryColumn } from 'typeorm';
import { localToUtc, utcNow, utcToLocal } from '../core/dates';
import { isDue } from './row-stamps';

/** What the server and the device know of every synchronised record. Timestamps are UTC text. */
export abstract class BaseModel {
  @Index()
  @Column({ type: 'int', nullable: true })
  id: number | null;

  @PrimaryColumn({ type: 'text' })
  uuid: string;

  @Column({ type: 'int', nullable: true })
  owner_id: number | null;

  @Column({ type: 'int', nullable: true })
  modified_by_id: number | null;

  @Column({ type: 'int', nullable: true })
  created_by_id: number | null;

  @Column({ type: 'date', nullable: true })
  synced_at: string | null;

  @Column({ type: 'date', nullable: true })
  created_at: string | null;

  @Column({ type: 'date', nullable: true })
  updated_at: string | null;

  @Column({ type: 'date', nullable: true })
  deleted_at: string | null;

  abstract table: string;

  /** While set, storing the record leaves `updated_at` as it is. */
  noRefreshUpdateAt?: boolean;

  /**
   * `updated_at` of the stored row that this one may replace, false when there was none. When the user has changed it
   * since, his change stays.
   */
  replaces?: string | null | false;

  needsSync(): boolean {
    return isDue(this);
  }

  @BeforeInsert()
  onInsert(): void {
    const now = utcNow();
    if (!this.created_at && !this.updated_at) {
      this.created_at = now;
      this.updated_at = now;
    } else {
      this.synced_at ||= now;
    }
  }

  @BeforeUpdate()
  onUpdate(): void {
    if (!this.noRefreshUpdateAt) this.updated_at = utcNow();
  }

  get paddedId(): string {
    return String(this.id ?? '').padStart(9, '0');
  }

  toLocalDate(utc: string): string {
    return utcToLocal(utc);
  }

  toUTCDate(local: string): string {
    return localToUtc(local);
  }
}

export abstract class ValidPeriodModel extends BaseModel {
  @Column({ type: 'date', nullable: true })
  valid_from: string | null;

  @Column({ type: 'date', nullable: true })
  valid_to: string | null;
}
