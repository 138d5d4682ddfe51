import { Injectable, Pipe, type PipeTransform } from '@angular/core';
import dayjs from 'dayjs';
import { parseUtc } from '../../core/dates';

@Pipe({ name: 'dateFormat' })
@Injectable({ providedIn: 'root' })
export class DateFormatPipe implements PipeTransform {
  transform(value: string | Date | null | undefined, format: string, fromUtc = false): string {
    if (!value) return 'N/A';
    return (fromUtc ? parseUtc(value as string).local() : dayjs(value)).format(format);
  }
}
