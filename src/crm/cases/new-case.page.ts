/*
 * Collects a new case for an account and stores it on the device. Input lives in three places: a
 * plain object for the ordinary fields, a signal for the symptoms and a signal for the account,
 * and `createCase` merges them into one record. The last two are signals because lists of choices
 * depend on them: contacts and addresses are read again for another account, and each lower
 * symptom level for another parent. The stored case is the answer to whoever opened the page.
 */
import { Component, computed, inject, input, linkedSignal, resource, type Signal, signal } from '@angular/core';
import { IonContent, IonList } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import type { Account } from '../../data/entities/accounts';
import {
  type Case,
  CaseBusinessArea,
  CaseBusinessUnit,
  CaseCustomerStatus,
  CaseInternalStatus,
  CaseSource,
} from '../../data/entities/tasks';
import { AccountContactService } from '../../services/accounts/account-contact.service';
import { AddressService } from '../../services/accounts/address.service';
import { chooseSymptom } from '../../services/crm/case-symptoms';
import { CaseService } from '../../services/crm/case.service';
import { StdListService } from '../../services/standard-lists/std-list.service';
import { CurrentUser } from '../../services/users/current-user';
import { BasePage } from '../../ui/base/base-page';
import { PickFieldComponent } from '../../ui/form/pick-field.component';
import { SelectFieldComponent } from '../../ui/form/select-field.component';
import { ShownValueComponent } from '../../ui/form/shown-value.component';
import { TextFieldComponent } from '../../ui/form/text-field.component';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import type { Choice } from '../../ui/overlay/overlays.service';
import { reply } from '../../ui/overlay/reply';
import { pickRecord } from '../../ui/pickers/record-picker.modal';
import { accountPicker } from '../../ui/pickers/record-pickers';
import { NeededDirective } from '../../ui/form/needed.directive';

/**
 * Starting values for fields of a new case; `createCase` spreads them first, so an entered value
 * of the same name wins.
 */
const NEW = {
  source_sid: CaseSource.API,
  business_unit_sid: CaseBusinessUnit.ICO,
  business_area_sid: CaseBusinessArea.COATINGS,
  internal_status_sid: CaseInternalStatus.OPEN,
  customer_status_sid: CaseCustomerStatus.OPEN,
};

