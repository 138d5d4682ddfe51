import { Product } from '../../data/entities/orders';
import { openScreen, rowsOf } from '../../testing/screen';
import { ProductsPage } from './products.page';

const product = (id: number, name: string, product_group_id: number) => ({
  uuid: `p${id}`,
  id,
  name,
  product_group_id,
});

test('products are chosen across searches and groups, in the order of the taps', async () => {
  const screen = await openScreen(ProductsPage, {
    rows: [rowsOf(Product, product(1, 'Primer', 4), product(2, 'Varnish', 5), product(3, 'Wall paint', 5))],
  });
  await screen.fill('Wall paint', true);
  await screen.fill('Varnish', true);
  await screen.fill('Varnish', false);
  await screen.tap('Product Group');
  await screen.overlay().dismiss({ uuid: 'g', id: 4, name: 'Bases' });
  await screen.settle();
  expect(screen.texts('ion-checkbox')).toEqual(['Primer']);
  await screen.fill('Primer', true);
  await screen.tap('Clear: Product Group');
  expect(screen.texts('ion-checkbox')).toHaveLength(3);
  await screen.tap('Select (2)');
  expect(screen.answers).toEqual([
    { products: [expect.objectContaining({ id: 3 }), expect.objectContaining({ id: 1 })] },
  ]);
});
