import { Component, inject, input } from '@angular/core';
import { IonContent, IonList } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import type { Visit } from '../../data/entities/visits';
import { BasePage } from '../../ui/base/base-page';
import type { RecordDraft } from '../../ui/base/record-draft';
import { TextFieldComponent } from '../../ui/form/text-field.component';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { reply } from '../../ui/overlay/reply';
import { stepError } from '../../visits/visit/visit-steps';
import { type StepChanges, VisitStepsService } from './visit-steps.service';

/** Ends a visit with its notes. What was typed stays in the visit's form when the dialog is closed. */
@Component({
  selector: 'modal-visit-checkout',
  imports: [FooterButtonComponent, IonContent, IonList, PopupHeaderComponent, TextFieldComponent, TranslatePipe],
  template: `
    <app-popup-header [title]="'visits.form.checkout' | translate" (closed)="reply.close()" />
    <ion-content>
      <ion-list>
        <app-text-field
          [label]="'visits.form.visitNotes' | translate"
          [placeholder]="'visits.form.checkoutVisitNotes' | translate"
          [rows]="10"
          [(value)]="visit().record.visit_notes"
        />
      </ion-list>
    </ion-content>
    <app-footer-button [text]="'buttons.checkout' | translate" [disabled]="isBusy()" (press)="checkout()" />
  `,
})
export class VisitCheckoutModal extends BasePage {
  readonly reply = reply<StepChanges | undefined>();
  readonly visit = input.required<RecordDraft<Visit>>();
  private readonly steps = inject(VisitStepsService);

  async checkout(): Promise<void> {
    await this.perform(async () => {
      await this.reply.answer(await this.steps.checkOut(this.visit()));
    }, 'visit-checkout');
  }

  protected override tellFailure(error: unknown, section: string): Promise<unknown> {
    return this.handleError(...stepError(error, section, 'common.error.geolocation'));
  }
}
