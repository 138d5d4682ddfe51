/*
 * Draws a labelled row for adding people and one row for each person already in the list. The
 * component holds no selection of its own: both buttons just emit, and the parent changes its list
 * and passes it back in through the input.
 */
import { Component, input, output } from '@angular/core';
import { IonButton, IonIcon, IonItem, IonLabel } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { addCircleOutline, closeCircleOutline } from 'ionicons/icons';
import type { Person } from './attending';

/** People of one kind: a row that adds some, and below it each with a button that takes the person out. */
@Component({
  selector: 'app-people-field',
  imports: [IonButton, IonIcon, IonItem, IonLabel, TranslatePipe],
  template: `
    <ion-item button [detail]="false" lines="full" [attr.aria-label]="addLabel()" (click)="add.emit()">
      <ion-label>{{ label() }}</ion-label>
      <ion-icon slot="end" color="primary" [icon]="icons.addCircleOutline" aria-hidden="true" />
    </ion-item>
    @for (person of people(); track $index) {
      <ion-item lines="full" class="person">
        <ion-label class="ion-text-wrap">{{ person.name || ('common.na' | translate) }}</ion-label>
        <ion-button
          slot="end"
          fill="clear"
          color="medium"
          [attr.aria-label]="
            ('visitPlanningQuenta.message.dialog.removeAttendee.header' | translate) + ': ' + person.name
          "
          (click)="remove.emit($index)"
        >
          <ion-icon slot="icon-only" [icon]="icons.closeCircleOutline" aria-hidden="true" />
        </ion-button>
      </ion-item>
    }
  `,
  styles: `
    ion-item[button] ion-label {
      font-weight: 600;
    }

    .person {
      --padding-start: var(--app-space-5);
    }

    ion-button {
      min-width: 44px;
      margin: 0;
    }
  `,
})
export class PeopleFieldComponent {
  readonly label = input.required<string>();
  /**
   * Read out by screen readers in place of the visible label, so it should say what a tap on the
   * row does.
   */
  readonly addLabel = input.required<string>();
  /**
   * A person without a name is shown with the translated text for a missing value.
   */
  readonly people = input.required<Person[]>();
  readonly add = output();
  /** The position of the person. */
  readonly remove = output<number>();
  /**
   * Templates reach only members of the class, so the imported icons need a field.
   */
  readonly icons = { addCircleOutline, closeCircleOutline };
}
