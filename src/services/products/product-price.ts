import { PricingRuleType, type PricingRule, type Product } from '../../data/entities/orders';

export interface PriceTerms {
  product: Pick<Product, 'listprice'>;
  quantity?: number;
  userDiscountPercentage?: number;
  pricingRule?: Pick<PricingRule, 'pricing_rule_type_id' | 'value'> | null;
}

/** Form fields and decimal columns may hold texts; what is no number counts as nothing. */
const amount = (value: unknown): number => Number(value) || 0;

/** The price of the whole quantity, not rounded. Discounts of the user and of the rule add up. */
export function productPrice({ product, quantity = 1, userDiscountPercentage = 0, pricingRule }: PriceTerms): number {
  const type = pricingRule?.pricing_rule_type_id;
  const ruleValue = amount(pricingRule?.value);
  const unitPrice = type === PricingRuleType.NET_PRICE ? ruleValue : amount(product.listprice);
  const ruleDiscount = type === PricingRuleType.PERCENTAGE_DISCOUNT ? ruleValue : 0;
  return amount(quantity) * ((unitPrice / 100) * (100 - (amount(userDiscountPercentage) + ruleDiscount)));
}
