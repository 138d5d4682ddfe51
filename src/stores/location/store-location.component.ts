import { Component, inject, input, output } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { locateOutline } from 'ionicons/icons';
import { permissions } from '../../ui/permissions/permissions';
import { storeAddress } from '../store-row/store-row.component';
import { StoreLocation } from './store-location';

/** How far the store is, what is not known of that, and the way to set its place. The page provides `StoreLocation`. */
@Component({
  selector: 'app-store-location',
  imports: [IonButton, IonIcon, TranslatePipe],
  template: `
    <div>
      @if (location.isKnown() && location.distance() !== null) {
        <p>{{ 'visitExecution.checkIn.messages.currentDistance' | translate: { value: location.distance() } }}</p>
      }
      @if (location.search(); as search) {
        @if (!location.place()) {
          <p role="status">
            {{
              (search === 'running'
                ? 'visitExecution.checkIn.messages.locating'
                : 'visitExecution.checkIn.messages.failedLocation'
              ) | translate
            }}
          </p>
        }
      }
      @if (!location.isKnown()) {
        <p>
          {{
            (hasAddress()
              ? 'visitExecution.checkIn.messages.noLocationKnown'
              : 'visitExecution.checkIn.messages.noMainAddress'
            ) | translate
          }}
        </p>
      }
      <ng-content />
    </div>
    @if (may().update_addresses_field_cn_lat && may().update_addresses_field_cn_lon) {
      <ion-button fill="outline" [disabled]="isBlocked()" (click)="update()">
        <ion-icon slot="start" [icon]="icon" aria-hidden="true" />
        {{ 'visitExecution.checkIn.buttons.updateLocation' | translate }}
      </ion-button>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      gap: var(--app-space-2) var(--app-space-4);
      padding: var(--app-space-3) var(--app-space-4);
    }

    div {
      flex: 1 1 16rem;
    }

    p {
      margin: 0 0 var(--app-space-1);
    }
  `,
})
export class StoreLocationComponent {
  readonly isBlocked = input(false);
  /** The store has another place. */
  readonly updated = output();
  readonly location = inject(StoreLocation);
  readonly may = permissions('update_addresses_field_cn_lat', 'update_addresses_field_cn_lon');
  readonly icon = locateOutline;

  hasAddress(): boolean {
    const store = this.location.store();
    return !!store && !!storeAddress(store);
  }

  async update(): Promise<void> {
    if (await this.location.update()) this.updated.emit();
  }
}
