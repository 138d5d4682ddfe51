import { Injectable, inject } from '@angular/core';
import dayjs from 'dayjs';
import { addSeconds, DATE_FORMAT } from '../../core/dates';
import { PricingRuleType, type PricingRule, type Product, type ProductGroup } from '../../data/entities/orders';
import { PricingRuleService } from './pricing-rule.service';
import { ProductGroupService } from './product-group.service';
import { type PriceTerms, productPrice } from './product-price';

type Id = number | null | undefined;
type Scope = Partial<Record<'account_id' | 'account_group_id' | 'product_id' | 'product_group_id', Id>>;

export interface ProductPriceRequest extends PriceTerms {
  product: Pick<Product, 'id' | 'product_group_id' | 'listprice'>;
  accountId: Id;
  accountGroupId?: Id;
  pricingRule?: PricingRule | null;
}

const SECONDS_OF_DAY = 86_400;

/** Finds the rule that prices a product for an account: the most particular one wins, whatever its value. */
@Injectable({ providedIn: 'root' })
export class PricingRuleCalculationService {
  private readonly pricingRuleService = inject(PricingRuleService);
  private readonly productGroupService = inject(ProductGroupService);

  async getPricingRule(
    accountId: Id,
    accountGroupId: Id = 0,
    productId: Id,
    productGroupId: Id,
    date: Date | string = new Date(),
  ): Promise<PricingRule | null> {
    const day = dayjs(date).format(DATE_FORMAT);
    const groups = await this.getSortedProductGroups(productGroupId);
    const steps = [
      () => this.getPricingRule01(accountId, productId, day),
      () => this.getPricingRule03(accountId, productId, day),
      () => this.getPricingRule04(accountGroupId, productId, day),
      () => this.getPricingRule05(accountId, groups, day),
      () => this.getPricingRule06(accountGroupId, groups, day),
    ];
    return (await firstFound(steps, step => step()))[0] ?? null;
  }

  async getProductPrice(request: ProductPriceRequest): Promise<number> {
    const { product, accountId, accountGroupId } = request;
    const pricingRule =
      request.pricingRule ??
      (await this.getPricingRule(accountId, accountGroupId, product.id, product.product_group_id));
    return productPrice({ ...request, pricingRule });
  }

  getPricingRule01(account_id: Id, product_id: Id, day: string): Promise<PricingRule[]> {
    return this.findRule(PricingRuleType.NET_PRICE, { account_id, product_id }, day);
  }

  getPricingRule03(account_id: Id, product_id: Id, day: string): Promise<PricingRule[]> {
    return this.findRule(PricingRuleType.PERCENTAGE_DISCOUNT, { account_id, product_id }, day);
  }

  getPricingRule04(account_group_id: Id, product_id: Id, day: string): Promise<PricingRule[]> {
    return this.findRule(PricingRuleType.PERCENTAGE_DISCOUNT, { account_group_id, product_id }, day);
  }

  getPricingRule05(accountId: Id, groups: ProductGroup[], day: string): Promise<PricingRule[]> {
    return firstFound(groups, ({ id }) => this.pricingRule05Query(accountId, id, day));
  }

  getPricingRule06(accountGroupId: Id, groups: ProductGroup[], day: string): Promise<PricingRule[]> {
    return firstFound(groups, ({ id }) => this.pricingRule06Query(accountGroupId, id, day));
  }

  pricingRule05Query(account_id: Id, product_group_id: Id, day: string): Promise<PricingRule[]> {
    return this.findRule(PricingRuleType.PERCENTAGE_DISCOUNT, { account_id, product_group_id }, day);
  }

  pricingRule06Query(account_group_id: Id, product_group_id: Id, day: string): Promise<PricingRule[]> {
    return this.findRule(PricingRuleType.PERCENTAGE_DISCOUNT, { account_group_id, product_group_id }, day);
  }

  /** The group and its ancestors, nearest first. */
  async getSortedProductGroups(productGroupId: Id): Promise<ProductGroup[]> {
    const groups = new Map<number, ProductGroup>();
    for (let id = productGroupId; id && !groups.has(id);) {
      const group = await this.productGroupService.findOneLocalP({ id });
      if (!group) break;
      groups.set(id, group);
      id = group.parent_id;
    }
    return [...groups.values()];
  }

  /** A missing id finds nothing: compared as empty, it would match the rules of every other scope. */
  private async findRule(type: PricingRuleType, scope: Scope, day: string): Promise<PricingRule[]> {
    if (!Object.values(scope).every(id => id)) return [];
    // The server may send a time with the date, so the start is compared with the next day.
    const nextDay = addSeconds(day, SECONDS_OF_DAY).slice(0, DATE_FORMAT.length);
    return this.pricingRuleService.findLocalWhereP({
      condition: 'AND',
      rules: [
        { property: 'deleted_at', operator: '=', value: null },
        { property: 'start_date', operator: '<', value: nextDay },
        { property: 'end_date', operator: '>=', value: day },
        { property: 'pricing_rule_type_id', operator: '=', value: type },
        ...Object.entries(scope).map(([property, value]) => ({ property, operator: '=' as const, value })),
      ],
      orderBy: { sort: 'id' },
      limit: 1,
    });
  }
}

async function firstFound<S>(steps: S[], find: (step: S) => Promise<PricingRule[]>): Promise<PricingRule[]> {
  for (const step of steps) {
    const rules = await find(step);
    if (rules.length) return rules;
  }
  return [];
}
