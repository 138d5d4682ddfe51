import { inject, Injectable, Pipe, type PipeTransform } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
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
  private readonly translateService = inject(TranslateService);

  transform(value: string | Date | null | undefined, format: string, fromUtc = false): string {
    if (!value) return this.translateService.instant('common.na') as string;
    const time = fromUtc ? parseUtc(value as string).local() : dayjs(value);
    return time.locale(dateLocale()).format(format);
  }
}
