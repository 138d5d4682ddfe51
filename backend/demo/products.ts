import type { Customer } from './accounts.ts';
import { currencyId } from './accounts.ts';
import { itemId, itemIds } from './std-lists.ts';
import type { Team } from './users.ts';
import { countryId } from './words/countries.ts';
import { colours, productClusters, type ProductLine, productLines } from './words/products.ts';
import type { Stored, World } from './world.ts';

const SFA_APP = 180008;
const TRADE = 180001;
const PROMOTION = 180002;

export interface Assortment {
  pricelist: Stored;
  promotion: Stored;
  products: Stored[];
  /** Ids of the colours that a product is made in. */
  colours: Map<number, number[]>;
}

export function addProducts(world: World, customers: Customer[], team: Team): Assortment {
  const owner_id = team.by['manager']!.id;
  const { pricelist, promotion } = addPricelists(world, owner_id);
  const tree = addTree(world, owner_id);
  const palette = colours.map(name =>
    world.add('product-colors', { name, country_id: countryId[world.edition], ...validity(world), owner_id }),
  );
  const assortment: Assortment = { pricelist, promotion, products: [], colours: new Map() };
  const random = world.random('products');
  for (const line of productLines) {
    const node = tree.get(line.group.join('/'))!;
    const ofLine = line.tinted ? random.sample(palette, random.int(8, 24)) : [];
    const storeTypes = random.sample(itemIds('SelectionStoreTypes'), line.segment === 'ECN' ? 2 : 3);
    for (const size of line.sizes) {
      const product = world.add('products', {
        ...productColumns(world, line, size),
        pricelist_id: pricelist.id,
        product_group_id: node.group.id,
        owner_id,
      });
      assortment.products.push(product);
      assortment.colours.set(
        product.id,
        ofLine.map(({ id }) => id),
      );
      const link = (resource: string, columns: Record<string, unknown>) =>
        world.add(resource, { product_id: product.id, ...columns, owner_id });
      link('product-product-groups', { product_group_id: node.group.id });
      if (line.name !== 'Kovar Colour Fan') {
        link('product-product-filters', { product_filter_id: node.filter.id, ...validity(world) });
      }
      for (const store_type_id of storeTypes) link('product-store-types', { store_type_id });
      for (const { id } of ofLine) link('product-product-colors', { product_color_id: id, ...validity(world) });
    }
  }
  addPromotionProducts(world, assortment);
  addPricingRules(world, assortment, customers);
  for (const [at, name] of productClusters.entries()) {
    world.add('product-clusters', { name, code: `PC${String(at + 1).padStart(2, '0')}`, active: 1, owner_id });
  }
  return assortment;
}

function addPricelists(world: World, owner_id: number) {
  const year = world.now.getUTCFullYear();
  const add = (name: string, type_id: number, valid_from: string, valid_to: string | null) =>
    world.add('pricelists', {
      name,
      type_id,
      valid_from,
      valid_to,
      owner_id,
      status_id: 1,
      division_id: null,
      country_id: countryId[world.edition],
      currency_id: currencyId(world),
    });
  add(`Dealer price list ${year - 1}`, SFA_APP, `${year - 1}-01-01`, `${year - 1}-12-31`);
  const pricelist = add(`Dealer price list ${year}`, SFA_APP, `${year}-01-01`, null);
  const promotion = add('Season promotion', PROMOTION, `${year}-01-01`, null);
  add('Project price list', TRADE, `${year}-01-01`, null);
  return { pricelist, promotion };
}

/** Product groups and product filters are two trees of the same names. */
function addTree(world: World, owner_id: number): Map<string, { group: Stored; filter: Stored }> {
  const nodes = new Map<string, { group: Stored; filter: Stored }>();
  const add = (path: string, name: string, parent?: { group: Stored; filter: Stored }) => {
    const known = nodes.get(path);
    if (known) return known;
    const code = `G${String(nodes.size + 1).padStart(3, '0')}`;
    const common = { name, ...validity(world), owner_id };
    const node = {
      group: world.add('product-groups', { ...common, parent_id: parent?.group.id ?? 0, groupid: code, type_id: 1 }),
      filter: world.add('product-filters', {
        ...common,
        parent_id: parent?.filter.id ?? null,
        code,
        country_id: countryId[world.edition],
      }),
    };
    nodes.set(path, node);
    return node;
  };
  for (const { group } of productLines) add(group.join('/'), group[1], add(group[0], group[0]));
  return nodes;
}

