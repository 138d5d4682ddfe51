import { Component, input, output } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { heart, heartOutline } from 'ionicons/icons';

/** Full while it is on. `text` is the key of what it does. */
@Component({
  selector: 'app-heart-button',
  imports: [IonButton, IonIcon, TranslatePipe],
  template: `
    @for (name of [text() | translate]; track name) {
      <ion-button
        fill="clear"
        [color]="isOn() ? 'danger' : 'medium'"
        [attr.aria-label]="name"
        [attr.aria-pressed]="isOn()"
        (click)="press.emit()"
      >
        <ion-icon slot="icon-only" [icon]="isOn() ? icons.on : icons.off" aria-hidden="true" />
      </ion-button>
    }
  `,
})
export class HeartButtonComponent {
  readonly isOn = input.required<boolean>();
  readonly text = input('favorites.mark');
  readonly press = output();
  readonly icons = { on: heart, off: heartOutline };
}
