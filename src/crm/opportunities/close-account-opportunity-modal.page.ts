/*
 * Asks for the reason why an opportunity is closed and, if competitors are passed in, which of
 * them won it. Each choice is merged into one signal through `add`, and confirming answers with
 * what that signal holds at that moment. Cancelling and closing both go through `reply.close()`
 * and pass no data along.
 */
import { Component, computed, input, signal } from '@angular/core';
import { IonList } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import type { Competitor } from '../../data/entities/links';
import type { StandardListItem } from '../../data/entities/system';
import { SelectFieldComponent } from '../../ui/form/select-field.component';
import { StdListFieldComponent } from '../../ui/form/std-list-field.component';
import { FooterAnswersComponent } from '../../ui/header/footer-answers.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { reply } from '../../ui/overlay/reply';

/**
 * All fields are optional because the answer is built up choice by choice, and a part that was
 * never chosen stays absent.
 */
export interface CloseReasonData {
  close_reason_id?: number | null;
  close_reason?: string | null;
  lost_to_competitor_id?: number | null;
}

/** Why an opportunity ends and, with `competitors`, to whom it was lost. */
@Component({
  selector: 'page-close-account-opportunity-modal',
  imports: [
    FooterAnswersComponent,
    IonList,
    PopupHeaderComponent,
    SelectFieldComponent,
    StdListFieldComponent,
    TranslatePipe,
  ],
  template: `
    <app-popup-header [title]="'opportunities.closeReason' | translate" (closed)="reply.close()" />
    <ion-list>
      <app-std-list-field
        label="opportunities.form.closeReason"
        type="SelectionOpportunityCloseReason"
        prefix="reason"
        [record]="reason"
        (picked)="onReasonSelect($event)"
      />
      @if (competitors()) {
        <app-select-field
          [label]="'opportunities.form.lostToCompetitor' | translate"
          [choices]="choices()"
          [value]="closeReasonData().lost_to_competitor_id"
          (valueChange)="add({ lost_to_competitor_id: $event })"
        />
      }
    </ion-list>
    <app-footer-answers
      [no]="'buttons.cancel' | translate"
      [yes]="'opportunities.closeOpportunity' | translate"
      (refused)="reply.close()"
      (confirmed)="reply.answer(closeReasonData())"
    />
  `,
})
export class CloseAccountOpportunityModalPage {
  readonly reply = reply<CloseReasonData>(() => this.closeReasonData());
  /**
   * Left out, it hides the competitor field; an empty list still shows the field, but with nothing
   * to choose.
   */
  readonly competitors = input<Competitor[]>();
  readonly closeReasonData = signal<CloseReasonData>({});
  /**
   * The fallback covers the case without competitors, when the field is not drawn.
   */
  readonly choices = computed(() => (this.competitors() ?? []).map(({ id, name }) => ({ value: id, text: name })));
  /** What the field shows. */
  readonly reason = {};

  /**
   * The id and its text are set in one step, so a second choice cannot leave the text of the first
   * beside the new id.
   */
  onReasonSelect({ id, value }: StandardListItem): void {
    this.add({ close_reason_id: id, close_reason: value });
  }

  /**
   * Later choices win and the others stay: after reason 2, adding competitor 3 keeps the reason.
   * The new object is what makes the signal notify its readers.
   */
  add(chosen: CloseReasonData): void {
    this.closeReasonData.update(data => ({ ...data, ...chosen }));
  }
}