function productColumns(world: World, line: ProductLine, size: number) {
  const random = world.random(`product ${line.name} ${size}`);
  const listprice = price(world, line.price * (size ? size * (1 - size / 120) : 1));
  const currency = world.edition === 'sfa' ? 'VND' : 'EUR';
  return {
    name: size ? `${line.name} ${size} L` : line.name,
    description: line.description,
    remarks: null,
    external_id: random.digits(7),
    listprice,
    listprice_currency: currency,
    costprice: price(world, (listprice * 0.55) / rate(world)),
    costprice_currency: currency,
    status_id: itemId('SelectionProductsStatus', random.chance(0.04) ? 'Inactive' : 'Active'),
    volume: size ? Math.max(1, Math.round(size * 1.35)) : 1,
    pack_size: size === 0 ? 10 : size <= 1 ? 6 : size <= 5 ? 4 : 1,
    user_discount_allowed: line.segment === 'ECN' ? 0 : 1,
    segment_id: itemId('SelectionOpportunitySegment', line.segment),
    ...validity(world),
  };
}

/** Every tinted product once more for each of its colours, as some back offices keep them. */
export function addManyProducts(world: World, assortment: Assortment, count: number): Assortment {
  const names = new Map(world.rows('product-colors').map(({ id, name }) => [id, name]));
  const variants = assortment.products.flatMap(product =>
    assortment.colours.get(product.id)!.map(colour => ({ product, colour })),
  );
  const links = ['product-product-groups', 'product-product-filters', 'product-store-types'].map(resource => ({
    resource,
    byProduct: new Map(world.rows(resource).map(link => [link['product_id'], link])),
  }));
  const products = Array.from({ length: count }, (_, at) => {
    const { product, colour } = variants[at % variants.length]!;
    const series = Math.floor(at / variants.length);
    const name = `${product['name']} ${names.get(colour)}${series ? ` series ${series + 1}` : ''}`;
    const variant = world.add('products', copy(product, { name, external_id: `${product['external_id']}-${at}` }));
    for (const { resource, byProduct } of links) {
      const link = byProduct.get(product.id);
      if (link) world.add(resource, copy(link, { product_id: variant.id }));
    }
    return variant;
  });
  return { ...assortment, products, colours: new Map(products.map(({ id }) => [id, []])) };
}

function copy({ id: _id, uuid: _uuid, updated_at: _updated, ...columns }: Stored, changes: Partial<Stored>) {
  return { ...columns, ...changes };
}

function addPromotionProducts(world: World, { products, promotion }: Assortment): void {
  for (const product of products.filter((_, at) => at % 7 === 0)) {
    const changes = {
      name: `${product['name']} promo pack`,
      external_id: `${product['external_id']}P`,
      listprice: price(world, (Number(product['listprice']) * 0.85) / rate(world)),
      pricelist_id: promotion.id,
    };
    world.add('products', copy(product, changes));
  }
}

function addPricingRules(world: World, { products }: Assortment, customers: Customer[]): void {
  const random = world.random('pricing rules');
  const year = world.now.getUTCFullYear();
  const add = (rule: Record<string, unknown>) =>
    world.add('pricing-rules', {
      account_id: null,
      account_group_id: null,
      product_id: null,
      product_group_id: null,
      start_date: `${year}-01-01`,
      end_date: `${year}-12-31`,
      country_id: countryId[world.edition],
      ...rule,
    });
  const [netPrice, percentage, scale] = [9990001, 9990002, 9990003];
  const groups = world.rows('product-groups').filter(group => group['parent_id'] === 0);
  for (const accountGroup of world.rows('account-groups').slice(0, 4)) {
    for (const group of random.sample(groups, 3)) {
      add({
        pricing_rule_type_id: percentage,
        account_group_id: accountGroup.id,
        product_group_id: group.id,
        value: random.pick([3, 5, 7.5, 10]),
      });
    }
  }
  for (const { account } of random.sample(customers, 60)) {
    const product = random.pick(products);
    const net = random.chance(0.5);
    const value = net ? price(world, (Number(product['listprice']) * 0.82) / rate(world)) : random.pick([5, 8, 12, 15]);
    add({ pricing_rule_type_id: net ? netPrice : percentage, account_id: account.id, product_id: product.id, value });
  }
  for (const { account } of random.sample(customers, 25)) {
    add({
      pricing_rule_type_id: percentage,
      account_id: account.id,
      product_group_id: random.pick(groups).id,
      value: random.pick([2, 4, 6]),
    });
  }
  add({
    pricing_rule_type_id: scale,
    account_group_id: world.rows('account-groups')[0]!.id,
    product_group_id: groups[0]!.id,
    value: 100,
  });
  add({
    pricing_rule_type_id: percentage,
    account_id: customers[0]!.account.id,
    product_group_id: groups[0]!.id,
    value: 20,
    start_date: `${year - 1}-01-01`,
    end_date: `${year - 1}-12-31`,
  });
}

const rate = (world: World) => (world.edition === 'sfa' ? 12_000 : 1);

/** Euro as the territory writes prices: whole thousands of dong, or cents. */
function price(world: World, euro: number): number {
  const amount = euro * rate(world);
  return world.edition === 'sfa' ? Math.round(amount / 1000) * 1000 : Math.round(amount * 100) / 100;
}

const validity = (world: World) => ({ valid_from: `${world.now.getUTCFullYear() - 2}-01-01`, valid_to: null });
