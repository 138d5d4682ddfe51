/*
 * Lets the user tick one delivery address and answers only when Select is pressed. `prepareQuery`
 * collects the candidate ids, from the account or from the input, and `getWhereQuery` confines the
 * search to them. The tick follows the `chosen` signal, which the picker sets.
 */
import { TitleCasePipe } from '@angular/common';
import { Component, computed, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Address } from '../../data/entities/accounts';
import type { LocalRuleQuery } from '../../data/sql/rule-query';
import { AddressService } from '../../services/accounts/address.service';
import { among } from '../../data/sql/rules';
import { narrowed } from '../../ui/base/list-query';
import { SearchListModalBase } from '../../ui/base/search-list-modal-base';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { reply } from '../../ui/overlay/reply';
import { TickPickerComponent } from '../../ui/pickers/tick-picker.component';

/** Picks a delivery address: of an account, or among the named ones. */
@Component({
  selector: 'select-ship-to',
  imports: [FooterButtonComponent, TickPickerComponent, TitleCasePipe, TranslatePipe],
  template: `
    <app-tick-picker
      [list]="this"
      [title]="title() | translate"
      searchText="orderDetail.selectShipToModal.searchAddress"
      emptyText="orderDetail.selectShipToModal.noAddressesFound"
      loadingText="orderDetail.selectShipToModal.loadingMore"
      rowText="address"
      [isTicked]="isTicked"
      (picked)="chosen.set($event)"
      (closed)="reply.close()"
    >
      <app-footer-button
        [text]="'orderDetail.selectShipToModal.select' | translate | titlecase"
        (press)="reply.answer({ address: chosen() })"
      />
    </app-tick-picker>
  `,
})
export class SelectShipToPopup extends SearchListModalBase<Address> {
  readonly accountId = input<number>();
  readonly sapId = input<string | null>();
  readonly addressId = input<number | null>();
  /** The candidates when no account is named. */
  readonly addressIds = input<number[]>([]);
  /**
   * `address` is optional because `chosen` stays undefined until the user ticks something, even if
   * the current address is shown ticked.
   */
  readonly reply = reply<{ address?: Address }>();

  readonly chosen = signal<Address | undefined>(undefined);
  /**
   * With `addressId` 1, address 1 is ticked at first; once address 2 is chosen, only 2 is. It is
   * an arrow function because the template passes it on as a value and it still needs `this`.
   */
  readonly isTicked = ({ id }: Address): boolean => id === (this.chosen()?.id ?? this.addressId());
  readonly title = computed(() => `orderDetail.selectShipToModal.${this.accountId() ? 'label' : 'selectAddress'}`);
  override searchPropertyName = 'address';

  protected readonly dataSetService = inject(AddressService);
  /**
   * Always part of the query, also when empty, so it has to be filled before the query is built.
   */
  private candidates: number[] = [];

  override getWhereQuery(): LocalRuleQuery {
    return narrowed(super.getWhereQuery(), among('id', this.candidates));
  }

  protected override async prepareQuery(): Promise<void> {
    const accountId = this.accountId();
    // With an account, `addressIds` is ignored. The lookup takes null for a missing SAP id, so
    // undefined is turned into null.
    this.candidates = accountId
      ? await this.dataSetService.getShipToAddressIds({ accountId, sapId: this.sapId() ?? null })
      : this.addressIds();
  }
}
