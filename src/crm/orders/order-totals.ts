import type { DirectOrderProduct } from '../../data/entities/orders';

export type OrderLine = Pick<DirectOrderProduct, 'uuid' | 'quantity'> &
  Partial<Record<'product_name' | 'product_listprice_currency', string>> & { product_listprice?: number | null };

export const orderTotals = (lines: OrderLine[]) => ({
  listprice: lines.reduce((sum, line) => sum + line.quantity * (Number(line.product_listprice) || 0), 0),
  quantity: lines.reduce((sum, { quantity }) => sum + quantity, 0),
});

/** What was typed as a whole number; nothing, or no number, is nought. */
export const wholeNumber = (text: string): number => Math.trunc(Number(text)) || 0;
