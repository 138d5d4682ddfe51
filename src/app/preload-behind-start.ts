import { Injectable, inject } from '@angular/core';
import type { PreloadingStrategy, Route } from '@angular/router';
import { from, type Observable, switchMap } from 'rxjs';
import { AppStarter } from './app-starter';

/** Every screen loads in the background, after what the first one needs. */
@Injectable({ providedIn: 'root' })
export class PreloadBehindStart implements PreloadingStrategy {
  private readonly starter = inject(AppStarter);

  preload(_route: Route, load: () => Observable<unknown>): Observable<unknown> {
    return from(this.starter.started).pipe(switchMap(load));
  }
}
