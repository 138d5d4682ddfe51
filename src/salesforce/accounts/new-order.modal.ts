/*
 * Shows the accounts as a list in which one can be ticked, and starts an order for it on
 * confirmation. Query, filters and loading come from the base class, and the template hands the
 * whole component to the tick picker as its list. The picked account lives in one signal, which
 * the ticks, the footer and the start of the order read. The footer gets a message key as long as
 * the price list is not synced, and after that true until an account is picked.
 */
import { Component, inject, signal } from '@angular/core';
import { IonToolbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { businessOutline } from 'ionicons/icons';
import type { Account } from '../../data/entities/accounts';
import { FooterAnswersComponent } from '../../ui/header/footer-answers.component';
import { reply } from '../../ui/overlay/reply';
import { TickPickerComponent } from '../../ui/pickers/tick-picker.component';
import { StartOrderService } from '../start-order/start-order.service';
import { AccountListBase } from './account-list-base';
import { FilterButtonComponent } from '../../ui/list/filter-button.component';

/** Starts an order of an account that the user picks. Prospects cannot order yet. */
@Component({
  selector: 'new-order',
  imports: [FilterButtonComponent, FooterAnswersComponent, IonToolbar, TickPickerComponent, TranslatePipe],
  template: `
    <app-tick-picker
      [list]="this"
      [title]="'addStoresQUENTA.label' | translate"
      [icon]="icon"
      searchText="addStoresQUENTA.searchAccountName"
      emptyText="accounts.message.info.noAccounts"
      loadingText="accounts.message.info.loadingMore"
      rowText="name"
      [isTicked]="isTicked"
      (picked)="onItemSelect($event)"
      (closed)="close()"
    >
      <ion-toolbar>
        <div class="filters">
          <app-filter-button
            text="addStoresQUENTA.advancedFilters"
            [count]="filterAmount()"
            (press)="openAdvancedFilters()"
          />
        </div>
      </ion-toolbar>
      <ng-template let-account>
        <div class="account">
          <strong>{{ account.name }}</strong>
          <span>{{ 'addStoresQUENTA.sapId' | translate }}: {{ account.sap_id }}</span>
          <span>{{ account.primary_address }}</span>
        </div>
      </ng-template>
      <app-footer-answers
        [no]="'buttons.cancel' | translate"
        [yes]="'buttons.create' | translate"
        [lacks]="isPriceListSynced() ? !selectedOrderAccount() : 'dashboard.firstSync.incomplete'"
        (refused)="close()"
        (confirmed)="navigateToOrderDetails()"
      />
    </app-tick-picker>
  `,
  styleUrl: '../../visits/account-picker/account-picker.css',
  styles: `
    .account {
      display: flex;
      flex-direction: column;
      font-size: var(--app-text-small);
      overflow-wrap: anywhere;
    }

    strong {
      font-size: var(--app-text-body);
      font-weight: 600;
    }
  `,
})
export class NewOrderModal extends AccountListBase {
  readonly selectedOrderAccount = signal<Account | undefined>(undefined);
  /**
   * An arrow function, because the template passes it on as a value and `this` must stay bound. It
   * compares ids, so the tick survives a reload that brings new objects for the same accounts.
   */
  readonly isTicked = ({ id }: Account): boolean => id === this.selectedOrderAccount()?.id;
  readonly icon = businessOutline;
  readonly reply = reply();
  /**
   * Read when the query is built, where it adds the rule `is_prospect` = 0.
   */
  protected override hideProspects = true;

  private readonly startOrder = inject(StartOrderService);

  onItemSelect(account: Account): void {
    // Replaces the earlier pick, so at most one account is ticked. Picking the same one again
    // leaves it ticked.
    this.selectedOrderAccount.set(account);
  }

  async navigateToOrderDetails(): Promise<void> {
    const account = this.selectedOrderAccount();
    // Does nothing without a pick. The modal is not closed here: the service receives close() as a
    // callback, so when that happens is up to it.
    if (account) await this.startOrder.start(account, () => this.close());
  }

  /**
   * Serves the cancel button, the picker's own closing and the start of an order alike.
   */
  close(): Promise<void> {
    return this.reply.close();
  }
}
