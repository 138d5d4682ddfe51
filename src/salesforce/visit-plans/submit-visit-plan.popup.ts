import { Component, input, signal } from '@angular/core';
import { IonButton, IonContent, IonFooter, IonToolbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { CardComponent } from '../../ui/card/card.component';
import { PageColumnComponent } from '../../ui/card/page-column.component';
import { TextFieldComponent } from '../../ui/form/text-field.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { reply } from '../../ui/overlay/reply';
import { type PlanFigures, PlanFiguresComponent } from '../plan-status/plan-figures.component';

/** Shows what the manager will see of the plan, and takes notes for him. */
@Component({
  selector: 'submit-visit-plan',
  imports: [
    CardComponent,
    IonButton,
    IonContent,
    IonFooter,
    IonToolbar,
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
    <ion-footer>
      <ion-toolbar>
        <div class="answers">
          <ion-button fill="outline" color="medium" (click)="reply.close()">
            {{ 'common.buttons.cancel' | translate }}
          </ion-button>
          <ion-button color="success" (click)="reply.answer({ notes: comment() })">
            {{ 'visitPlanningQuenta.submit' | translate }}
          </ion-button>
        </div>
      </ion-toolbar>
    </ion-footer>
  `,
  styles: `
    .figures {
      padding: var(--app-space-1) var(--app-space-4);
    }
  `,
})
export class SubmitVisitPlanPopup {
  readonly figures = input.required<PlanFigures>();
  readonly reply = reply<{ notes: string }>();
  readonly comment = signal('');
}
