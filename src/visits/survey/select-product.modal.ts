/*
 * Lets the user search products and pick a single one. The component serves as the picker's list,
 * with search and basic query from the base class, and the picker's events go to reply, which
 * answers with the product or closes without one.
 */
import { Component, inject, input } from '@angular/core';
import type { Product } from '../../data/entities/orders';
import type { LocalRuleQuery } from '../../data/sql/rule-query';
import { is } from '../../data/sql/rules';
import { ProductService } from '../../services/products/product.service';
import { narrowed } from '../../ui/base/list-query';
import { SearchListModalBase } from '../../ui/base/search-list-modal-base';
import { reply } from '../../ui/overlay/reply';
import { PickerComponent } from '../../ui/pickers/picker.component';

/** Picks one of the products of a price list, or of all. */
@Component({
  selector: 'page-product',
  imports: [PickerComponent],
  template: `
    <app-picker
      [list]="this"
      title="products.label"
      rowText="name"
      loadingText="products.messages.loadingMore"
      (picked)="reply.answer($event)"
      (closed)="reply.close()"
    />
  `,
})
export class SelectProductModal extends SearchListModalBase<Product> {
  readonly reply = reply<Product>();
  readonly pricelistId = input<number | null>();
  protected readonly dataSetService = inject(ProductService);

  override getWhereQuery(): LocalRuleQuery {
    // A missing, null or zero price list adds no rule, so products of any list are offered; with
    // 12, those whose pricelist_id is 12.
    const pricelist = this.pricelistId();
    return narrowed(super.getWhereQuery(), ...(pricelist ? [is('pricelist_id', pricelist)] : []));
  }
}
