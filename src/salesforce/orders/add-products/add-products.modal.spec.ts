/*
 * Opens the modal for adding products on stored rows and checks which products it lists and what
 * it answers. The fixture links products to filters, colours and an earlier order so that each way
 * of narrowing gives a different list. Filter trees are cached only after the modal has opened, so
 * open() makes it read them again before a test starts. Within a test the taps build on each
 * other, and the order of the steps matters.
 */
import { Account } from '../../../data/entities/accounts';
import {
  DirectOrder,
  DirectOrderProduct,
  Pricelist,
  Product,
  ProductColor,
  ProductFilter,
  ProductProductColor,
  ProductProductFilter,
  ProductStoreType,
} from '../../../data/entities/orders';
import { utcNow } from '../../../core/dates';
import { ProductFilterService } from '../../../services/products/product-filter.service';
import { openScreen, rowsOf } from '../../../testing/screen';
import { AddProductsModal } from './add-products.modal';

const live = { deleted_at: null };
/**
 * The defaults put a product in price list 5, which the modal is opened for, with packs of five. A
 * field in more replaces its default.
 */
const product = (id: number, name: string, more: Partial<Product> = {}) => ({
  ...{ id, name, uuid: `p${id}`, pricelist_id: 5, pack_size: 5, listprice: 10, ...live, ...more },
});

/**
 * Product 4 is passed as already selected and product 6 is in another price list, so neither may
 * be listed. Product 1 hangs on the child filter Matt, product 2 directly on its parent Inside.
 */
async function open() {
  const screen = await openScreen(AddProductsModal, {
    permissions: ['order_add_product_show_color_filter_tarvik_sfa_app'],
    inputs: { accountId: 3, pricelistId: 5, selectedProducts: [4] },
    rows: [
      rowsOf(Account, { id: 3, name: 'Shop' }),
      rowsOf(Product, product(1, 'Wall Matt'), product(2, 'Wall Satin'), product(3, 'Roof'), product(4, 'Ordered')),
      rowsOf(Product, product(5, 'Brush'), product(6, 'Other list', { pricelist_id: 6 })),
      rowsOf(ProductFilter, { id: 1, name: 'Inside', parent_id: null }, { id: 2, name: 'Matt', parent_id: 1 }),
      rowsOf(ProductFilter, { id: 3, name: 'Outside', parent_id: null }),
      rowsOf(ProductProductFilter, { product_id: 1, product_filter_id: 2 }, { product_id: 2, product_filter_id: 1 }),
      rowsOf(ProductProductFilter, { product_id: 3, product_filter_id: 3 }, { product_id: 4, product_filter_id: 3 }),
      rowsOf(ProductColor, { id: 21, name: 'Red' }),
      rowsOf(ProductProductColor, { product_id: 2, product_color_id: 21 }, { product_id: 3, product_color_id: 21 }),
      rowsOf(ProductStoreType, ...[1, 2, 3, 4, 5].map(product_id => ({ product_id, store_type_id: 1 }))),
      rowsOf(DirectOrder, { id: 40, uuid: 'old', account_id: 3, updated_at: utcNow(), ...live }),
      rowsOf(DirectOrderProduct, { direct_order_id: 40, product_id: 3, quantity: 1 }),
    ],
  });
  // A sync leaves the trees behind.
  await screen.get(ProductFilterService).cacheFilterPaths();
  // The modal reads its surroundings once and keeps them. Emptying the field makes the next reload
  // read them again, now with the cached trees.
  screen.page['surroundings'] = undefined;
  await screen.page.reload();
  await screen.settle();
  const listed = () => screen.texts('article .about button');
  return { screen, listed };
}

test('products are found by name, filters, colour and earlier orders', async () => {
  const { screen, listed } = await open();
  expect(listed()).toEqual(['Brush', 'Roof', 'Wall Matt', 'Wall Satin']);
  // The star stands for any characters between the two letters, so both walls match while Brush
  // and Roof do not.
  await screen.fill('Product...', 'w*t');
  expect(listed()).toEqual(['Wall Matt', 'Wall Satin']);
  await screen.tap('Clear');

  // Inside finds Wall Satin by its own link and Wall Matt through the child filter.
  await screen.tap('Inside');
  expect(listed()).toEqual(['Wall Matt', 'Wall Satin']);
  await screen.tap('Matt');
  expect(listed()).toEqual(['Wall Matt']);
  // The second tap on a chosen filter takes it off, and the list falls back to its parent.
  await screen.tap('Matt');
  expect(listed()).toEqual(['Wall Matt', 'Wall Satin']);

  await screen.tap('Color...');
  expect(screen.overlay().inputs).toEqual({ filterByIds: [21] });
  await screen.overlay().dismiss({ color: { id: 21, name: 'Red', uuid: 'c' } });
  await screen.settle();
  // Roof is red too, but lies under Outside. Colour and filter must both fit.
  expect(listed()).toEqual(['Wall Satin']);
  await screen.tap('Clear');
  await screen.page.onToggle(screen.page.showRecentlyOrderedProducts, true);
  await screen.settle();
  // Roof is the one product in the account's earlier order, which is stamped with the time of the
  // run.
  expect(listed()).toEqual(['Roof']);
  expect(screen.text()).not.toContain('Filters');
});

test('whole packs are chosen, and stay chosen while the list changes', async () => {
  const { screen, listed } = await open();
  expect(screen.text()).not.toMatch(/Add$/);
  await screen.tap('Wall Satin +');
  // Seven is no multiple of the pack size of five, so Add answers with a message and the modal
  // stays open.
  await screen.fill('Roof', '7');
  await screen.tap('Add');
  expect(screen.toasts.pop()).toContain('complete what is marked');
  // From 7 the step down goes to the next whole pack, 5, and not to 2.
  await screen.tap('Roof −');
  // This broken quantity is left behind when the search takes its row off the list. The answer has
  // no entry for product 1, and the modal can be closed.
  await screen.fill('Wall Matt', '7');
  await screen.fill('Product...', 'brush');
  expect(listed()).toEqual(['Brush']);
  await screen.tap('Brush +');
  await screen.tap('Brush +');
  await screen.tap('Add');
  // An array must match in length here, so an extra product would fail the test. Products 2 and 3
  // were chosen before the search and are still included.
  expect(screen.answers).toMatchObject([
    {
      products: [
        { id: 2, quantity: 5 },
        { id: 3, quantity: 5 },
        { id: 5, quantity: 10 },
      ],
    },
  ]);
});

test('an order of last year says why it is offered no products', async () => {
  const screen = await openScreen(AddProductsModal, {
    inputs: { accountId: 3, pricelistId: 5 },
    rows: [
      rowsOf(Pricelist, { id: 5, valid_from: '2024-01-01', valid_to: '2024-12-31' }),
      rowsOf(Product, product(1, 'Wall Matt', { valid_to: '2024-12-31' })),
    ],
  });
  // Both validity dates lie in the past, so the list is empty and the text gives the ended price
  // list as the reason.
  expect(screen.text()).toContain('The price list of this order has ended.');
});
