import { loadDemo } from '../../../backend/load-demo';
import { ProcessHooksService } from '../../background/hooks/process-hooks.service';
import { utcNow } from '../../core/dates';
import { DirectOrder, DirectOrderProduct } from '../../data/entities/orders';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { startSignedIn, storeRows } from '../testing';
import { PricelistService } from './pricelist.service';
import { PricingRuleService } from './pricing-rule.service';
import { ProductColorService } from './product-color.service';
import { ProductFilterService } from './product-filter.service';
import { ProductGroupService } from './product-group.service';
import { ProductProductColorService } from './product-product-color.service';
import { ProductProductFilterService } from './product-product-filter.service';
import { ProductProductGroupService } from './product-product-group.service';
import { ProductStoreTypeService } from './product-store-type.service';
import { ProductService } from './product.service';

const INACTIVE = 160002;

function demoOfAnn() {
  const data = loadDemo('sfa', 'demo');
  const user = data.users.find(({ username }) => username === 'demo')!;
  user.username = 'ann';
  data.resources['users'].find(({ uuid }) => uuid === user.uuid)!['username'] = 'ann';
  return data;
}

describe('the products of a sales-force user', () => {
  const data = demoOfAnn();
  let app: Awaited<ReturnType<typeof startSignedIn>>;

  beforeAll(async () => {
    app = await startSignedIn(data, { version: 'sfa-1.0.0' });
    await app.openDatabase('ann');
    for (const service of [
      PricelistService,
      ProductService,
      ProductFilterService,
      ProductProductFilterService,
      ProductColorService,
      ProductProductColorService,
      ProductGroupService,
      ProductProductGroupService,
      ProductStoreTypeService,
      PricingRuleService,
    ]) {
      await app.get<{ synchroniseOneWayP(): Promise<void> }>(service).synchroniseOneWayP();
    }
  });
  afterAll(() => app.backend.close());

  const live = (resource: string) => data.resources[resource].filter(row => !row.deleted_at);

  test('come from the price list of the edition and from those that surveys name, without inactive ones', async () => {
    const pricelist = (await app.get(PricelistService).findSalesForcePricelist())!;
    const asked = data.resources['survey-questions'].map(question => question['pricelist_id']);
    const wanted = live('products').filter(
      ({ pricelist_id, status_id }) =>
        status_id !== INACTIVE && (pricelist_id === pricelist.id || asked.includes(pricelist_id)),
    );
    const stored = await app.get(ProductService).findLocalP();
    expect(wanted.length).toBeGreaterThan(50);
    expect(stored.map(({ id }) => id).sort()).toEqual(wanted.map(({ id }) => id).sort());
  });

  test('all related tables arrive', async () => {
    for (const [service, resource] of [
      [ProductProductFilterService, 'product-product-filters'],
      [ProductProductColorService, 'product-product-colors'],
      [ProductColorService, 'product-colors'],
      [PricingRuleService, 'pricing-rules'],
    ] as const) {
      expect(await app.get<PricingRuleService>(service as never).countWhereP()).toBe(live(resource).length);
    }
  });

  test('are found by term, filter, colour and store type, each product once', async () => {
    const service = app.get(ProductService);
    const filters = app.get(ProductFilterService);
    const everything = await service.getProductFilters({});
    expect(everything.productIds).toHaveLength(await service.countWhereP());

    const [root] = (await filters.findFilterChildren()).filter(({ name }) => name === 'Facades');
    const { graph } = (await filters.getRootFilterMetaData({ filterId: root.id! }))!;
    const productFilterIds = await filters.getFilterTree({ filterId: root.id!, graph });
    expect(productFilterIds).toHaveLength(3);
    expect(await filters.lookUpFilterPath({ filterId: productFilterIds[1] })).toEqual([productFilterIds[1], root.id]);

    const facades = await service.getProductFilters({ productSearchTerm: 'kovar', productFilterIds });
    const products = await service.findLocalP();
    const names = facades.productIds.map(id => products.find(product => product.id === id)!.name);
    expect(new Set(names.map(name => name.replace(/ \d+ L.*/, '')))).toEqual(
      new Set(['Kovar Weather Guard', 'Kovar Sun Reflect', 'Kovar Dry Wall Seal']),
    );

    const [productColorId] = facades.colorIds;
    const coloured = await service.getProductFilters({ productFilterIds, productColorId });
    expect(coloured.colorIds).toEqual([productColorId]);
    const made = await app.get(ProductProductColorService).findProductIdsByColor({ productColorId });
    expect(coloured.productIds.filter(id => !made.includes(id))).toEqual([]);
    expect((await service.getProductFilters({ storeTypeId: 1 })).productIds).toEqual([]);
  });

  test('what an account ordered lately and what no filter leads to', async () => {
    const service = app.get(ProductService);
    const [ordered, unfiltered] = await service.findLocalP();
    const order = { account_id: 7, created_at: utcNow(), updated_at: utcNow() };
    await storeRows(app, DirectOrder, [
      { ...order, uuid: 'new', id: 1 },
      { ...order, uuid: 'old', id: 2, updated_at: '2020-01-01 00:00:00' },
    ]);
    const lines = [ordered, unfiltered].map(({ id }, at) => ({
      uuid: `${at}`,
      product_id: id!,
      direct_order_id: at + 1,
    }));
    await storeRows(app, DirectOrderProduct, lines);
    expect(await service.getRecentlyOrderedProductIds({ id: 7 })).toEqual([ordered.id]);
    expect(await service.getRecentlyOrderedProductIds({ id: 7, store_type_id: 1 })).toEqual([]);

    const before = await service.getUnfilteredProductsIds({});
    const links = app.get(ProductProductFilterService);
    await links.deleteLocalP(await links.findLocalP({ product_id: unfiltered.id }));
    expect(new Set(await service.getUnfilteredProductsIds({}))).toEqual(new Set([...before, unfiltered.id]));
  });

  test('have the prices of the list that takes the place of a deleted one', async () => {
    const { get, backend } = app;
    const old = (await get(PricelistService).findSalesForcePricelist())!;
    const successor = { ...backend.store.get('pricelists', old.uuid)!, uuid: 'successor', id: 999_999 };
    backend.switches.put({ resource: 'pricelists', rows: [{ uuid: old.uuid, deleted_at: utcNow() }, successor] });
    await get(PricelistService).synchroniseOneWayP();
    expect(await get(PricelistService).findSalesForcePricelist()).toMatchObject({ uuid: 'successor' });
    backend.switches.remove({ resource: 'pricelists', uuid: 'successor' });
    backend.switches.put({ resource: 'pricelists', rows: [{ uuid: old.uuid, deleted_at: null }] });
    await get(PricelistService).synchroniseOneWayP();
    expect(await get(PricelistService).findSalesForcePricelist()).toMatchObject({ uuid: old.uuid });
  });

  test('never have those of a list that was deleted before it began', async () => {
    const { get, backend } = app;
    const current = (await get(PricelistService).findSalesForcePricelist())!;
    const coming = {
      ...backend.store.get('pricelists', current.uuid)!,
      uuid: 'coming',
      id: 1,
      valid_from: '2999-01-01',
    };
    backend.switches.put({ resource: 'pricelists', rows: [coming] });
    await get(PricelistService).synchroniseOneWayP();
    const stored = () => get(PricelistService).getRepository().findOneBy({ uuid: 'coming' });
    expect((await stored())!.deleted_at).toBeNull();
    backend.switches.remove({ resource: 'pricelists', uuid: 'coming' });
    await get(PricelistService).synchroniseOneWayP();
    expect((await stored())!.deleted_at).toEqual(expect.any(String));
  });

  test('have no discount any more that the office has withdrawn', async () => {
    const rules = app.get(PricingRuleService);
    const [withdrawn, ...others] = await rules.findLocalP();
    app.backend.switches.put({ resource: 'pricing-rules', rows: [{ uuid: withdrawn.uuid, deleted_at: utcNow() }] });
    await rules.synchroniseOneWayP();
    expect(await rules.findLocalP({ deleted_at: null })).toHaveLength(others.length);
    expect(others.length).toBeGreaterThan(0);
  });

  test('go with their links once they are inactive; the links to store types stay', async () => {
    const service = app.get(ProductService);
    const [{ id, uuid }] = await service.findLocalP();
    const links = [ProductProductGroupService, ProductProductFilterService, ProductProductColorService];
    const count = (link: (typeof links)[number] | typeof ProductStoreTypeService) =>
      app.get<ProductStoreTypeService>(link as never).countWhereP({
        condition: 'AND',
        rules: [{ property: 'product_id', operator: '=', value: id }],
      });
    const storeTypes = await count(ProductStoreTypeService);
    expect(await Promise.all(links.map(count))).not.toContain(0);
    app.backend.switches.put({ resource: 'products', rows: [{ uuid, status_id: INACTIVE }] });
    await service.synchroniseOneWayP();
    expect(await service.findOneLocalP({ uuid })).toBeNull();
    expect(await Promise.all(links.map(count))).toEqual([0, 0, 0]);
    expect(await count(ProductStoreTypeService)).toBe(storeTypes);
  });

  test('also go when they become inactive right before all is read anew', async () => {
    const service = app.get(ProductService);
    const [{ uuid }] = await service.findLocalP();
    app.backend.switches.put({ resource: 'products', rows: [{ uuid, status_id: INACTIVE }] });
    await service.removeLatestSyncDate({ reset: true });
    await service.synchroniseOneWayP();
    expect(await service.findOneLocalP({ uuid })).toBeNull();
  });

  test('are downloaded anew by the hook, which fills what an older version did not store', async () => {
    const service = app.get(ProductService);
    const [product] = await service.findLocalP();
    await app.run(() => service.getRepository().update({ uuid: product.uuid }, { pack_size: null }));
    await app.get(ProcessHooksService).process();
    const filled = (await service.findOneLocalP({ uuid: product.uuid }))!;
    expect(filled.pack_size).toBe(product.pack_size);
    expect(filled.updated_at).toBe(product.updated_at);
    expect(filled.needsSync()).toBe(false);
    expect(await app.get(KeyValueStorage).get('add-new-field-to-products-table.ann')).toBeTruthy();
  });

  test("are left to the first download by the hook, which cannot tell yet which are the user's", async () => {
    await app.get(KeyValueStorage).remove('add-new-field-to-products-table.ann');
    await app.get(ProductService).removeLatestSyncDate();
    app.backend.switches.clear();
    await app.get(ProcessHooksService).process();
    expect(app.backend.switches.received('*/my-products')).toEqual([]);
  });
});
