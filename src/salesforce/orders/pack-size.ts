import { typedNumber } from '../../ui/form/typed-number';

type PackSize = number | null | undefined;

/** Products are sold in whole packs. Without a pack size no quantity is right but none. */
export const isWholePacks = (quantity: number, packSize: PackSize): boolean =>
  packSize ? quantity % packSize === 0 : !quantity;

/** The next full pack above the quantity. */
export const onePackMore = (quantity: number, packSize: PackSize): number =>
  packSize ? (Math.floor(quantity / packSize) + 1) * packSize : quantity;

/** The next full pack below the quantity, in the end none. */
export const onePackLess = (quantity: number, packSize: PackSize): number =>
  packSize ? Math.max(Math.ceil(quantity / packSize) - 1, 0) * packSize : quantity;

/** Above it stand slips of the finger and scanned barcodes; the order's total would no longer count what is beside them. */
const MOST = 999_999;

/** What the user has typed, where it can be a quantity at all; an emptied field is null. */
export function typedQuantity(text: string): number | null {
  const quantity = typedNumber(text);
  return quantity !== null && Number.isInteger(quantity) && quantity >= 0 && quantity <= MOST ? quantity : null;
}
