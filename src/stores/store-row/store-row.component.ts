import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** A store read with `storeJoins`, or a visit read with its store. */
export interface ShownStore {
  name?: string;
  primary_address?: string | null;
  account_id?: number | null;
  account_uuid?: string | null;
  account_name?: string | null;
  account_primary_address?: string | null;
  address_address?: string | null;
  contact_full_name?: string | null;
  contact_phone?: string | null;
  status_i18n_key?: string | null;
  last_visit?: string | null;
}

export type StoreLine = 'phone' | 'status' | 'lastVisit';

export const storeAddress = (store: ShownStore): string | null =>
  store.address_address || store.primary_address || store.account_primary_address || null;

/** The store of a row, by name, address and main contact: `<app-store-row [store]="row" [lines]="['lastVisit']" />`. */
@Component({
  selector: 'app-store-row',
  imports: [TranslatePipe],
  templateUrl: './store-row.component.html',
  styleUrl: './store-row.component.css',
})
export class StoreRowComponent {
  readonly store = input.required<ShownStore>();
  /** What is told beyond address and contact. */
  readonly lines = input<StoreLine[]>([]);
  readonly nameOnly = input(false);
  /** Key of what stands in place of an address, as a warning. */
  readonly missingAddress = input('');
  /** Key of what stands for a store that is not on the device. */
  readonly goneText = input('accounts.message.info.noAccess');

  protected readonly name = computed(() => this.store().account_name ?? this.store().name);
  protected readonly address = computed(() => storeAddress(this.store()));
  /** A visit whose store is deleted or belongs to others by now. */
  protected readonly isGone = computed(() => 'account_id' in this.store() && !this.store().account_uuid);
}
