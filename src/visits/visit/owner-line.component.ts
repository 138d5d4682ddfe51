import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { warningOutline } from 'ionicons/icons';

/** The account's name, or why a visit without its account can't be opened: `<app-owner-line [name]="visit.account_name" />`. */
@Component({
  selector: 'app-owner-line',
  imports: [IonIcon, TranslatePipe],
  template: `
    @if (name(); as name) {
      {{ name }}
    } @else {
      <span><ion-icon [icon]="icon" aria-hidden="true" /> {{ 'visits.ownerChangedOrDeleted' | translate }}</span>
    }
  `,
  styles: `
    :host {
      display: block;
    }

    span {
      display: flex;
      gap: var(--app-space-2);
      color: var(--ion-color-warning);
      font-size: var(--app-text-small);
      font-weight: 500;
    }

    ion-icon {
      flex: none;
      font-size: 1.125rem;
    }
  `,
})
export class OwnerLineComponent {
  readonly name = input<string | null>();
  readonly icon = warningOutline;
}
