import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { storeAddress } from '../store-row/store-row.component';
import { StoreLocation } from './store-location';

/** How far the store is, and what is not known of that. The page provides `StoreLocation`. */
@Component({
  selector: 'app-store-location',
  imports: [TranslatePipe],
  template: `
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
  `,
  styles: `
    :host {
      display: block;
      padding: var(--app-space-3) var(--app-space-4);
    }

    p {
      margin: 0 0 var(--app-space-1);
    }
  `,
})
export class StoreLocationComponent {
  readonly location = inject(StoreLocation);

  hasAddress(): boolean {
    const store = this.location.store();
    return !!store && !!storeAddress(store);
  }
}
