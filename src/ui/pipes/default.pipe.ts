import { Pipe, type PipeTransform } from '@angular/core';

/** The default fallback is a translation key: pass the result on to the translate pipe. */
@Pipe({ name: 'default' })
export class DefaultPipe implements PipeTransform {
  transform(value: unknown, fallback = 'common.na'): string {
    return value ? String(value) : fallback;
  }
}
