import { formatAmount } from '../pipes/amount.pipe';

const NUMBER = /^-?(\d+[.,]?\d*|[.,]\d+)$/;
/** In some languages a thousand: nobody can tell. */
const AMBIGUOUS = /^-?[1-9]\d{0,2}[.,]\d{3}$/;

/**
 * What the user has typed: comma and point both begin the decimals, since many keyboards offer only one of them. Nothing
 * is null, and NaN whatever is no number.
 */
export function typedNumber(typed: string): number | null {
  const text = typed.trim();
  if (!text) return null;
  return NUMBER.test(text) && !AMBIGUOUS.test(text) ? Number(text.replace(',', '.')) : NaN;
}

/** As the user's language writes it, to be edited: without thousands separators. */
export const numberText = (value: number | null | undefined): string =>
  String(value ?? '').replace('.', formatAmount(1.5, 1)[1]);
