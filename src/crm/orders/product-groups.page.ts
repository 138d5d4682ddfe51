import { Component, inject } from '@angular/core';
import type { ProductGroup } from '../../data/entities/orders';
import { ProductGroupService } from '../../services/products/product-group.service';
import { SearchListModalBase } from '../../ui/base/search-list-modal-base';
import { reply } from '../../ui/overlay/reply';
import { PickerComponent } from '../../ui/pickers/picker.component';

/** Picks a product group; those of all levels stand side by side. */
@Component({
  selector: 'page-product-groups',
  imports: [PickerComponent],
  template: `
    <app-picker
      [list]="this"
      title="directOrders.labels.productGroup"
      rowText="name"
      loadingText="products.messages.loadingMore"
      (picked)="reply.answer({ product_group: $event })"
      (closed)="reply.close()"
    />
  `,
})
export class ProductGroupsPage extends SearchListModalBase<ProductGroup> {
  readonly reply = reply<{ product_group: ProductGroup }>();
  protected readonly dataSetService = inject(ProductGroupService);
}
