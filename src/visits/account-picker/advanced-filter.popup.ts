/*
 * Holds each filter in a signal of its own, so that the form can change them one by one without
 * touching the list behind it. Campaigns and the user are picked in further popups, whose answers
 * are written into those signals. On closing, the signals are gathered into one new options
 * object, and only a confirmed close hands it over.
 */
import { Component, inject, model } from '@angular/core';
import { IonContent, IonIcon, IonInput, IonItem, IonLabel, IonList, IonSelect, IonSelectOption } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { addCircleOutline, removeCircleOutline } from 'ionicons/icons';
import type { User } from '../../data/entities/accounts';
import { MyAccountsService } from '../../services/accounts/my-accounts.service';
import { BasePage } from '../../ui/base/base-page';
import { FooterAnswersComponent } from '../../ui/header/footer-answers.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { reply } from '../../ui/overlay/reply';
import { permissions } from '../../ui/permissions/permissions';
import { type AccountFilterOptions, NO_FILTERS, ShowAccountsOption, TimeSinceLastOrderOption } from './account-filter';
import { type CampaignChoice, SelectCampaignPopup } from './select-campaign.popup';
import { SelectUserPopup, type UserChoice } from './select-user.popup';

/** Edits its own copy of the filters, which its opener gets on "OK". */
@Component({
  selector: 'advanced-filter-popup',
  imports: [
    FooterAnswersComponent,
    IonContent,
    IonIcon,
    IonInput,
    IonItem,
    IonLabel,
    IonList,
    IonSelect,
    IonSelectOption,
    PopupHeaderComponent,
    TranslatePipe,
  ],
  templateUrl: './advanced-filter.popup.html',
  styleUrl: './account-picker.css',
})
export class AdvancedFilterPopup extends BasePage {
  readonly city = model('');
  readonly route = model('');
  readonly postalCode = model('');
  readonly campaigns = model<AccountFilterOptions['campaigns']>([]);
  readonly showAccounts = model(ShowAccountsOption.MY_ACCOUNTS);
  /**
   * The empty value is falsy, so it is neither counted as a filter nor turned into a lookup of
   * orders.
   */
  readonly timeSinceLastOrder = model(TimeSinceLastOrderOption.ANY);
  readonly user = model<User | null>(null);
  readonly reply = reply<AccountFilterOptions>();
  readonly may = permissions('ordering_tarvik_sfa_app');

  readonly scopes = Object.values(ShowAccountsOption);
  readonly times = Object.values(TimeSinceLastOrderOption);
  readonly userScope = ShowAccountsOption.USER;
  /**
   * Holds the signals themselves, not their values, so that reset can clear the texts through this
   * list. Fields are initialised in order, so it must stand below the three signals.
   */
  readonly texts = [
    { label: 'advancedFilterQUENTA.city', value: this.city },
    { label: 'advancedFilterQUENTA.route', value: this.route },
    { label: 'advancedFilterQUENTA.postalCode', value: this.postalCode },
  ];
  readonly icons = { add: addCircleOutline, remove: removeCircleOutline };

  private readonly myAccountsService = inject(MyAccountsService);

  reset(): void {
    this.texts.forEach(({ value }) => value.set(''));
    this.campaigns.set([]);
    // Taken from NO_FILTERS so that a reset gives the same scope a list starts with.
    this.showAccounts.set(NO_FILTERS.showAccounts);
    this.timeSinceLastOrder.set(TimeSinceLastOrderOption.ANY);
    this.clearUser();
  }

  async openSelectCampaign(): Promise<void> {
    // The new campaigns are appended without a check for duplicates, so the picker is told which
    // ones are already chosen.
    const props = { alreadySelected: this.campaigns().map(({ id }) => id) };
    await this.onListItemSelect<CampaignChoice>(SelectCampaignPopup, props, {}, ({ campaigns }) =>
      this.campaigns.update(chosen => [...chosen, ...campaigns]),
    );
  }

  removeCampaign({ id }: { id: number | null }): void {
    // Builds a new array, since a signal reports a change only when its value is a different one.
    this.campaigns.update(chosen => chosen.filter(campaign => campaign.id !== id));
  }

  async openSelectUser(): Promise<void> {
    // The owner ids must be known before the popup opens, as they are passed to it once.
    const userIds = await this.myAccountsService.getAllDelegatedAccounstOwnerIds();
    const props = { userIds, myManagerUsers: true };
    // A choice without an id means nobody and clears the user.
    await this.onListItemSelect<UserChoice>(SelectUserPopup, props, {}, ({ selectedUser }) =>
      this.user.set(selectedUser.id ? (selectedUser as User) : null),
    );
  }

  clearUser(): void {
    this.user.set(null);
  }

  async close(isConfirmed: boolean): Promise<void> {
    // The user is handed over only with the USER scope. The list adds an owner rule for any user
    // it receives, so one left from an earlier choice would clash with the scope: an account
    // cannot belong to both user 7 and user 8.
    const options: AccountFilterOptions = {
      city: this.city(),
      route: this.route(),
      postalCode: this.postalCode(),
      campaigns: this.campaigns(),
      showAccounts: this.showAccounts(),
      timeSinceLastOrder: this.timeSinceLastOrder(),
      user: this.showAccounts() === ShowAccountsOption.USER ? this.user() : null,
    };
    // Cancelling closes without options, so the edits are dropped.
    await (isConfirmed ? this.reply.answer(options) : this.reply.close());
  }
}
