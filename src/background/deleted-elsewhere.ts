import { Injectable, Injector, inject, type ProviderToken } from '@angular/core';
import { isRefusal } from '../core/failure';
import { readUserName, userKey } from '../core/signed-in-user';
import type { BaseModel } from '../data/base.model';
import { DatabaseService } from '../data/database.service';
import { Account } from '../data/entities/accounts';
import { DirectOrderStatus } from '../data/entities/orders';
import { ApprovalStatus, VisitPlanApprovalStatus, VisitStatus } from '../data/entities/visits';
import type { RuleGroup } from '../data/sql/rule-query';
import { allOf, among, is, live, where } from '../data/sql/rules';
import { KeyValueStorage } from '../platform/key-value-storage';
import { AccountContactService } from '../services/accounts/account-contact.service';
import { AssortmentPlanService } from '../services/accounts/assortment-plan.service';
import { OpportunityService } from '../services/crm/opportunity.service';
import { OPEN_TASKS, TaskService } from '../services/crm/task.service';
import { liveValues } from '../services/live-values';
import { DirectOrderProductService } from '../services/orders/direct-order-product.service';
import { DirectOrderService } from '../services/orders/direct-order.service';
import { VisitAttendeeService } from '../services/visits/visit-attendee.service';
import { VisitPlanTemplateService } from '../services/visits/visit-plan-template.service';
import { VisitPlanService } from '../services/visits/visit-plan.service';
import { VisitService } from '../services/visits/visit.service';
import type { RemoteModelService } from '../sync/remote-model.service';
import { equal } from '../sync/remote-queries';
import { FULL_SYNC } from './sync-runs';

interface Removable {
  service: ProviderToken<Pick<RemoteModelService<BaseModel>, 'removeRemoteDeletedLocalData'>>;
  /** The rows that their user may delete, as far as they matter to him: all others stay until the deletion check. */
  rules(injector: Injector): Promise<RuleGroup> | RuleGroup;
  /** Whether a colleague may take it over: else both would go on with it. */
  changesHands?: boolean;
}

const currentUser = (injector: Injector) => injector.get(VisitService).getAuthenticatedUserP();

/** Orders that need no approval never leave its first state. */
const openOrders = allOf(is('approval_status_id', ApprovalStatus.OPEN), is('status_id', DirectOrderStatus.OPEN));

const ofUser = async (injector: Injector) => allOf(is('owner_id', (await currentUser(injector))?.id));

const removables: Removable[] = [
  { service: VisitPlanTemplateService, rules: () => allOf() },
  {
    service: VisitPlanService,
    rules: () => allOf(among('approval_status_id', [VisitPlanApprovalStatus.DRAFT, VisitPlanApprovalStatus.REJECTED])),
  },
  {
    service: VisitService,
    rules: async injector => {
      const user = await currentUser(injector);
      // Whoever is in a visit goes on with it: his check-out brings it back.
      const isAhead = [VisitStatus.IN_PROGRESS, VisitStatus.COMPLETED].map(status => where('status_id', '!=', status));
      return allOf(is('owner_id', user?.id), ...isAhead);
    },
    changesHands: true,
  },
  { service: VisitPlanService, rules: ofUser, changesHands: true },
  { service: OpportunityService, rules: ofUser, changesHands: true },
  { service: DirectOrderService, rules: () => openOrders },
  { service: TaskService, rules: () => allOf(among('status_id', OPEN_TASKS)) },
];

interface Belonging {
  service: ProviderToken<{ removeUnlistedBelow(column: string, parents: (string | number)[]): Promise<void> }>;
  column: string;
  /** The records whose rows the user may delete. */
  parents(injector: Injector): Promise<(string | number)[]>;
}

const accounts = (injector: Injector) => liveValues(injector.get(DatabaseService), Account, 'id');

const belongings: Belonging[] = [
  {
    service: DirectOrderProductService,
    column: 'direct_order_uuid',
    parents: async injector => {
      const orders = await injector.get(DirectOrderService).findLocalWhereP(openOrders);
      return orders.map(({ uuid }) => uuid);
    },
  },
  {
    service: VisitAttendeeService,
    column: 'targetable_id',
    parents: async injector => {
      const visits = injector.get(VisitService);
      const user = await visits.getAuthenticatedUserP();
      const open = allOf(live(), is('owner_id', user?.id), where('status_id', '!=', VisitStatus.COMPLETED));
      return (await visits.findLocalWhereP(open)).map(({ id }) => id!).filter(Boolean);
    },
  },
  { service: AssortmentPlanService, column: 'account_id', parents: accounts },
  { service: AccountContactService, column: 'account_id', parents: accounts },
];

/** Of a table that the user may not read he has only what he has entered himself. */
const unlessRefused = (check: Promise<void>) =>
  check.catch((error: unknown) => {
    if (!isRefusal(error)) throw error;
  });

/**
 * What was deleted by the office or on another device, or what a colleague has taken over. No download tells of it, and
 * working on it here would bring it back.
 */
@Injectable({ providedIn: 'root' })
export class DeletedElsewhere {
  private readonly injector = inject(Injector);
  private readonly storage = inject(KeyValueStorage);

  async hide(): Promise<void> {
    const isFirstSync = !(await this.storage.get(userKey(await readUserName(this.storage), FULL_SYNC.dateKey)));
    if (isFirstSync) return;
    const isOwn = equal('owner_id', 'integer', (await currentUser(this.injector))?.id);
    const hide = async ({ service, rules, changesHands }: Removable) =>
      this.injector
        .get(service)
        .removeRemoteDeletedLocalData(await rules(this.injector), changesHands ? isOwn : undefined);
    const hideBelow = async ({ service, column, parents }: Belonging) =>
      this.injector.get(service).removeUnlistedBelow(column, await parents(this.injector));
    await Promise.all([...removables.map(hide), ...belongings.map(hideBelow)].map(unlessRefused));
  }
}
