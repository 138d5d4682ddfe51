import type { Routes } from '@angular/router';
import { toCome } from '../ui/coming-soon/to-come';

/** Below `sfa-quenta`. One line a page. */
// prettier-ignore
export const salesForceRoutes: Routes = [
  { ...toCome('', 'models.surveys'), pathMatch: 'full' },
  toCome('visit-plan-dashboard', 'navigation.items.visitDashboard.label'),
  { path: 'visit-plan-list', loadComponent: async () => (await import('./visit-plans/quenta-visit-plan-list.page')).QuentaVisitPlanListPage },
  toCome('visit-plan-list-team', 'navigation.items.myTeamsVisitPlans.label'),
  { path: 'visit-planning/:uuid', loadComponent: async () => (await import('./visit-plans/quenta-visit-plan-detail.page')).QuentaVisitPlanDetailPage },
  { path: 'agenda', loadComponent: async () => (await import('./agenda/quenta-agenda.page')).QuentaAgendaPage },
  { path: 'visit-detail/:uuid', loadComponent: async () => (await import('./visit/quenta-visit-detail.page')).QuentaVisitDetailPage },
  toCome('visit-detail/survey-questions/:id/:respondableId/:campaignId', 'models.surveys'),
  toCome('visit-detail/asset-check/:uuid', 'models.visits'),
  toCome('visit-detail/availability-check/:uuid', 'models.visits'),
  toCome('visit-detail/merchandising/:uuid', 'models.visits'),
  toCome('visit-detail/product-display/:uuid', 'models.visits'),
  toCome('visit-detail/store-feedback/:uuid', 'models.visits'),
  toCome('order-list', 'navigation.items.order.label'),
  { path: 'order-detail/:uuid', loadComponent: async () => (await import('./orders/quenta-order-detail.page')).QuentaOrderDetailPage },
  { path: 'order/:uuid/new/:accountId', loadComponent: async () => (await import('./orders/quenta-order-detail.page')).QuentaOrderDetailPage },
  toCome('account-list', 'navigation.items.accountsQuenta.label'),
  toCome('account-detail/:uuid', 'models.accounts'),
  toCome('order-dashboard', 'navigation.items.orderDashboard.label'),
];
