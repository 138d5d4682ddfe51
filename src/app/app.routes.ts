import type { Routes } from '@angular/router';
import { toCome } from '../ui/coming-soon/to-come';
import { AuthGuard, signedOut } from './auth.guard';
import { crmMenu, salesForceMenu } from './menu/menu-items';

const menuPagesBelow = (area: string): Routes =>
  [...crmMenu, ...salesForceMenu]
    .filter(({ route }) => route.startsWith(`/${area}/`))
    .map(({ route, name }) => toCome(route.slice(area.length + 2), name));

export const routes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    canActivate: [AuthGuard],
    loadComponent: async () => (await import('../crm/dashboard/dashboard.page')).DashboardPage,
  },
  {
    path: 'login',
    canActivate: [signedOut],
    loadComponent: async () => (await import('./login/login.page')).LoginPage,
  },
  { ...toCome('projects', 'navigation.items.projects.label'), canActivate: [AuthGuard] },
  toCome('specifications', 'navigation.items.specifications.label'),
  toCome('accounts', 'navigation.items.accounts.label'),
  toCome('case-detail', 'models.cases'),
  { path: 'settings', loadComponent: async () => (await import('./settings/settings.page')).SettingsPage },
  {
    path: 'contacts',
    loadChildren: async () => (await import('../crm/contacts/contacts.routes')).contactRoutes,
  },
  { path: 'log', loadComponent: async () => (await import('./log/log.page')).LogPage },
  toCome('activities', 'navigation.items.activities.label'),
  toCome('campaigns', 'models.campaigns'),
  toCome('tasks-detail', 'models.tasks'),
  toCome('opportunities', 'navigation.items.coatings.subitems.opportunities'),
  { path: 'sfa', children: [...menuPagesBelow('sfa'), toCome('user-detail', 'userDetail.label')] },
  {
    path: 'sfa-quenta',
    loadChildren: async () => (await import('../salesforce/salesforce.routes')).salesForceRoutes,
  },
  { path: 'warehousing', children: menuPagesBelow('warehousing') },
  toCome('surveys', 'models.surveys'),
];
