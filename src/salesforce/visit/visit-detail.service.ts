/*
 * Collects what is known on the device about one visit into a single object. The visit row comes
 * first, joined with its calendar event, account, segmentation and address, because its ids are
 * needed for the rest. The last visit, newest order, newest cluster check and attendees are then
 * read in parallel and merged into that same row. Nothing is written, and a missing related row
 * shows up as null or an empty list.
 */
import { inject, Injectable } from '@angular/core';
import { utcToLocal } from '../../core/dates';
import type { Attendee, Visit } from '../../data/entities/visits';
import type { LocalModelService } from '../../data/local-model.service';
import type { LeftJoinSpec } from '../../data/sql/rule-query';
import { allOf, is, live } from '../../data/sql/rules';
import { calendarEvent, mainAddress, related, stdList } from '../../services/common/joins';
import { DirectOrderService } from '../../services/orders/direct-order.service';
import { AccountProductClusterService } from '../../services/products/account-product-cluster.service';
import { AttendeeService } from '../../services/visits/attendee.service';
import { VisitService } from '../../services/visits/visit.service';

/**
 * Names of the joined columns, spelled as prefix plus column: `account_${'name' | 'sap_id'}`
 * stands for account_name and account_sap_id. A new column needs an entry here as well as a join
 * that delivers it.
 */
type Joined =
  | `account_${'name' | 'sap_id' | 'external_id' | 'general_email' | 'general_phone'}`
  | `account_primary_address_${'lat' | 'lon'}`
  | `address_${'address' | 'lat' | 'lon'}`
  | `calendar_event_${'uuid' | 'subject' | 'start' | 'end'}`
  | 'specifier_local_segmentation_three_i18n_key';

export type UserAttendee = Attendee & { user_fullname: string | null };
export type ContactAttendee = Attendee & { contact_full_name: string | null };

/** A visit with its time and its store, which may be missing on the device. */
export type VisitDetail = Visit &
  Record<Joined, string | null> & {
    /** The local day on which the account was last visited. */
    last_visit: string | null;
    /** When the account last got an order. */
    last_order: string | null;
    account_product_cluster_checked_at: string | null;
    account_is_prospect: number | null;
    user_attendees: UserAttendee[];
    contact_attendees: ContactAttendee[];
  };

/**
 * Order matters: the segmentation and the address refer to the alias `account`, so the accounts
 * join has to come before them.
 */
const joins: LeftJoinSpec[] = [
  calendarEvent,
  related('accounts', 'account', 'account_id'),
  stdList('specifier_local_segmentation_three', 'account.specifier_local_segmentation_three_id'),
  mainAddress('account.id'),
];

@Injectable({ providedIn: 'root' })
export class VisitDetailService {
  private readonly visits = inject(VisitService);
  private readonly attendees = inject(AttendeeService);
  private readonly orders = inject(DirectOrderService);
  private readonly clusters = inject(AccountProductClusterService);

  async find(uuid: string): Promise<VisitDetail | null> {
    // The cast runs ahead of the data: the joins supply the Joined columns, but the other added
    // fields exist only after the Object.assign below.
    const visit = (await this.visits.findOneLocalP({ uuid }, joins)) as VisitDetail | null;
    if (!visit) return null;
    // The results are taken by position, so the names and the queries must stay in the same order.
    // Attendees are found by the visit's uuid, whereas the cluster check needs its id and is
    // skipped without one.
    const [latest, order, check, users, contacts] = await Promise.all([
      visit.account_id ? this.visits.findLatestByAccount(visit.account_id) : null,
      this.findNewest(this.orders, 'account_id', visit.account_id, 'created_at'),
      this.findNewest(this.clusters, 'visit_id', visit.id, 'checked_at'),
      this.attendees.findLocalUserAttendeesByVisit({ visitUuid: uuid }),
      this.attendees.findLocalVisitContactAttendeesByVisit({ visitUuid: uuid }),
    ]);
    // The check-out time is turned into local time before the day is cut off, as the day can
    // differ: at UTC+7, 2024-05-02 22:00:00 is already 2024-05-03. The order's time is passed on
    // unconverted.
    return Object.assign(visit, {
      last_visit: latest?.checkout_datetime ? utcToLocal(latest.checkout_datetime).slice(0, 10) : null,
      last_order: order?.created_at ?? null,
      account_product_cluster_checked_at: check?.checked_at ?? null,
      user_attendees: users as UserAttendee[],
      contact_attendees: contacts as ContactAttendee[],
    });
  }

  /**
   * Newest live row whose `column` equals the id, or undefined if there is none. `sort` has to be
   * a column whose descending order puts the newest row first.
   */
  private async findNewest<T extends object>(
    service: LocalModelService<T>,
    column: string,
    id: number | null,
    sort: keyof T & string,
  ): Promise<T | undefined> {
    // Without an id there is nothing to match, so the query is left out.
    if (!id) return undefined;
    const query = { ...allOf(live(), is(column, id)), orderBy: { sort, order: 'DESC' as const }, limit: 1 };
    return (await service.findLocalWhereP(query))[0];
  }
}
