/*
 * Stores contacts and offers friendlier views of raw columns: directory dates as local ISO text
 * and numeric flags as booleans. The views keep no state of their own; a getter converts the
 * column on each read and a setter writes the converted value back. Code that assigns a column
 * directly skips the conversion and must supply the stored form itself.
 */
import { Column, Entity } from 'typeorm';
import { formatUtc, parseUtc } from '../../../core/dates';
import { BaseModel } from '../../base.model';
import { ContactStatus } from './contact.enums';

/**
 * Reads the stored text as UTC before shifting it to the local zone; the formatted result carries
 * the offset, so the instant is not lost. Null, undefined and empty text give null.
 */
const toLocalIso = (utc: string | null): string | null => (utc ? parseUtc(utc).local().format() : null);

/**
 * Converts to UTC first and cuts afterwards: '2024-03-01T10:30:45+01:00' becomes '2024-03-01
 * 09:30'. The 16 characters kept drop the seconds, so a round trip is exact only to the minute. A
 * time without an offset is taken as UTC already.
 */
const toUtcMinute = (time: string | null): string | null =>
  time ? formatUtc(parseUtc(time)).slice(0, 'YYYY-MM-DD HH:mm'.length) : null;

@Entity({ name: 'contacts' })
export class Contact extends BaseModel {
  table = 'contacts';

  @Column({ type: 'varchar' })
  first_name: string;

  @Column({ type: 'varchar' })
  last_name: string;

  @Column({ type: 'int', default: 0 })
  account_main_contact: number;

  @Column({ type: 'int', default: 0 })
  email_opt_in: number;

  @Column({ type: 'int', nullable: true })
  smu_id: number | null;

  @Column({ type: 'varchar', nullable: true })
  number: string | null;

  @Column({ type: 'varchar', nullable: true })
  middle_name: string | null;

  @Column({ type: 'varchar', default: '' })
  phone: string;

  @Column({ type: 'varchar', default: '' })
  email: string;

  @Column({ type: 'varchar', nullable: true })
  title: string | null;

  @Column({ type: 'varchar', nullable: true })
  initials: string | null;

  @Column({ type: 'int', nullable: true })
  language_id: number | null;

  @Column({ type: 'int' })
  account_id: number;

  @Column({ type: 'varchar', default: '' })
  job_title: string;

  @Column({ type: 'int', nullable: true })
  management_level_id: number | null;

  @Column({ type: 'int', nullable: true })
  role_id: number | null;

  /**
   * Can be null as well as empty, unlike phone and fax, so readers have to expect both.
   */
  @Column({ type: 'varchar', nullable: true, default: '' })
  mobile: string | null;

  @Column({ type: 'varchar', default: '' })
  fax: string;

  @Column({ type: 'varchar', nullable: true })
  twitter_username: string | null;

  @Column({ type: 'varchar', nullable: true })
  facebook_profile_url: string | null;

  @Column({ type: 'varchar', nullable: true })
  linkedin_profile_url: string | null;

  @Column({ type: 'int', default: 0 })
  email_opt_out: number;

  @Column({ type: 'int', default: ContactStatus.ACTIVE })
  status_id: number;

  @Column({ type: 'varchar', nullable: true })
  ad_user_name: string | null;

  @Column({ type: 'date', nullable: true })
  ad_account_expiration_date: string | null;

  @Column({ type: 'int', nullable: true })
  ad_password_reset: number | null;

  @Column({ type: 'date', nullable: true })
  ad_password_reset_date: string | null;

  @Column({ type: 'varchar', nullable: true })
  full_name: string | null;

  @Column({ type: 'int', default: 0 })
  faxes: number;

  @Column({ type: 'int', nullable: true })
  type_id: number | null;

  get ad_account_expiration_date_iso(): string | null {
    return toLocalIso(this.ad_account_expiration_date);
  }

  set ad_account_expiration_date_iso(time: string | null) {
    this.ad_account_expiration_date = toUtcMinute(time);
  }

  get ad_password_reset_date_iso(): string | null {
    return toLocalIso(this.ad_password_reset_date);
  }

  set ad_password_reset_date_iso(time: string | null) {
    this.ad_password_reset_date = toUtcMinute(time);
  }

  /**
   * The flag getters treat null and 0 alike as false and other numbers as true, while the setters
   * write just 1 or 0.
   */
  get accountMainContact(): boolean {
    return !!this.account_main_contact;
  }

  set accountMainContact(value: boolean) {
    this.account_main_contact = value ? 1 : 0;
  }

  get emailOptIn(): boolean {
    return !!this.email_opt_in;
  }

  /**
   * Leaves email_opt_out untouched; the two flags are independent columns.
   */
  set emailOptIn(value: boolean) {
    this.email_opt_in = value ? 1 : 0;
  }

  get emailOptOut(): boolean {
    return !!this.email_opt_out;
  }

  set emailOptOut(value: boolean) {
    this.email_opt_out = value ? 1 : 0;
  }

  get faxesValue(): boolean {
    return !!this.faxes;
  }

  set faxesValue(value: boolean) {
    this.faxes = value ? 1 : 0;
  }

  get adPasswordReset(): boolean {
    return !!this.ad_password_reset;
  }

  /**
   * Writing false stores 0, so a column that was null does not return to null.
   */
  set adPasswordReset(value: boolean) {
    this.ad_password_reset = value ? 1 : 0;
  }
}
