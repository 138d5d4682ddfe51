import { Injectable } from '@angular/core';
import { fromEvent, map, type Observable } from 'rxjs';

@Injectable()
export class ScreenOrientation {
  /** The new orientation after each turn of the device. */
  readonly changes: Observable<'portrait' | 'landscape'> = fromEvent<MediaQueryListEvent>(
    matchMedia('(orientation: portrait)'),
    'change',
  ).pipe(map(({ matches }) => (matches ? 'portrait' : 'landscape')));
}
