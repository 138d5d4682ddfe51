import { Component, computed, effect, inject, input, untracked } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { trashOutline } from 'ionicons/icons';
import { firstValueFrom } from 'rxjs';
import { oneAtATime } from '../../core/one-at-a-time';
import { SubscriberBase } from '../../core/subscriber-base';
import { ContactStatus } from '../../data/entities/accounts';
import { allOf, is, live } from '../../data/sql/rules';
import { AccountContactService } from '../../services/accounts/account-contact.service';
import { AssortmentPlanService } from '../../services/accounts/assortment-plan.service';
import { related, stdList } from '../../services/common/joins';
import { ModelClassName } from '../../services/common/model-classes';
import { CaseService } from '../../services/crm/case.service';
import { TaskService } from '../../services/crm/task.service';
import { DirectOrderService } from '../../services/orders/direct-order.service';
import { StdListService } from '../../services/standard-lists/std-list.service';
import { recordParams } from '../../ui/base/record-param';
import { RecordCardComponent } from '../../ui/card/record-card.component';
import { UtilityService } from '../../ui/feedback/utility.service';
import { MemoryList } from '../../ui/list/memory-list';
import { NewTaskPage } from '../../visits/new-task/new-task.page';
import { Overlays } from '../../ui/overlay/overlays.service';
import { permissions } from '../../ui/permissions/permissions';
import { caseColumns, type ShownCase } from '../cases/case-columns';
import { NewCasePage } from '../cases/new-case.page';
import { type ListedTask, taskColumns } from '../tasks/task-columns';
import {
  contactColumns,
  type ListedContact,
  type ListedOrder,
  type ListedPlan,
  orderColumns,
  planColumns,
} from './account-columns';
import type { ShownAccount } from './account-fields';
import { AssortmentPlanModalPage } from './assortment-plan-modal.page';

/** Milliseconds within which a second tap belongs to the first. */
const DOUBLE_TAP = 400;

const NEWEST_FIRST = { sort: 'order_date', order: 'DESC' } as const;

const name = { columns: ['name'] };
const value = { columns: ['value'] };
const orderJoins = [
  { ...related('pricelists', 'pricelist', 'pricelist_id'), ...name },
  { ...related('campaigns', 'campaign', 'campaign_id'), ...name },
  { ...stdList('status', 'status_id'), ...value },
  { ...related('accounts', 'wholesaler', 'wholesaler_id'), ...name },
];
const planJoins = [
  { ...stdList('month', 'month'), ...value },
  { ...related('unit_types', 'unit_type', 'unit_type_id'), ...name },
];

/** What belongs to an account, each kind in a card of its own that has a permission. */
@Component({
  selector: 'app-account-lists',
  imports: [IonButton, IonIcon, RecordCardComponent, TranslatePipe],
  templateUrl: './account-lists.component.html',
  styles: ':host { display: contents; }',
})
export class AccountListsComponent extends SubscriberBase {
  readonly account = input.required<ShownAccount>();

  private readonly accountId = computed(() => this.account().id);

  readonly cards = permissions(
    'ordering_brisco_app',
    'show_tasks_on_account_detail_page_brisco_app',
    'show_contacts_details_on_account_detail_page_brisco_app',
    'show_cases_on_account_detail_page_brisco_app',
    'show_assortment_plans_details_on_account_detail_page_brisco_app',
  );
  readonly may = permissions(
    'read_direct_orders',
    'read_tasks',
    'read_contacts',
    'read_cases',
    'read_assortment_plans',
    'update_assortment_plans',
    'create_assortment_plans_brisco_app',
    'delete_assortment_plans_brisco_app',
  );

  private readonly caseService = inject(CaseService);
  private readonly contactService = inject(AccountContactService);
  private readonly orderService = inject(DirectOrderService);
  private readonly overlays = inject(Overlays);
  private readonly planService = inject(AssortmentPlanService);
  private readonly router = inject(Router);
  private readonly stdLists = inject(StdListService);
  private readonly taskService = inject(TaskService);
  private readonly utility = inject(UtilityService);

