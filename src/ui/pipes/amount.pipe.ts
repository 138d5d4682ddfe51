import { Pipe, type PipeTransform } from '@angular/core';
import { deviceLocale } from './date-locale';

const formats = new Map<string, Intl.NumberFormat>();

function formatOf(locale: string): Intl.NumberFormat {
  const known = formats.get(locale);
  if (known) return known;
  const made = new Intl.NumberFormat(locale, { minimumFractionDigits: 2, maximumFractionDigits: 2 });
  formats.set(locale, made);
  return made;
}

export const formatAmount = (value: number | string | null | undefined): string =>
  formatOf(deviceLocale()).format(Number(value) || 0);

/** Prices and weights, with two decimals as the user's language writes them. */
@Pipe({ name: 'amount', pure: false })
export class AmountPipe implements PipeTransform {
  transform(value: number | string | null | undefined): string {
    return formatAmount(value);
  }
}
