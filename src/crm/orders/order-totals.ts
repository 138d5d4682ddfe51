import type { DirectOrderProduct } from '../../data/entities/orders';
import { typedNumber } from '../../ui/form/typed-number';

export type OrderLine = Pick<DirectOrderProduct, 'uuid' | 'quantity'> &
  Partial<Record<'product_name' | 'product_listprice_currency', string>> & { product_listprice?: number | null };

export const orderTotals = (lines: OrderLine[]) => ({
  listprice: lines.reduce((sum, line) => sum + line.quantity * (Number(line.product_listprice) || 0), 0),
  quantity: lines.reduce((sum, { quantity }) => sum + quantity, 0),
});

/** What was typed as a number of pieces; null where it is none. */
export function typedPieces(text: string): number | null {
  const number = typedNumber(text);
  return number === null || Number.isNaN(number) ? null : Math.trunc(number);
}
