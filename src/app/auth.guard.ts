import { Injectable, inject } from '@angular/core';
import { type CanActivate, type CanActivateChild, type CanActivateFn, Router, type UrlTree } from '@angular/router';
import { USER_KEY } from '../core/signed-in-user';
import { KeyValueStorage } from '../platform/key-value-storage';

/** Without a signed-in user there is only the login screen. */
@Injectable({ providedIn: 'root' })
export class AuthGuard implements CanActivate, CanActivateChild {
  private readonly router = inject(Router);
  private readonly storage = inject(KeyValueStorage);

  async canActivate(): Promise<boolean | UrlTree> {
    return (await this.storage.get(USER_KEY)) ? true : this.router.createUrlTree(['/login']);
  }

  canActivateChild(): Promise<boolean | UrlTree> {
    return this.canActivate();
  }
}

/** Names the navigation with which a log-out begins. */
export const SIGNING_OUT = 'signing-out';

/** Who is signed in does not come back to the login screen through the browser's history. */
export const signedOut: CanActivateFn = async () => {
  const router = inject(Router);
  if (router.currentNavigation()?.extras.info === SIGNING_OUT) return true;
  return (await inject(KeyValueStorage).get(USER_KEY)) ? router.createUrlTree(['/']) : true;
};
