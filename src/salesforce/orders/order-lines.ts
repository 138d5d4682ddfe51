import { DirectOrderProduct, type PricingRule, PricingRuleType, type Product } from '../../data/entities/orders';
import { toEntity } from '../../data/entity-copy';
import type { WithJoined } from '../../services/common/joined-columns';
import { typedNumber } from '../../ui/form/typed-number';
import { isWholePacks } from './pack-size';

/** A product with one colour needs no choice, one without colours has nothing to choose. */
export type ColorPrompt = 'readonly' | 'showdropdown' | 'hidden';

export const PRODUCT_COLUMNS = [
  ...(['name', 'description', 'external_id', 'listprice', 'listprice_currency'] as const),
  ...(['pack_size', 'volume', 'user_discount_allowed'] as const),
];

export type OrderLine = WithJoined<DirectOrderProduct, 'product', Pick<Product, (typeof PRODUCT_COLUMNS)[number]>> & {
  color_name: string | null;
  color_prompt_visibility: ColorPrompt;
};

/** A product as it was chosen for the order. */
export type ChosenProduct = Pick<Product, 'id' | 'listprice' | 'product_group_id' | 'volume'> & {
  quantity: number;
  product_color_id?: number | null;
};

const HUNDRED = 100;

const rounded = (value: number, decimals: number): number => Number(value.toFixed(decimals)) + 0;

/** Sums of many small changes are kept free of the dust of binary fractions. */
export const addMoney = (total: number | null, change: number): number => rounded((total ?? 0) + change, 4);

export const colorPrompt = (colorIds: number[] = []): ColorPrompt =>
  colorIds.length > 1 ? 'showdropdown' : colorIds.length ? 'readonly' : 'hidden';

export const changeLine = (line: OrderLine, changes: Partial<OrderLine>): OrderLine =>
  toEntity(DirectOrderProduct, { ...line, ...changes }) as OrderLine;

/** The order's share of a chosen product, priced by the rule that holds for the account. */
export function newLine(
  product: ChosenProduct,
  rule: Pick<PricingRule, 'pricing_rule_type_id' | 'value'> | undefined,
  colorIds: number[] = [],
): DirectOrderProduct {
  const isNetPrice = rule?.pricing_rule_type_id === PricingRuleType.NET_PRICE;
  const ruleDiscount = rule?.pricing_rule_type_id === PricingRuleType.PERCENTAGE_DISCOUNT ? (rule.value ?? 0) : 0;
  return toEntity(DirectOrderProduct, {
    product_id: product.id,
    quantity: product.quantity,
    price: (isNetPrice ? rule.value : product.listprice) ?? 0,
    pricing_rule_discount_percentage: ruleDiscount,
    user_discount_percentage: 0,
    total_discount_percentage: ruleDiscount,
    product_color_id: product.product_color_id ?? (colorIds.length === 1 ? colorIds[0] : null),
  });
}

// The user's own discount stands on top of the one of the pricing rule; the screen shows both as one.

type Discounts = Pick<
  DirectOrderProduct,
  'user_discount_percentage' | 'pricing_rule_discount_percentage' | 'total_discount_percentage'
>;

const ofUser = (line: Discounts): number => line.user_discount_percentage ?? 0;
const ofRule = (line: Discounts): number => line.pricing_rule_discount_percentage ?? 0;

/** The user's discount one whole percent higher. */
export const discountUp = (line: Discounts): number =>
  Math.max(Math.min(Math.floor(ofUser(line) + 1), HUNDRED - ofRule(line)), ofUser(line));

export const discountDown = (line: Discounts): number => Math.max(Math.ceil(ofUser(line)) - 1, 0);

/** The user's discount that makes the typed total; null where there can be no such total. */
export function typedDiscount(line: Discounts, text: string): number | null {
  const total = typedNumber(text) ?? NaN;
  return total >= 0 && total <= HUNDRED ? Math.max(total - ofRule(line), 0) : null;
}

export function withUserDiscount(line: Discounts, discount: number): Discounts {
  const user_discount_percentage = rounded(discount, 2);
  const pricing_rule_discount_percentage = ofRule(line);
  const total_discount_percentage = rounded(user_discount_percentage + pricing_rule_discount_percentage, 2);
  return { user_discount_percentage, pricing_rule_discount_percentage, total_discount_percentage };
}

// What an order must be free of before it can be submitted.

export const hasWrongQuantity = (line: OrderLine): boolean =>
  !line.product_pack_size || !isWholePacks(line.quantity, line.product_pack_size);

export const lacksColor = (line: OrderLine): boolean =>
  line.color_prompt_visibility === 'showdropdown' && !line.product_color_id;

/** The uuids of lines that another line repeats in product and colour. */
export function duplicateLines(lines: OrderLine[]): Set<string> {
  const alike = Map.groupBy(lines, line => `${line.product_id} ${line.product_color_id ?? ''}`);
  return new Set([...alike.values()].filter(group => group.length > 1).flatMap(group => group.map(({ uuid }) => uuid)));
}

const sum = (lines: OrderLine[], valueOf: (line: OrderLine) => number | null): number =>
  lines.reduce((total, line) => total + line.quantity * (valueOf(line) ?? 0), 0);

export const totalWeight = (lines: OrderLine[]): number => sum(lines, line => line.product_volume);

/** What the lines would cost by list price. A product that is gone has none any more. */
export const totalBeforeDiscount = (lines: OrderLine[]): number =>
  sum(lines, line => line.product_listprice ?? line.price);

/** The product was withdrawn since it was ordered: the device knows only its number. */
export const isWithdrawn = (line: OrderLine): boolean => line.product_name === null;
