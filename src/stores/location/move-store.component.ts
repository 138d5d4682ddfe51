import { Component, inject, input, output } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { locateOutline } from 'ionicons/icons';
import { permissions } from '../../ui/permissions/permissions';
import { StoreLocation } from './store-location';

/** Moves the store to where the user stands. Belongs beside its address; the page provides `StoreLocation`. */
@Component({
  selector: 'app-move-store',
  imports: [IonButton, IonIcon, TranslatePipe],
  template: `
    @if (may().update_addresses_field_cn_lat && may().update_addresses_field_cn_lon) {
      <ion-button fill="outline" [disabled]="isBlocked()" (click)="update()">
        <ion-icon slot="start" [icon]="icon" aria-hidden="true" />
        {{ 'visitExecution.checkIn.buttons.updateLocation' | translate }}
      </ion-button>
    }
  `,
  styles: `
    ion-button {
      margin: var(--app-space-2) var(--app-space-4);
    }
  `,
})
export class MoveStoreComponent {
  readonly isBlocked = input(false);
  /** The store has another place. */
  readonly updated = output();
  readonly may = permissions('update_addresses_field_cn_lat', 'update_addresses_field_cn_lon');
  readonly icon = locateOutline;
  private readonly location = inject(StoreLocation);

  async update(): Promise<void> {
    if (await this.location.update()) this.updated.emit();
  }
}