/** Takes down what a customer complains about. */
@Component({
  selector: 'page-new-case',
  imports: [
    FooterButtonComponent,
    IonContent,
    IonList,
    NeededDirective,
    PickFieldComponent,
    PopupHeaderComponent,
    SelectFieldComponent,
    ShownValueComponent,
    TextFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './new-case.page.html',
})
export class NewCasePage extends BasePage {
  /**
   * The function gathers all three holders of input, so input kept in a further field would have
   * to be added here to be covered.
   */
  readonly reply = reply<Case>(() => [this.case, this.symptoms(), this.chosenAccount()]);
  readonly account = input.required<Pick<Account, 'id' | 'name'>>();
  /**
   * Follows the `account` input but can be overwritten by `onAccountSelect`; a new value of the
   * input replaces the picked account again.
   */
  readonly chosenAccount = linkedSignal(() => ({ account_id: this.account().id, account_name: this.account().name }));
  readonly symptoms = signal<ReturnType<typeof chooseSymptom>>({});
  /**
   * A plain object that is changed in place. Nothing computed may depend on it, since a change to
   * it notifies no signal.
   */
  readonly case: Partial<Case> = {};

  private readonly addressService = inject(AddressService);
  private readonly caseService = inject(CaseService);
  private readonly contactService = inject(AccountContactService);
  private readonly stdLists = inject(StdListService);
  private readonly user = inject(CurrentUser).user;
  /**
   * An account without an id gives undefined instead of null, and for undefined the lists are not
   * read and stay empty.
   */
  private readonly accountId = computed(() => this.chosenAccount().account_id ?? undefined);

  // The case names them by the server's number, which those entered since the last sync do not have yet.
  readonly contacts = this.choices(this.accountId, async id => {
    // Takes the first result and stops listening, so a contact stored later appears only when the
    // list is read again. Inside the filter and the map, `id` is the contact's number and hides
    // the account's.
    const contacts = await firstValueFrom(this.contactService.findLocalAccountContacts(id));
    return contacts.filter(({ id }) => id).map(({ id, full_name }) => ({ value: id, text: full_name ?? '' }));
  });
  /**
   * Deleted addresses are left out by the query, and those without a server number by the filter,
   * for the same reason as with the contacts.
   */
  readonly addresses = this.choices(this.accountId, async account_id => {
    const addresses = await this.addressService.findLocalP({ account_id, deleted_at: null });
    return addresses.filter(({ id }) => id).map(({ id, address }) => ({ value: id, text: address ?? '' }));
  });
  readonly marketSalesUnits = this.items('SelectionCaseMarketingSalesUnit');
  /**
   * Each level below the first gets a function that reads the level above, not its current value,
   * so its choices follow later changes.
   */
  readonly symptomLevels = [
    this.symptomLevel(1, 'cases.form.symptomL1'),
    this.symptomLevel(2, 'cases.form.symptomL2', () => this.symptoms().symptom_level_1_sid),
    this.symptomLevel(3, 'cases.form.symptomL3', () => this.symptoms().symptom_level_2_sid),
  ];

  /**
   * The result of `chooseSymptom` is spread last so that it also overwrites the levels below. With
   * Product, Colour and Wrong shade chosen, picking Delivery at level 1 leaves levels 2 and 3
   * without a value. A new object is needed because a signal does not notify when it is given the
   * same one.
   */
  onSymptomSelect(level: 1 | 2 | 3, sid: string): void {
    this.symptoms.update(symptoms => ({ ...symptoms, ...chooseSymptom(level, sid) }));
  }

  async onAccountSelect(): Promise<void> {
    const account = await pickRecord(this.overlays, accountPicker);
    // Leaving the picker without a choice keeps the account and everything entered for it.
    if (!account) return;
    // Contact and address belong to the former account and would otherwise be stored with the new
    // one.
    Object.assign(this.case, { contact_id: null, address_id: null });
    this.chosenAccount.set({ account_id: account.id, account_name: account.name });
  }

  /**
   * Checks the input, stores the case, then reports success and answers with the stored record.
   * The toast and the answer come after the awaited write, so neither happens when it fails.
   */
  async createCase(): Promise<void> {
    // There is no await between this check and `perform`, so a second tap cannot slip in between
    // them.
    if (this.isBusy()) return;
    // Only the plain fields are checked; the symptoms and the account are not part of `this.case`.
    if (!this.caseService.validate(this.case)) {
      this.tellMissing('cases.message.info.validate');
      return;
    }
    await this.perform(async () => {
      const { account_id } = this.chosenAccount();
      // The account comes last, so the one chosen on the page counts whatever the other two hold.
      const entered = { ...this.case, ...this.symptoms(), account_id };
      // The reporter follows the entered values and cannot be replaced by them.
      const stored = await this.caseService.upsertLocalP({ ...NEW, ...entered, reporter_uuid: this.user()?.uuid });
      this.utility.presentI18nToast('cases.message.info.createSucceed', 'success');
      await this.reply.answer(stored);
    }, 'new-case');
  }

  /**
   * Bundles what the template needs to draw one level. `isOpen` is true at once for level 1, and
   * for the others as soon as the level above has a value.
   */
  private symptomLevel(level: 1 | 2 | 3, label: string, parent?: () => string | null | undefined) {
    const choices = this.items(`SelectionCaseSymptomLevel${level}`, parent);
    // The literal type makes this a known column name, such as `symptom_level_2_sid`, rather than
    // any string.
    const column = `symptom_level_${level}_sid` as const;
    return { level, label, column, choices, isOpen: () => !parent || !!parent() };
  }

  /** The items of a standard list; with a parent only those below it, and none before it is chosen. */
  private items(type: string, parent?: () => string | null | undefined): Signal<Choice<string>[]> {
    // Runs again whenever a signal read by `parent` changes. For level 2 with Product chosen it
    // gives the type `SelectionCaseSymptomLevel2` and the parent Product; without a parent value
    // it gives undefined, which stops the read.
    const condition = () => {
      if (!parent) return { type };
      const parent_stdlist_item_uuid = parent();
      return parent_stdlist_item_uuid ? { type, parent_stdlist_item_uuid } : undefined;
    };
    return this.choices(condition, async wanted =>
      (await this.stdLists.findLocalP(wanted)).map(({ uuid, value }) => ({ value: uuid, text: value })),
    );
  }

  /**
   * Turns an asynchronous read into a signal that starts as an empty list and is filled again each
   * time `params` yields something new. When the params change during a read, the outdated result
   * is dropped. It has to be called while the page is being constructed, because `resource` needs
   * the injection context.
   */
  private choices<P, V>(params: () => P | undefined, read: (params: P) => Promise<Choice<V>[]>): Signal<Choice<V>[]> {
    return resource<Choice<V>[], P | undefined>({
      params,
      // The cast holds because a resource does not run its loader while the params are undefined.
      loader: ({ params }) => read(params as P),
      defaultValue: [],
    }).value;
  }
}
