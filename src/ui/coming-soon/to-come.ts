import type { Route } from '@angular/router';

/** A page that a later release brings. `title` is a translation key. */
export const toCome = (path: string, title: string): Route => ({
  path,
  data: { title },
  loadComponent: async () => (await import('./coming-soon.page')).ComingSoonPage,
});
