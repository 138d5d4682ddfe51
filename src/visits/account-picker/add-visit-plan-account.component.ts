/*
 * Lists the accounts that can still be added to a day of a visit plan and keeps the user's choice.
 * The query leaves out accounts already planned and applies scope, filters and the prospect
 * switch. Then prepareRows adds names, visit figures and, where permitted, the sales plan to the
 * rows found. The warning and unplanned switches act only on those prepared rows, because they
 * depend on figures the query does not have. Chosen accounts live in a signal of their own and so
 * survive every reload.
 */
import { Component, inject, input, signal } from '@angular/core';
import { IonButton, IonIcon, IonToolbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { alertCircle, alertCircleOutline, businessOutline } from 'ionicons/icons';
import type { Account } from '../../data/entities/accounts';
import type { LeftJoinSpec, LocalRuleQuery } from '../../data/sql/rule-query';
import { allOf, among, is, where } from '../../data/sql/rules';
import { stdList, user } from '../../services/common/joins';
import { VisitPlanService } from '../../services/visits/visit-plan.service';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { permissions } from '../../ui/permissions/permissions';
import { reply } from '../../ui/overlay/reply';
import { TickPickerComponent } from '../../ui/pickers/tick-picker.component';
import { criteriaJoins } from './account-filter';
import { AccountPickerBase } from './account-picker-base';
import { isShown, type PlanAccount, planFigures, readVisitFigures, type Warning } from './plan-account';
import { PlanAccountCardComponent } from './plan-account-card.component';
import { FilterButtonComponent } from '../../ui/list/filter-button.component';

/**
 * Each tap moves on one step: off, all, serious and back to off.
 */
const NEXT_WARNING: Record<Warning, Warning> = { off: 'all', all: 'serious', serious: 'off' };

/**
 * Columns that are only displayed. No rule or sort order uses them, so they can be joined after
 * the rows are found.
 */
const ROW_JOINS: LeftJoinSpec[] = [
  {
    ...stdList('specifier_local_segmentation_three', 'specifier_local_segmentation_three_id'),
    columns: ['i18n_key'],
  },
  { ...stdList('currency', 'currency_id'), columns: ['i18n_key'] },
  { ...user('owner', 'owner_id'), columns: ['fullname'] },
];

/** Chooses the accounts to visit on one day of a plan. */
@Component({
  selector: 'add-visit-plan-account',
  imports: [
    FilterButtonComponent,
    FooterButtonComponent,
    IonButton,
    IonIcon,
    IonToolbar,
    PlanAccountCardComponent,
    TickPickerComponent,
    TranslatePipe,
  ],
  templateUrl: './add-visit-plan-account.component.html',
  styleUrl: './account-picker.css',
})
export class AddVisitPlanAccountComponent extends AccountPickerBase {
  readonly type = input('');
  readonly visitPlanUuid = input.required<string>();
  /** Accounts that have a visit on the day. */
  readonly alreadyPlanned = input<(number | null)[]>([]);
  /** "YYYY-MM-DD" */
  readonly selectedDate = input.required<string>();

  readonly reply = reply<PlanAccount[]>(() => this.selectedStores().map(({ id }) => id));
  readonly selectedStores = signal<PlanAccount[]>([]);
  readonly showOnlyUnplanned = signal(false);
  readonly showProspects = signal(false);
  readonly showWarning = signal<Warning>('off');
  readonly may = permissions('account_show_external_id_tarvik_sfa_app', 'account_show_sales_plan_tarvik_sfa_app');
  readonly userId = signal<number | null>(null);
  /**
   * Starts at 0, where the base class starts at 1 for the default scope. Once filters have been
   * chosen, changeFilters sets the full count, scope included.
   */
  override readonly filterAmount = signal(0);
  override dataSetLimit = 50;

  readonly warningDays: Record<Warning, number> = { off: 0, all: 30, serious: 60 };
  readonly icons = { accounts: businessOutline, off: alertCircleOutline, warning: alertCircle };
  /**
   * Compares ids, not objects, because a reload brings new objects for the same accounts.
   */
  readonly isTicked = ({ id }: Account): boolean => this.selectedStores().some(account => account.id === id);
  readonly asPlanAccount = (account: Account): PlanAccount => account as PlanAccount;
  private readonly visitPlanService = inject(VisitPlanService);

  override getWhereQuery(): LocalRuleQuery {
    const query = super.getWhereQuery();
    // When the scope gives no rule, the owner is the chosen user, or the signed-in one if nobody
    // was chosen. With user 8 chosen, the rule is owner_id 8; with none, it is the id in the
    // scope.
    const rules = [
      where('id', 'not in', this.alreadyPlanned()),
      this.parseShowAccountFilter() ?? is('owner_id', this.filterOptions().user?.id ?? this.scope.userId),
      ...(this.showProspects() ? [is('is_prospect', 1)] : []),
      ...this.filterRules(),
    ];
    // The inherited rules must be kept, so the new ones are appended to them.
    return { ...query, rules: [...query.rules, ...rules] };
  }

  override getRelations(): LeftJoinSpec[] {
    // Without a city, postal code or campaign this is empty, and the base class then leaves out
    // the grouping as well.
    return criteriaJoins(this.filterOptions());
  }

  togglePlanned(): Promise<void> {
    this.showOnlyUnplanned.update(isOn => !isOn);
    return this.reload();
  }

  toggleProspects(): Promise<void> {
    this.showProspects.update(isOn => !isOn);
    return this.reload();
  }

  toggleWarning(): Promise<void> {
    this.showWarning.update(warning => NEXT_WARNING[warning]);
    return this.reload();
  }

  selectStore(account: Account): void {
    const others = this.selectedStores().filter(({ id }) => id !== account.id);
    // A copy, so that marking it as selected does not change the row in the list.
    const row = { ...account, isSelected: true } as PlanAccount;
    // Choosing an account again removes it; otherwise it goes to the end, so the choice keeps the
    // order in which it was made.
    this.selectedStores.set(this.isTicked(account) ? others : [...others, row]);
  }

  protected override async prepareQuery(): Promise<void> {
    // Has to be awaited first: it fills the scope and the order filter that getWhereQuery reads.
    await super.prepareQuery();
    const user = await this.authService.getAuthenticatedUserP();
    this.userId.set(user?.id ?? null);
  }

  protected override async prepareRows(accounts: Account[]): Promise<Account[]> {
    const visitPlanUuid = this.visitPlanUuid();
    const manager = this.dataSetService.getEntityManager();
    const ids = accounts.map(({ id }) => id);
    // Read once for all rows instead of once per account.
    const figures = await readVisitFigures(manager, visitPlanUuid, ids);
    // The figures go on after the names, because withNames may return other objects than it was
    // given. An account without visits has no entry in the map, and planFigures accepts undefined
    // for it.
    const rows = (await this.withNames(accounts)).map(account =>
      Object.assign(account, planFigures(account, figures.get(account.id), this.selectedDate())),
    );
    // Filters rows that have already been fetched, so fewer may come back than were passed in.
    const shown = rows.filter(row => isShown(row, this.showWarning(), this.showOnlyUnplanned()));
    const withPlan = async (account: Account) => {
      const about = { visitPlanUuid, accountId: account.id! };
      return Object.assign(account, { sales_plan: await this.visitPlanService.getAccountSalesPlanByVisitPlan(about) });
    };
    // The sales plan takes a lookup per account, so it comes after the filter and is made for
    // shown rows only. Promise.all keeps their order.
    return this.may().account_show_sales_plan_tarvik_sfa_app ? Promise.all(shown.map(withPlan)) : shown;
  }

  /** Joined only now: in the list's own query they would be looked up for every account that is sorted. */
  private async withNames(accounts: Account[]): Promise<Account[]> {
    const uuids = accounts.map(({ uuid }) => uuid);
    const named = await this.dataSetService.findLocalWhereP(allOf(among('uuid', uuids)), ROW_JOINS);
    // The second query sets no order, so its rows are looked up by uuid and put back in the sorted
    // order of the first.
    const byUuid = new Map(named.map(account => [account.uuid, account]));
    // An account that the second query did not find stays in the list without the joined names.
    return accounts.map(account => byUuid.get(account.uuid) ?? account);
  }
}
