import { Injectable } from '@angular/core';
import { fromEvent, map, merge, type Observable } from 'rxjs';
import { Network } from '../network';

@Injectable()
export class BrowserNetwork extends Network {
  readonly changes: Observable<boolean> = merge(fromEvent(window, 'online'), fromEvent(window, 'offline')).pipe(
    map(({ type }) => type === 'online'),
  );

  get online(): boolean {
    return navigator.onLine;
  }
}
