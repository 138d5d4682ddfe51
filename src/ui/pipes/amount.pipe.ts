import { Pipe, type PipeTransform } from '@angular/core';
import { deviceLocale } from './date-locale';

const formats = new Map<string, Intl.NumberFormat>();

function formatOf(locale: string, decimals: number): Intl.NumberFormat {
  const key = `${locale} ${decimals}`;
  const known = formats.get(key);
  if (known) return known;
  const digits = { minimumFractionDigits: decimals, maximumFractionDigits: decimals };
  const made = new Intl.NumberFormat(locale, { ...digits, signDisplay: 'negative' });
  formats.set(key, made);
  return made;
}

export const formatAmount = (value: number | string | null | undefined, decimals = 2): string =>
  formatOf(deviceLocale(), decimals).format(Number(value) || 0);

/** Prices and weights, with two decimals as the user's language writes them. */
@Pipe({ name: 'amount', pure: false })
export class AmountPipe implements PipeTransform {
  transform(value: number | string | null | undefined): string {
    return formatAmount(value);
  }
}
