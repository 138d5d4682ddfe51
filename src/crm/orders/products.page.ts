import { Component, computed, inject, signal } from '@angular/core';
import { IonButton, IonButtons, IonIcon, IonToolbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { close } from 'ionicons/icons';
import type { Product, ProductGroup } from '../../data/entities/orders';
import type { LocalRuleQuery } from '../../data/sql/rule-query';
import { is } from '../../data/sql/rules';
import { ProductGroupService } from '../../services/products/product-group.service';
import { ProductService } from '../../services/products/product.service';
import { narrowed } from '../../ui/base/list-query';
import { SearchListModalBase } from '../../ui/base/search-list-modal-base';
import { PickFieldComponent } from '../../ui/form/pick-field.component';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { reply } from '../../ui/overlay/reply';
import { pickRecord, type RecordPicker } from '../../ui/pickers/record-picker.modal';
import { TickPickerComponent } from '../../ui/pickers/tick-picker.component';

/** Groups of all levels stand side by side. */
const groupPicker: RecordPicker<ProductGroup> = {
  service: ProductGroupService,
  title: 'directOrders.labels.productGroup',
  loadingText: 'products.messages.loadingMore',
  text: 'name',
};

/**
 * Picks products for an order. What was ticked before a search stays chosen but shows no tick, so a product can be
 * chosen again for a line of its own.
 */
@Component({
  selector: 'page-products',
  imports: [
    FooterButtonComponent,
    IonButton,
    IonButtons,
    IonIcon,
    IonToolbar,
    PickFieldComponent,
    TickPickerComponent,
    TranslatePipe,
  ],
  template: `
    <app-tick-picker
      [list]="this"
      [title]="'products.label' | translate"
      searchText="forms.placeholders.search"
      emptyText="common.empty"
      loadingText="products.messages.loadingMore"
      rowText="name"
      [isTicked]="isTicked"
      (picked)="onItemSelect($event)"
      (closed)="reply.close()"
    >
      <ion-toolbar>
        <app-pick-field
          [label]="'directOrders.labels.productGroup' | translate"
          [value]="selectedProductGroup()?.name"
          (pick)="onProductGroupSelect()"
        />
        @if (selectedProductGroup()) {
          <ion-buttons slot="end">
            <ion-button
              [attr.aria-label]="
                ('buttons.clear' | translate) + ': ' + ('directOrders.labels.productGroup' | translate)
              "
              (click)="clearProductGroupSelection()"
            >
              <ion-icon slot="icon-only" [icon]="icon" aria-hidden="true" />
            </ion-button>
          </ion-buttons>
        }
      </ion-toolbar>
      <app-footer-button
        [text]="('buttons.select' | translate) + count()"
        (press)="reply.answer({ products: selectedProducts() })"
      />
    </app-tick-picker>
  `,
})
export class ProductsPage extends SearchListModalBase<Product> {
  readonly reply = reply<{ products: Product[] }>(() => this.selectedProducts().map(({ id }) => id));
  readonly selectedProducts = signal<Product[]>([]);
  readonly selectedProductGroup = signal<ProductGroup | undefined>(undefined);
  readonly count = computed(() => (this.selectedProducts().length ? ` (${this.selectedProducts().length})` : ''));
  readonly isTicked = (product: Product): boolean => this.selectedProducts().includes(product);
  readonly icon = close;
  protected readonly dataSetService = inject(ProductService);

  override getWhereQuery(): LocalRuleQuery {
    const group = this.selectedProductGroup()?.id;
    return narrowed(super.getWhereQuery(), ...(group ? [is('product_group_id', group)] : []));
  }

  onItemSelect(product: Product): void {
    this.selectedProducts.update(chosen =>
      chosen.includes(product) ? chosen.filter(({ id }) => id !== product.id) : [...chosen, product],
    );
  }

  async onProductGroupSelect(): Promise<void> {
    const group = await pickRecord(this.overlays, groupPicker);
    if (group) await this.filterBy(group);
  }

  clearProductGroupSelection(): Promise<void> {
    return this.filterBy(undefined);
  }

  private async filterBy(group?: ProductGroup): Promise<void> {
    this.selectedProductGroup.set(group);
    await this.reload();
  }
}
