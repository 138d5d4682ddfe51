import type { Route, Routes } from '@angular/router';
import { AuthGuard } from './auth.guard';
import { crmMenu, salesForceMenu } from './menu/menu-items';

/** A page that a later release brings. */
const toCome = (path: string, title: string): Route => ({
  path,
  data: { title },
  loadComponent: async () => (await import('./coming-soon/coming-soon.page')).ComingSoonPage,
});

const menuPagesBelow = (area: string): Routes =>
  [...crmMenu, ...salesForceMenu]
    .filter(({ route }) => route.startsWith(`/${area}/`))
    .map(({ route, name }) => toCome(route.slice(area.length + 2), name));

export const routes: Routes = [
  { ...toCome('', 'navigation.items.home.label'), pathMatch: 'full', canActivate: [AuthGuard] },
  { path: 'login', loadComponent: async () => (await import('./login/login.page')).LoginPage },
  { ...toCome('projects', 'navigation.items.projects.label'), canActivate: [AuthGuard] },
  toCome('specifications', 'navigation.items.specifications.label'),
  toCome('accounts', 'navigation.items.accounts.label'),
  toCome('case-detail', 'models.cases'),
  { path: 'settings', loadComponent: async () => (await import('./settings/settings.page')).SettingsPage },
  toCome('contacts', 'navigation.items.coatings.subitems.contacts'),
  { path: 'log', loadComponent: async () => (await import('./log/log.page')).LogPage },
  toCome('activities', 'navigation.items.activities.label'),
  toCome('campaigns', 'models.campaigns'),
  toCome('tasks-detail', 'models.tasks'),
  toCome('opportunities', 'navigation.items.coatings.subitems.opportunities'),
  { path: 'sfa', children: [...menuPagesBelow('sfa'), toCome('user-detail', 'models.users')] },
  { path: 'sfa-quenta', children: menuPagesBelow('sfa-quenta') },
  { path: 'warehousing', children: menuPagesBelow('warehousing') },
  toCome('surveys', 'models.surveys'),
];
