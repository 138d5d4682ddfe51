/*
 * Chooses the locally stored pricing rule that applies to a product for an account and prices the
 * product with it. A question about one product takes the same path as one about many: read the
 * product groups with their ancestors, read the candidate rules of the day, index them by scope,
 * then try each product's scopes from the most particular to the least. The groups must be read
 * before the rules, because the ancestors' ids are part of the rule query. The arithmetic itself
 * is left to productPrice.
 */
import { Injectable, inject } from '@angular/core';
import dayjs from 'dayjs';
import { addSeconds, DATE_FORMAT } from '../../core/dates';
import { PricingRuleType, type PricingRule, type Product, type ProductGroup } from '../../data/entities/orders';
import { allOf, among, anyOf, live, where } from '../../data/sql/rules';
import { PricingRuleService } from './pricing-rule.service';
import { ProductGroupService } from './product-group.service';
import { type PriceTerms, productPrice } from './product-price';

type Id = number | null | undefined;
type PricedProduct = { id?: Id; product_group_id?: Id };
type Groups = Map<Id, ProductGroup>;

export interface PricingParty {
  accountId: Id;
  accountGroupId?: Id;
  date?: Date | string;
}

export interface ProductPriceRequest extends PriceTerms, PricingParty {
  product: Pick<Product, 'id' | 'product_group_id' | 'listprice'>;
  pricingRule?: PricingRule | null;
}

const SECONDS_OF_DAY = 86_400;
const { NET_PRICE, PERCENTAGE_DISCOUNT } = PricingRuleType;

/** The most particular rule comes first. */
const STEPS = [
  [NET_PRICE, 'account_id', 'product_id'],
  [PERCENTAGE_DISCOUNT, 'account_id', 'product_id'],
  [PERCENTAGE_DISCOUNT, 'account_group_id', 'product_id'],
  [PERCENTAGE_DISCOUNT, 'account_id', 'product_group_id'],
  [PERCENTAGE_DISCOUNT, 'account_group_id', 'product_group_id'],
] as const;

/** The group and its ancestors, nearest first. */
function groupChain(groupId: Id, groups: Groups): number[] {
  const chain: number[] = [];
  // Ends at a root, at a group that was not read and at a group already in the chain, so parents
  // that form a circle cannot loop forever: with 21 below 20 and 20 below 21, a start at 21 gives
  // [21, 20].
  for (let id = groupId; id && groups.has(id) && !chain.includes(id); id = groups.get(id)!.parent_id) chain.push(id);
  return chain;
}

/** Finds the rule that prices a product for an account: the most particular one wins, whatever its value. */
@Injectable({ providedIn: 'root' })
export class PricingRuleCalculationService {
  private readonly pricingRuleService = inject(PricingRuleService);
  private readonly productGroupService = inject(ProductGroupService);

  async getPricingRule(
    accountId: Id,
    accountGroupId: Id,
    productId: Id,
    productGroupId: Id,
    date?: Date | string,
  ): Promise<PricingRule | null> {
    const products = [{ id: productId, product_group_id: productGroupId }];
    return (await this.getPricingRules(products, { accountId, accountGroupId, date })).get(productId) ?? null;
  }

  /** The rules of many products, by product id, for the reads of one. */
  async getPricingRules(products: PricedProduct[], party: PricingParty): Promise<Map<Id, PricingRule>> {
    const groups = await this.readGroups(products.map(product => product.product_group_id));
    const rules = await this.readRules(products, [...groups.keys()], party);
    const byScope = new Map<string, PricingRule>();
    for (const rule of rules) {
      for (const [type, payer, item] of STEPS) {
        // The key holds the column names beside the values, so account 7 and account group 7 stay
        // apart. Rules come ordered by id and the first of a scope is kept. A rule without a payer
        // gets a key that no lookup below builds, since payers without an id are skipped there.
        const scope = [type, payer, rule[payer], item, rule[item]].join();
        if (rule.pricing_rule_type_id === type && !byScope.has(scope)) byScope.set(scope, rule);
      }
    }
    const payers = { account_id: party.accountId, account_group_id: party.accountGroupId };
    const found = new Map<Id, PricingRule>();
    for (const { id, product_group_id } of products) {
      const items = { product_id: id ? [id] : [], product_group_id: groupChain(product_group_id, groups) };
      // The order of STEPS is kept, and within a group step the nearest group comes first. An
      // account's discount on a parent group therefore beats its account group's discount on the
      // product's own group.
      const scopes = STEPS.filter(([, payer]) => payers[payer]).flatMap(([type, payer, item]) =>
        items[item].map(value => [type, payer, payers[payer], item, value].join()),
      );
      const scope = scopes.find(each => byScope.has(each));
      if (scope) found.set(id, byScope.get(scope)!);
    }
    return found;
  }

  async getProductPrice(request: ProductPriceRequest): Promise<number> {
    const { product } = request;
    // A null rule counts as not given, so it starts a lookup instead of pricing without a rule. If
    // no rule is found, productPrice gets undefined and uses the list price.
    const pricingRule = request.pricingRule ?? (await this.getPricingRules([product], request)).get(product.id);
    return productPrice({ ...request, pricingRule });
  }

  private readRules(
    products: PricedProduct[],
    groupIds: Id[],
    { accountId, accountGroupId, date = new Date(Date.now()) }: PricingParty,
  ): Promise<PricingRule[]> {
    const day = dayjs(date).format(DATE_FORMAT);
    // The server may send a time with the date, so the start is compared with the next day.
    const nextDay = addSeconds(day, SECONDS_OF_DAY).slice(0, DATE_FORMAT.length);
    const ofParty = anyOf(among('account_id', [accountId]), among('account_group_id', [accountGroupId]));
    const ofProducts = among(
      'product_id',
      products.map(({ id }) => id),
    );
    // A rule must match the party and also the product or one of its groups. Types are not
    // filtered here; those outside STEPS drop out when the scopes are indexed. A rule without an
    // end date is not found, since a comparison with null is never true in SQL.
    return this.pricingRuleService.findLocalWhereP({
      ...allOf(
        live(),
        where('start_date', '<', nextDay),
        where('end_date', '>=', day),
        ofParty,
        anyOf(ofProducts, among('product_group_id', groupIds)),
      ),
      orderBy: { sort: 'id' },
    });
  }

  /** Reads the tree level by level, from the products' own groups up to the roots. */
  private async readGroups(ids: Id[]): Promise<Groups> {
    const groups: Groups = new Map();
    // One query per level, however many products there are. Parents already read are left out,
    // which also ends the loop when groups are each other's ancestors.
    for (let level = [...new Set(ids)]; level.length;) {
      const rows = await this.productGroupService.findLocalWhereP(allOf(among('id', level)));
      for (const group of rows) groups.set(group.id, group);
      level = [...new Set(rows.map(({ parent_id }) => parent_id))].filter(id => id && !groups.has(id));
    }
    return groups;
  }
}
