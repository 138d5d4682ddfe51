/*
 * Maps direct orders and derives the two dates that the rest of the program reads from them. The
 * orderDate accessor turns the stored order_date into a local day, while date picks between
 * creation and submission by the approval status. Both getters compute on each read and store
 * nothing, so they follow a change of the columns at once.
 */
import { Column, Entity } from 'typeorm';
import { DATE_FORMAT, utcToLocal } from '../../../core/dates';
import { BaseModel } from '../../base.model';
import { ApprovalStatus } from '../visits/visit.enums';
import { DirectOrderSendStatus } from './order.enums';

@Entity({ name: 'direct_orders' })
export class DirectOrder extends BaseModel {
  /**
   * The const assertion keeps the literal type; without it the field would widen to string.
   */
  table = 'direct_orders' as const;

  @Column({ type: 'int' })
  account_id: number;

  @Column({ type: 'int' })
  pricelist_id: number;

  @Column({ type: 'int' })
  campaign_id: number;

  @Column({ type: 'date' })
  order_date: string;

  @Column({ type: 'decimal', nullable: true, default: 0 })
  price: number | null;

  @Column({ type: 'date', nullable: true })
  requested_delivery_date: string | null;

  @Column({ type: 'int' })
  status_id: number;

  @Column({ type: 'int', nullable: true })
  delivery_address_id: number | null;

  @Column({ type: 'int', nullable: true })
  wholesaler_id: number | null;

  @Column({ type: 'int', nullable: true, default: 0 })
  send_to_order_handling: number | null;

  @Column({ type: 'int', nullable: true, default: 0 })
  send_email_related_account: number | null;

  /**
   * The column definition carries the default; this class assigns none itself. The date getter
   * treats a missing value like OPEN.
   */
  @Column({ type: 'int', nullable: true, default: ApprovalStatus.OPEN })
  approval_status_id: number | null;

  @Column({
    type: 'int',
    nullable: true,
    default: DirectOrderSendStatus.UNSENT,
  })
  send_status_id: number | null;

  @Column({ type: 'int', default: 0 })
  request_approval: number;

  @Column({ type: 'int', default: 0 })
  recall_approval: number;

  @Column({ type: 'date', nullable: true })
  submitted_at: string | null;

  @Column({ type: 'varchar', nullable: true })
  logistics_notes: string | null;

  @Column({ type: 'varchar', nullable: true })
  customer_support_notes: string | null;

  @Column({ type: 'varchar', nullable: true })
  customer_reference: string | null;

  @Column({ type: 'varchar', nullable: true })
  sap_credit_status: string | null;

  @Column({ type: 'varchar', nullable: true })
  sap_sales_order_status: string | null;

  @Column({ type: 'varchar', nullable: true })
  sap_delivery_status: string | null;

  /**
   * Typed as text or number, so convert before a strict comparison: '12' and 12 are not equal.
   */
  @Column({ type: 'int', nullable: true })
  external_id: string | number | null;

  @Column({ type: 'text', nullable: true })
  cancellation_reason: string | null;

  @Column({ type: 'date', nullable: true })
  sent_cancellation_at: string | null;

  @Column({ type: 'int', default: 0 })
  request_cancellation: number;

  /** Why the server did not accept the request for approval. Known on this device only, until it is asked again. */
  @Column({ type: 'text', nullable: true })
  approval_refusal: string | null;

  /** The day of the order here; one that was stored as a day alone is that day everywhere. */
  get orderDate(): string {
    // Ten characters without a space, or a time of midnight, mean a day alone, which must not
    // shift with the time zone. A missing value also skips the conversion.
    const isDay = !this.order_date || /^\S{10}$|[ T]00:00:00/.test(this.order_date);
    // At UTC+7, '2024-03-01 17:30:00' becomes 00:30 on the next day, so the result is
    // '2024-03-02'.
    return (isDay ? this.order_date : utcToLocal(this.order_date))?.slice(0, DATE_FORMAT.length);
  }

  set orderDate(value: string) {
    // Stores the value as given, without converting it back to UTC; a ten-character day therefore
    // reads back unchanged.
    this.order_date = value;
  }

  /** What order lists show: an order that left the open state counts from its submission. */
  get date(): string | null {
    // Null and 0 count as not submitted, so such orders show created_at.
    const submitted = this.approval_status_id && this.approval_status_id !== ApprovalStatus.OPEN;
    return submitted ? this.submitted_at : this.created_at;
  }
}
