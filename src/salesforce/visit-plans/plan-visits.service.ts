import { inject, Injectable } from '@angular/core';
import type { Attendee, VisitPlan } from '../../data/entities/visits';
import { AccountService } from '../../services/accounts/account.service';
import { allOf, among } from '../../data/sql/rules';
import { UserService } from '../../services/users/user.service';
import { AttendeeService } from '../../services/visits/attendee.service';
import type { VisitWithEvent } from '../../services/visits/event-window';
import { StoreVisitService } from '../../services/visits/store-visit.service';
import type { AttendedVisit } from '../visit/visit-attendees.component';

type Joined =
  | `account_${'uuid' | 'name' | 'external_id' | 'sap_id'}`
  | 'address_address'
  | 'calendar_event_uuid'
  | 'owner_fullname';

/** A visit in its plan; what is joined is missing when its account is no longer on the device. */
export type PlanVisit = VisitWithEvent &
  Record<Joined, string | null> &
  AttendedVisit & {
    account_owner_id: number | null;
    account_is_prospect: number | null;
    account_ocf_account_type_3_id: number | null;
    typeIcon: string;
  };

const isOf =
  ({ uuid, id }: VisitWithEvent) =>
  ({ targetable_uuid, targetable_id }: Attendee): boolean =>
    targetable_uuid === uuid || (!!id && targetable_id === id);

@Injectable({ providedIn: 'root' })
export class PlanVisitsService {
  private readonly accounts = inject(AccountService);
  private readonly attendees = inject(AttendeeService);
  private readonly users = inject(UserService);
  private readonly visits = inject(StoreVisitService);

  async findDay(visitPlan: Pick<VisitPlan, 'uuid'>, date: string): Promise<PlanVisit[]> {
    const visits = (await this.visits.findLocalDayByVisitPlan({ visitPlan, date })) as PlanVisit[];
    const visitUuid = visits.map(({ uuid }) => uuid);
    const ownerIds = visits.map(({ account_owner_id }) => account_owner_id);
    const [users, contacts, owners] = await Promise.all([
      this.attendees.findLocalUserAttendeesByVisit({ visitUuid }),
      this.attendees.findLocalVisitContactAttendeesByVisit({ visitUuid }),
      this.users.findLocalWhereP(allOf(among('id', ownerIds))),
    ]);
    const names = new Map(owners.map(({ id, fullname }) => [id, fullname]));
    return visits.map(visit =>
      Object.assign(visit, {
        user_attendees: users.filter(isOf(visit)),
        contact_attendees: contacts.filter(isOf(visit)),
        owner_fullname: names.get(visit.account_owner_id) ?? visit.owner_fullname,
        typeIcon: this.accounts.getSubTypeSfaIcon(visit.account_ocf_account_type_3_id),
      }),
    );
  }
}
