/*
 * Offers accounts in a searchable, filterable list and answers the caller with the ticked ones.
 * The base class supplies the list, search and filter state; this class adds the caller's
 * conditions to the query and keeps the ticks as a set of ids, apart from the loaded rows. Ticks
 * change on a tap, and the accounts are looked up by id only when the user confirms.
 */
import { Component, input, signal } from '@angular/core';
import { IonToolbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { type Account, ShipToAccountType } from '../../data/entities/accounts';
import type { LeftJoinSpec, LocalRuleQuery, Rule, RuleGroup } from '../../data/sql/rule-query';
import { where } from '../../data/sql/rules';
import { FooterAnswersComponent } from '../../ui/header/footer-answers.component';
import { reply } from '../../ui/overlay/reply';
import { TickPickerComponent } from '../../ui/pickers/tick-picker.component';
import { countFilters, criteriaJoins, NO_FILTERS } from './account-filter';
import { AccountPickerBase } from './account-picker-base';
import { FilterButtonComponent } from '../../ui/list/filter-button.component';

/** What a caller adds to narrow the offered records. */
export interface ExtraQuery {
  query?: Rule | RuleGroup | null;
}

export interface AccountChoice {
  /** In single choice. */
  account?: Account | null;
  /** In multiple choice. */
  accounts?: Account[];
}

/** Picks one account or several. */
@Component({
  selector: 'select-account-popup',
  imports: [FilterButtonComponent, FooterAnswersComponent, IonToolbar, TickPickerComponent, TranslatePipe],
  templateUrl: './select-account.popup.html',
  styleUrl: './account-picker.css',
})
export class SelectAccountPopup extends AccountPickerBase {
  readonly selectedAccounts = input<(number | null | undefined)[]>([]);
  readonly selectMultiple = input(false);
  readonly extraQuery = input<ExtraQuery>();
  readonly filterOut = input<'shipTo'>();

  readonly reply = reply<AccountChoice>();

  private readonly ticked = signal<ReadonlySet<number | null | undefined>>(new Set());
  /**
   * Once set it stays set, so later reloads no longer bring back the caller's preselection.
   */
  private isCleared = false;
  /**
   * An account without an id never counts as ticked, because null could not tell two such records
   * apart.
   */
  readonly isTicked = ({ id }: Account): boolean => id !== null && this.ticked().has(id);

  override getWhereQuery(): LocalRuleQuery {
    const query = super.getWhereQuery();
    const further = [
      this.parseShowAccountFilter(),
      this.extraQuery()?.query,
      this.filterOut() === 'shipTo' && where('ocf_account_type_3_id', 'is not', ShipToAccountType.SHIP_TO),
      ...this.filterRules(),
    ];
    // Conditions that do not apply are undefined, null or false here and drop out before the query
    // sees them.
    return { ...query, rules: [...query.rules, ...further.filter(rule => !!rule)] };
  }

  override getRelations(): LeftJoinSpec[] {
    return criteriaJoins(this.filterOptions());
  }

  override async reload(): Promise<void> {
    this.ticked.set(new Set(this.isCleared ? [] : this.selectedAccounts()));
    await super.reload();
  }

  onItemSelect({ id }: Account): void {
    // With 1 and 2 ticked in multiple choice, a tap on 2 leaves 1, and a tap on 3 gives 1, 2 and
    // 3. In single choice the tapped account replaces the former one, and tapping it again keeps
    // it.
    const others = this.selectMultiple() ? [...this.ticked()].filter(other => other !== id) : [];
    const isUnticked = this.selectMultiple() && this.ticked().has(id);
    this.ticked.set(new Set(isUnticked ? others : [...others, id]));
  }

  async clear(): Promise<void> {
    // Must come before the reload, which would otherwise tick the preselected accounts again.
    this.isCleared = true;
    this.filterOptions.set(NO_FILTERS);
    this.filterAmount.set(countFilters(NO_FILTERS));
    this.searchTerm = '';
    await this.reload();
  }

  async add(): Promise<void> {
    const accounts = this.dataSet().filter(this.isTicked);
    // Single choice without a tick answers null, so the caller can tell an emptied choice from a
    // closed popup.
    const choice: AccountChoice = this.selectMultiple() ? { accounts } : { account: accounts[0] ?? null };
    await this.reply.answer(choice);
  }

  async close(): Promise<void> {
    await this.reply.close();
  }
}
