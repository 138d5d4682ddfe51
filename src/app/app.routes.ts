import type { Routes } from '@angular/router';
import { crmRoutes } from '../crm/crm.routes';
import { salesForceRoutes } from '../salesforce/salesforce.routes';
import { warehousingRoutes } from '../salesforce/warehousing.routes';
import { specificationRoutes } from '../specifications/specifications.routes';
import { storeRoutes } from '../stores/stores.routes';
import { keepingInput } from '../ui/unsaved/unsaved-input';
import { AuthGuard, signedOut } from './auth.guard';
import { databaseIsOpen } from './database.guard';

/** Home and settings do without the database: one shows how far it is, the other removes a damaged one. */
export const routes: Routes = keepingInput([
  {
    path: '',
    pathMatch: 'full',
    canActivate: [AuthGuard],
    loadComponent: async () => (await import('./home/dashboard.page')).DashboardPage,
  },
  {
    path: 'login',
    canActivate: [signedOut],
    loadComponent: async () => (await import('./login/login.page')).LoginPage,
  },
  { path: 'log', loadComponent: async () => (await import('./log/log.page')).LogPage },
  {
    path: 'settings',
    canActivate: [AuthGuard],
    loadComponent: async () => (await import('./settings/settings.page')).SettingsPage,
  },
  {
    path: '',
    canActivateChild: [AuthGuard, databaseIsOpen],
    children: [
      ...crmRoutes,
      ...specificationRoutes,
      { path: 'sfa', children: storeRoutes },
      { path: 'sfa-quenta', children: salesForceRoutes },
      { path: 'warehousing', children: warehousingRoutes },
      {
        path: 'surveys/survey-questions/:surveyUuid/:respondableId/:type/:backText',
        loadComponent: async () => (await import('../visits/survey/survey-answer.page')).SurveyAnswerPage,
      },
    ],
  },
  { path: '**', redirectTo: '' },
]);
