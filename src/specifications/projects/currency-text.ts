import { formatAmount } from '../../ui/pipes/amount.pipe';

/** "€ 1.234,50", as the maker's country writes amounts. No amount gives no text. */
export function currencyText(amount: number | null | undefined, currency?: string | null): string | undefined {
  if (!amount) return undefined;
  try {
    return new Intl.NumberFormat('nl', { style: 'currency', currency: currency || 'EUR' }).format(amount);
  } catch {
    return amountText(amount, currency);
  }
}

/** "1,234.50 EUR", with the number in the user's language. */
export const amountText = (amount: number | null, currency?: string | null): string =>
  `${formatAmount(amount)} ${currency ?? ''}`.trim();
