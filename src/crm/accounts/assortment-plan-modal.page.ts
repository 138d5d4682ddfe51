/*
 * Edits one assortment plan in a dialog, either a given one or a new one for an account and the
 * current year. On opening, the working plan is set and the read of its stored row is started.
 * Picks and fields change the working plan only; saving validates it, copies its values onto the
 * stored record and then answers the opener with the plan.
 */
import { Component, inject, input, type OnInit } from '@angular/core';
import { IonContent, IonList } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { AssortmentPlan, type UnitType } from '../../data/entities/tasks';
import { AssortmentPlanService } from '../../services/accounts/assortment-plan.service';
import { UnitTypeService } from '../../services/crm/unit-type.service';
import { BasePage } from '../../ui/base/base-page';
import { RecordDraft } from '../../ui/base/record-draft';
import { NumberFieldComponent } from '../../ui/form/number-field.component';
import { PickFieldComponent } from '../../ui/form/pick-field.component';
import { SelectFieldComponent } from '../../ui/form/select-field.component';
import { StdListFieldComponent } from '../../ui/form/std-list-field.component';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { reply } from '../../ui/overlay/reply';
import { pickRecord, type RecordPicker } from '../../ui/pickers/record-picker.modal';
import { NeededDirective } from '../../ui/form/needed.directive';
import type { ListedPlan } from './account-columns';

const [FIRST_YEAR, LAST_YEAR] = [2017, 2039];

const unitTypePicker: RecordPicker<UnitType> = { service: UnitTypeService, title: 'unitTypes.label', text: 'name' };

/** Plans what an account is to buy of one kind of product in a month; a given plan is edited in place. */
@Component({
  selector: 'page-assortment-plan-modal',
  imports: [
    FooterButtonComponent,
    IonContent,
    IonList,
    NeededDirective,
    NumberFieldComponent,
    PickFieldComponent,
    PopupHeaderComponent,
    SelectFieldComponent,
    StdListFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './assortment-plan-modal.page.html',
})
export class AssortmentPlanModalPage extends BasePage implements OnInit {
  /**
   * Passed as a function because plan gets its value further down and can be replaced in ngOnInit;
   * read here, it would still be undefined.
   */
  readonly reply = reply<ListedPlan>(() => this.plan);
  readonly accountId = input<number>();
  readonly assortmentPlan = input<ListedPlan>();
  /**
   * Both ends count: 2039 - 2017 + 1 = 23 entries, from index 0 for 2017 to index 22 for 2039.
   */
  readonly years = Array.from({ length: LAST_YEAR - FIRST_YEAR + 1 }, (_, index) => FIRST_YEAR + index).map(value => ({
    value,
    text: String(value),
  }));
  plan: ListedPlan = new AssortmentPlan();

  private readonly planService = inject(AssortmentPlanService);
  /**
   * Stays null for a new plan, and store then begins with an empty record.
   */
  private asOpened: Promise<AssortmentPlan | null> = Promise.resolve(null);

  ngOnInit(): void {
    const isNew = { account_id: this.accountId(), year: new Date().getFullYear() };
    // The account and the current year go to a new plan only; a given one keeps its own.
    this.plan = this.assortmentPlan() ?? Object.assign(this.plan, isNew);
    const { uuid } = this.plan;
    // The read must start now and not at saving, or a later sync would be taken for the state the
    // user began with. Only store waits for it.
    if (uuid) this.asOpened = this.planService.findOneLocalP({ uuid });
  }

  async onUnitTypeSelect(): Promise<void> {
    const type = await pickRecord(this.overlays, unitTypePicker);
    // Closing the picker without a choice keeps the earlier one. The name is set for display and
    // for the answer; store leaves it out.
    if (type) Object.assign(this.plan, { unit_type_id: type.id, unit_type_name: type.name });
    this.redraw();
  }

  async createAssortmentPlan(): Promise<void> {
    // A new plan has no uuid until store ends, so a second run beside the first would add another
    // row.
    if (this.isBusy() || this.holdsFaults()) return;
    if (!this.planService.validate(this.plan)) {
      this.tellMissing('assortmentPlans.message.info.validate');
      return;
    }
    await this.perform(async () => {
      await this.store();
      // Comes after the store, so that a failed save gives no answer.
      await this.reply.answer(this.plan);
    }, 'assortment-plan');
  }

  /**
   * Compared with the plan as it was stored when the dialog opened: the given one may hold edits that an earlier dialog
   * left unsaved, and what a sync has brought since must stay.
   */
  private async store(): Promise<void> {
    const { account_id, unit_type_id, total_volume, total_value, year, month } = this.plan;
    const draft = new RecordDraft((await this.asOpened) ?? new AssortmentPlan());
    // Just these fields are taken over; whatever else the stored record holds stays as it was
    // read.
    Object.assign(draft.record, { account_id, unit_type_id, total_volume, total_value, year, month });
    // A new plan gets its uuid here, before it goes out as the answer.
    this.plan.uuid = (await draft.save(this.planService)).uuid;
  }
}
