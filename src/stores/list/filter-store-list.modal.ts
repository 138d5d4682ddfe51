import { Component, inject, input, linkedSignal, signal } from '@angular/core';
import { IonContent, IonList } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { AccountService } from '../../services/accounts/account.service';
import { StdListService } from '../../services/standard-lists/std-list.service';
import { MultiSelectFieldComponent } from '../../ui/form/multi-select-field.component';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import type { Choice } from '../../ui/overlay/overlays.service';
import { reply } from '../../ui/overlay/reply';

/** Ids of standard-list items; none stands for any. */
export interface StoreFilters {
  storeTypes: number[];
  storeStatus: number[];
}

/** Narrows the list of stores by the types and states that occur among them. */
@Component({
  selector: 'filter-store-list',
  imports: [FooterButtonComponent, IonContent, IonList, MultiSelectFieldComponent, PopupHeaderComponent, TranslatePipe],
  template: `
    <app-popup-header [title]="'common.filterBy' | translate" (closed)="reply.close()" />
    <ion-content>
      <ion-list>
        <app-multi-select-field
          [label]="'storeList.filter.storeTypes.label' | translate"
          [choices]="typeChoices()"
          [(value)]="types"
        />
        <app-multi-select-field
          [label]="'storeList.filter.storeStatus.label' | translate"
          [choices]="statusChoices()"
          [(value)]="status"
        />
      </ion-list>
    </ion-content>
    <app-footer-button
      [text]="'common.buttons.ok' | translate"
      (press)="reply.answer({ storeTypes: types(), storeStatus: status() })"
    />
  `,
})
export class FilterStoreListComponent {
  readonly storeTypes = input<number[]>([]);
  readonly storeStatus = input<number[]>([]);
  readonly reply = reply<StoreFilters>();
  readonly types = linkedSignal(() => this.storeTypes());
  readonly status = linkedSignal(() => this.storeStatus());
  readonly typeChoices = signal<Choice<number>[]>([]);
  readonly statusChoices = signal<Choice<number>[]>([]);

  private readonly stdLists = inject(StdListService);

  constructor() {
    const accounts = inject(AccountService);
    void this.choices('SelectionStoreTypes', accounts.getAccountStoreTypes()).then(this.typeChoices.set);
    void this.choices('SelectionAccountStatus', accounts.getAccountStatusTypes()).then(this.statusChoices.set);
  }

  private async choices(type: string, used: Promise<number[]>): Promise<Choice<number>[]> {
    const [items, ids] = await Promise.all([this.stdLists.findLocalStdListP(type), used]);
    return items
      .filter(({ id }) => ids.includes(Number(id)))
      .map(({ id, i18n_key }) => ({ value: Number(id), text: i18n_key! }));
  }
}
