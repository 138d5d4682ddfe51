/*
 * Offers a searchable list of colours and answers with the tapped one at once, without a separate
 * confirmation. `prepareQuery` finds out which ids may be offered, and `getWhereQuery` adds them
 * to the condition of the base class. The template hands the whole component to the picker as its
 * list.
 */
import { Component, inject, input } from '@angular/core';
import type { ProductColor } from '../../data/entities/orders';
import type { LocalRuleQuery } from '../../data/sql/rule-query';
import { among } from '../../data/sql/rules';
import { ProductColorService } from '../../services/products/product-color.service';
import { ProductProductColorService } from '../../services/products/product-product-color.service';
import { narrowed } from '../../ui/base/list-query';
import { SearchListModalBase } from '../../ui/base/search-list-modal-base';
import { reply } from '../../ui/overlay/reply';
import { PickerComponent } from '../../ui/pickers/picker.component';

/** Picks a colour: of one product, of the named ones, or of all. */
@Component({
  selector: 'select-color',
  imports: [PickerComponent],
  template: `
    <app-picker
      [list]="this"
      rowText="name"
      title="orderDetail.selectColorModal.label"
      searchText="orderDetail.selectColorModal.searchColor"
      loadingText="orderDetail.selectColorModal.searcinghColor"
      emptyText="orderDetail.selectColorModal.noColorsFound"
      (picked)="onItemSelect($event)"
      (closed)="reply.close()"
    />
  `,
})
export class SelectColorPopup extends SearchListModalBase<ProductColor> {
  readonly productId = input<number>();
  readonly filterByIds = input<number[] | null>();
  readonly reply = reply<{ color: ProductColor }>();

  protected readonly dataSetService = inject(ProductColorService);
  private readonly productColors = inject(ProductProductColorService);
  /**
   * Undefined or null means no restriction. An empty array is truthy, so it still narrows the
   * query instead of offering all colours.
   */
  private offered?: number[] | null;

  override getWhereQuery(): LocalRuleQuery {
    const query = super.getWhereQuery();
    return this.offered ? narrowed(query, among('id', this.offered)) : query;
  }

  onItemSelect(color: ProductColor): Promise<void> {
    return this.reply.answer({ color });
  }

  protected override async prepareQuery(): Promise<void> {
    const productId = this.productId();
    // The assignment runs only while nothing is stored, so the colours of a product are looked up
    // once. A given product wins: `filterByIds` is read only without one.
    this.offered ??= productId
      ? await this.productColors.findProductColorIdsByProduct({ productId })
      : this.filterByIds();
  }
}
