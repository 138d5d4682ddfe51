/*
 * Keeps the quantities tapped or typed in a product list and gathers the valid ones as chosen
 * products. Adding, subtracting and typing all end in one private step that records the row's
 * quantity, marks or clears its error and, if the quantity is right, updates the choice. Row
 * quantities and errors are dropped when the list shows other rows, while the choice is kept. The
 * logger is injected in a field, so an instance has to be created in an injection context.
 */
import { computed, inject, signal } from '@angular/core';
import { LoggerService } from '../../../core/logger.service';
import type { Product } from '../../../data/entities/orders';
import type { ChosenProduct } from '../order-lines';
import { isWholePacks, onePackLess, onePackMore, typedQuantity } from '../pack-size';

const actions = {
  plus: ['add-product-plus-button', 'User has pressed add'],
  minus: ['add-product-subtract-button', 'User has pressed subtract'],
  typed: ['add-product-input-quantity', 'User has entered a quantity manually'],
} as const;

const without = <K, V>(map: ReadonlyMap<K, V>, key: K): Map<K, V> => new Map([...map].filter(([each]) => each !== key));

/** The products chosen so far. They stay while the list below changes; its rows begin at nought each time. */
export class ProductCart {
  private readonly newProducts = signal<ReadonlyMap<number, Product & ChosenProduct>>(new Map());
  private readonly hasError = signal<ReadonlySet<number>>(new Set());
  private readonly listed = signal<ReadonlyMap<number, number>>(new Map());
  private readonly logger = inject(LoggerService);

  readonly hasErrors = computed(() => this.hasError().size > 0);
  readonly hasListed = computed(() => [...this.listed().values()].some(quantity => quantity > 0));
  readonly products = computed(() => [...this.newProducts().values()].sort((a, b) => a.id! - b.id!));

  quantityOf({ id }: Product): number {
    // Nought for a row not touched since the rows last began, even if its product is already
    // chosen.
    return this.listed().get(id!) ?? 0;
  }

  isWrong(product: Product): boolean {
    return !isWholePacks(this.quantityOf(product), product.pack_size);
  }

  /** The list shows other rows. A wrong quantity goes with its row: nobody could put it right any more. */
  startRows(): void {
    this.listed.set(new Map());
    this.hasError.set(new Set());
  }

  add(product: Product, colorId?: number | null): void {
    this.log(product, 'plus');
    this.take(product, onePackMore(this.quantityOf(product), product.pack_size), colorId);
  }

  subtract(product: Product, colorId?: number | null): void {
    // Read before the quantity changes, as the next step may clear the error: the log is to tell
    // the state the user acted on.
    const hadError = this.hasError().has(product.id!);
    this.take(product, onePackLess(this.quantityOf(product), product.pack_size), colorId);
    this.log(product, 'minus', hadError);
  }

  /** An emptied field counts as nought; what can be no quantity changes nothing. */
  checkIfValidQuantity(product: Product, text: string, colorId?: number | null): void {
    const quantity = text ? typedQuantity(text) : 0;
    const hadError = this.hasError().has(product.id!);
    if (quantity !== null) this.take(product, quantity, colorId);
    this.log(product, 'typed', hadError);
  }

  private take(product: Product, quantity: number, colorId?: number | null): void {
    const id = product.id!;
    this.listed.update(listed => new Map(listed).set(id, quantity));
    const isWrong = this.isWrong(product);
    // The id is taken out and put back only if it is wrong. A new set is made each time, because a
    // signal given the same object would not notify its readers.
    this.hasError.update(ids => new Set([...ids].filter(each => each !== id).concat(isWrong ? [id] : [])));
    // The earlier choice stands: if 6 was accepted and a 7 is then refused, the product stays
    // chosen with 6.
    if (isWrong) return;
    const chosen = { ...product, quantity, product_color_id: colorId ?? null } as Product & ChosenProduct;
    // Keyed by id, so a new quantity or colour replaces the product's earlier entry; nought takes
    // it out.
    this.newProducts.update(products => (quantity ? new Map(products).set(id, chosen) : without(products, id)));
  }

  /**
   * Adding logs before the change and can use the default; the other two log after it and pass the
   * earlier error themselves.
   */
  private log({ id, uuid }: Product, action: keyof typeof actions, hadError = this.hasError().has(id!)): void {
    const selected = [...this.newProducts().keys()].map(String);
    const [section, message] = actions[action];
    const details = {
      ...{ section, product_id: id, product_uuid: uuid, has_errors: hadError },
      ...{ selected_products_number: selected.length, selected_products: JSON.stringify(selected) },
      has_error_list: JSON.stringify([...this.hasError()]),
    };
    void this.logger.debug(details, message);
  }
}
