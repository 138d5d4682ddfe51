import { Injectable, Pipe, type PipeTransform } from '@angular/core';
import dayjs from 'dayjs';
import advancedFormat from 'dayjs/plugin/advancedFormat.js';
import localizedFormat from 'dayjs/plugin/localizedFormat.js';
import { parseUtc } from '../../core/dates';
import { dateLocale } from './date-locale';

dayjs.extend(advancedFormat);
dayjs.extend(localizedFormat);

@Pipe({ name: 'dateFormat', pure: false })
@Injectable({ providedIn: 'root' })
export class DateFormatPipe implements PipeTransform {
  transform(value: string | Date | null | undefined, format: string, fromUtc = false): string {
    if (!value) return 'N/A';
    const time = fromUtc ? parseUtc(value as string).local() : dayjs(value);
    return time.locale(dateLocale()).format(format);
  }
}
