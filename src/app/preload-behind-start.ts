import { Injectable, inject } from '@angular/core';
import type { PreloadingStrategy, Route } from '@angular/router';
import { defer, firstValueFrom, type Observable } from 'rxjs';
import { AppStarter } from './app-starter';

/** A phone that is busy all the time still gets the other screens. */
const LONGEST_WAIT = 2000;

/** iOS has no idle callback. */
const whenIdle = () =>
  new Promise<unknown>(resolve =>
    'requestIdleCallback' in globalThis
      ? requestIdleCallback(resolve, { timeout: LONGEST_WAIT })
      : setTimeout(resolve, 50),
  );

/** Every screen loads in the background, after what the first one needs: one at a time, between what the user does. */
@Injectable({ providedIn: 'root' })
export class PreloadBehindStart implements PreloadingStrategy {
  private last: Promise<unknown> = inject(AppStarter).started;

  preload(_route: Route, load: () => Observable<unknown>): Observable<unknown> {
    return defer(() => {
      const loaded = this.last.then(whenIdle).then(() => firstValueFrom(load(), { defaultValue: undefined }));
      // Nobody misses it yet: it is asked for again with the next page.
      this.last = loaded.catch(() => undefined);
      return this.last;
    });
  }
}
