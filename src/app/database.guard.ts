import { inject, Injector } from '@angular/core';
import { type CanActivateChildFn, Router } from '@angular/router';
import { AppStarter } from './app-starter';

/** Pages read the user's data as soon as they stand, also when they are opened by their address. */
export const databaseIsOpen: CanActivateChildFn = async () => {
  const [injector, router, starter] = [inject(Injector), inject(Router), inject(AppStarter)];
  // Part of what loads behind the sign-in screen.
  const { AppConductor } = await import('./app-conductor');
  await starter.start();
  return (await injector.get(AppConductor).hasOpened()) || router.createUrlTree(['/']);
};
