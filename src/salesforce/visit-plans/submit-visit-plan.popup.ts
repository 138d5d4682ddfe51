/*
 * Shows the figures of a plan with a field for notes below them, and answers with the notes when
 * the user confirms. Cancel and the header's close button both go through reply.close and answer
 * nothing. The popup does not submit the plan; that is left to the code that opened it.
 */
import { Component, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { CardComponent } from '../../ui/card/card.component';
import { PageColumnComponent } from '../../ui/card/page-column.component';
import { TextFieldComponent } from '../../ui/form/text-field.component';
import { FooterAnswersComponent } from '../../ui/header/footer-answers.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { reply } from '../../ui/overlay/reply';
import { type PlanFigures, PlanFiguresComponent } from '../../visits/plan-status/plan-figures.component';

/** Shows what the manager will see of the plan, and takes notes for him. */
@Component({
  selector: 'submit-visit-plan',
  imports: [
    CardComponent,
    FooterAnswersComponent,
    IonContent,
    PageColumnComponent,
    PlanFiguresComponent,
    PopupHeaderComponent,
    TextFieldComponent,
    TranslatePipe,
  ],
  template: `
    <app-popup-header [title]="'visitPlanningQuenta.submitVisitPlanPopup.label' | translate" (closed)="reply.close()" />
    <ion-content>
      <app-page-column>
        <app-card class="figures"><app-plan-figures [plan]="figures()" /></app-card>
        <app-card>
          <app-text-field
            [label]="'visitPlanReview.notes' | translate"
            [placeholder]="'visitPlanningQuenta.submitVisitPlanPopup.visitPlanNotes' | translate"
            [rows]="3"
            [(value)]="comment"
          />
        </app-card>
      </app-page-column>
    </ion-content>
    <app-footer-answers
      [no]="'common.buttons.cancel' | translate"
      [yes]="'visitPlanningQuenta.submit' | translate"
      (refused)="reply.close()"
      (confirmed)="reply.answer({ notes: comment() })"
    />
  `,
  styles: `
    .figures {
      padding: var(--app-space-1) var(--app-space-4);
    }
  `,
})
export class SubmitVisitPlanPopup {
  readonly figures = input.required<PlanFigures>();
  /**
   * The function reads the notes only when it is called. It has to stay a function, because
   * comment is declared below and does not exist yet while this field is being set.
   */
  readonly reply = reply<{ notes: string }>(() => this.comment());
  /**
   * Bound both ways to the text field. It starts as an empty string, so confirming without typing
   * answers with empty notes, not with null or undefined.
   */
  readonly comment = signal('');
}
