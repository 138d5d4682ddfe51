import { Pipe, type PipeTransform } from '@angular/core';
import { deviceLocale } from './date-locale';

const formats = new Map<string, Intl.NumberFormat>();

function formatOf(locale: string, decimals: number): Intl.NumberFormat {
  const key = `${locale} ${decimals}`;
  const known = formats.get(key);
  if (known) return known;
  const digits = { minimumFractionDigits: decimals, maximumFractionDigits: decimals };
  const made = new Intl.NumberFormat(locale, digits);
  formats.set(key, made);
  return made;
}

export function formatAmount(value: number | string | null | undefined, decimals = 2): string {
  const amount = Number(value) || 0;
  // "-0.00" is nothing. Android's WebView 105 cannot be asked to leave such a sign out.
  const isNothing = Math.abs(amount) * 10 ** decimals < 0.5;
  return formatOf(deviceLocale(), decimals).format(isNothing ? 0 : amount);
}

/** Prices and weights, with two decimals as the user's language writes them. */
@Pipe({ name: 'amount', pure: false })
export class AmountPipe implements PipeTransform {
  transform(value: number | string | null | undefined): string {
    return formatAmount(value);
  }
}