  readonly directOrders = this.listOf<ListedOrder>('read_direct_orders', id =>
    this.orderService.findLocalWhereP({ ...allOf(live(), is('account_id', id)), orderBy: NEWEST_FIRST }, orderJoins),
  );
  readonly tasks = this.listOf<ListedTask>('read_tasks', async id => {
    const byDueTime = await firstValueFrom(this.taskService.findLocalTasks(id, ModelClassName.ACCOUNT));
    return byDueTime.reverse();
  });
  readonly contacts = this.listOf<ListedContact>('read_contacts', id =>
    firstValueFrom(this.contactService.findLocalAccountContacts(id)),
  );
  readonly cases = this.listOf<ShownCase>('read_cases', id =>
    firstValueFrom(this.caseService.findLocalAccountCases(id)),
  );
  readonly assortmentPlans = this.listOf<ListedPlan>('read_assortment_plans', id =>
    this.planService.findLocalP({ account_id: id, deleted_at: null }, planJoins),
  );

  readonly columns = {
    orders: orderColumns,
    tasks: taskColumns,
    contacts: contactColumns,
    cases: caseColumns,
    plans: planColumns,
  };
  readonly icons = { delete: trashOutline };

  constructor() {
    super();
    effect(() => {
      this.accountId();
      this.may();
      untracked(() => this.reload());
    });
    this.subscribers.push(
      this.events.subscribe('direct-orders:changed', () => this.directOrders.reload()),
      this.events.subscribe('tasks:changed', () => this.tasks.reload()),
      this.events.subscribe('contact:saved', () => this.contacts.reload()),
    );
  }

  reload(): void {
    const lists = [this.directOrders, this.tasks, this.contacts, this.cases, this.assortmentPlans];
    lists.forEach(list => void list.reload());
  }

  /** A new order has its uuid from the start, so that its page finds it again. */
  async navigateToDirectOrder(order: { uuid: string } = { uuid: crypto.randomUUID() }): Promise<void> {
    const queryParams = {
      ...recordParams('account', this.account()),
      ...recordParams('directOrder', order),
    };
    await this.router.navigate(['/accounts/detail/direct-order-detail'], { queryParams });
  }

  async createTask(): Promise<void> {
    const task = await this.overlays.open(NewTaskPage, { account_id: this.account().id! });
    if (task) await this.tasks.reload();
  }

  async navigateToTaskDetail(task: ListedTask): Promise<void> {
    await this.router.navigate(['/tasks-detail'], { queryParams: recordParams('task', task) });
  }

  async createContact(): Promise<void> {
    const { id, name } = this.account();
    const status = await this.stdLists.findStdListByIdP(ContactStatus.ACTIVE);
    const contact = {
      ...{ account_id: id, account_name: name },
      ...{ status_id: ContactStatus.ACTIVE, status_value: status?.value },
    };
    await this.router.navigate(['/contacts/detail'], { queryParams: recordParams('contact', contact, true) });
  }

  async navigateToContactDetail(contact: ListedContact): Promise<void> {
    await this.router.navigate(['/contacts/detail'], { queryParams: recordParams('contact', contact) });
  }

  async createCase(): Promise<void> {
    await this.overlays.open(NewCasePage, { account: this.account() });
    await this.cases.reload();
  }

  async navigateToCaseDetail(record: ShownCase): Promise<void> {
    await this.router.navigate(['/case-detail'], { queryParams: recordParams('case', record) });
  }

  async createAssortmentPlan(): Promise<void> {
    await this.overlays.open(AssortmentPlanModalPage, { accountId: this.account().id! });
    await this.assortmentPlans.reload();
  }

  /** The dialog edits the listed row itself: what was discarded must not go on showing. */
  async editAssortmentPlan(assortmentPlan: ListedPlan): Promise<void> {
    if (!this.may().update_assortment_plans) return;
    await this.overlays.open(AssortmentPlanModalPage, { assortmentPlan });
    await this.assortmentPlans.reload();
  }

  /** The row below moves under the finger, where the second of two quick taps must not delete it as well. */
  readonly deleteAssortmentPlan = oneAtATime(async (plan: ListedPlan) => {
    try {
      await this.planService.deleteP(plan);
      this.utility.presentI18nToast('assortmentPlans.message.info.deleteSucceed', 'success');
      await this.assortmentPlans.reload();
      await new Promise(passed => setTimeout(passed, DOUBLE_TAP));
    } catch (error) {
      await this.utility.handleError(error, 'delete-assortment-plan');
    }
  });

  /** Rows that are found by the account's server id: without it there are none. */
  private listOf<T extends object>(
    permission: keyof ReturnType<typeof this.may>,
    read: (accountId: number) => Promise<object[]>,
  ): MemoryList<T> {
    return new MemoryList<T>(
      async () => {
        const id = this.accountId();
        return id && this.may()[permission] ? ((await read(id)) as T[]) : [];
      },
      () => '',
    );
  }
}
