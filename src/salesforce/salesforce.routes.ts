/*
 * Maps the paths of the sales area to pages, each of which is imported only when its route is
 * opened. Some paths share a page: an existing and a new order open the same one, and the asset,
 * merchandising and feedback checks share another, told apart by `data.title`. Parameter names are
 * part of the agreement with the pages; the order page, for one, reads `uuid`. The empty path
 * needs `pathMatch: 'full'`, because as a mere prefix it would match every address.
 */
import type { Routes } from '@angular/router';

/** What draws the charts loads in the background with the page, not when the first one is to be drawn. */
async function visitDashboard() {
  // Both imports start at once and the route waits for both, so the slower one sets the time and a
  // failure of either keeps the page from opening. Only the page is taken from the result; the
  // chart module stays in the module cache, where a later import finds it.
  const [page] = await Promise.all([
    import('./visit-dashboard/visit-plan-dashboard.page'),
    import('./dashboard/chart-kit'),
  ]);
  // The router needs the component class itself, not the module that exports it.
  return page.VisitPlanDashboardPage;
}

/** Below `sfa-quenta`. One line a page. */
// prettier-ignore
export const salesForceRoutes: Routes = [
  { path: '', pathMatch: 'full', loadComponent: async () => (await import('../visits/surveys/surveys.page')).SurveysPage },
  { path: 'visit-plan-dashboard', loadComponent: visitDashboard },
  { path: 'visit-plan-list', loadComponent: async () => (await import('./visit-plans/quenta-visit-plan-list.page')).QuentaVisitPlanListPage },
  { path: 'visit-plan-list-team', loadComponent: async () => (await import('./team-plans/visit-plan-list-team.page')).VisitPlanListTeamPage },
  { path: 'visit-planning/:uuid', loadComponent: async () => (await import('./visit-plans/quenta-visit-plan-detail.page')).QuentaVisitPlanDetailPage },
  { path: 'agenda', loadComponent: async () => (await import('./agenda/quenta-agenda.page')).QuentaAgendaPage },
  { path: 'visit-detail/:uuid', loadComponent: async () => (await import('./visit/quenta-visit-detail.page')).QuentaVisitDetailPage },
  { path: 'visit-detail/survey-questions/:id/:respondableId/:campaignId', loadComponent: async () => (await import('../visits/survey/survey-answer.page')).SurveyAnswerPage },
  { path: 'visit-detail/asset-check/:uuid', data: { title: 'Asset check' }, loadComponent: async () => (await import('./visit-checks/placeholders/store-check.page')).StoreCheckPage },
  { path: 'visit-detail/availability-check/:uuid', loadComponent: async () => (await import('./visit-checks/availability/availability-check.page')).AvailabilityCheckPage },
  { path: 'visit-detail/merchandising/:uuid', data: { title: 'Merchandising' }, loadComponent: async () => (await import('./visit-checks/placeholders/store-check.page')).StoreCheckPage },
  { path: 'visit-detail/product-display/:uuid', loadComponent: async () => (await import('./visit-checks/placeholders/product-display.page')).ProductDisplayPage },
  { path: 'visit-detail/store-feedback/:uuid', data: { title: 'Store feedback' }, loadComponent: async () => (await import('./visit-checks/placeholders/store-check.page')).StoreCheckPage },
  { path: 'order-list', loadComponent: async () => (await import('./order-list/order-list.page')).OrderListPage },
  { path: 'order-detail/:uuid', loadComponent: async () => (await import('./orders/quenta-order-detail.page')).QuentaOrderDetailPage },
  { path: 'order/:uuid/new/:accountId', loadComponent: async () => (await import('./orders/quenta-order-detail.page')).QuentaOrderDetailPage },
  { path: 'account-list', loadComponent: async () => (await import('./accounts/quenta-account-list.page')).QuentaAccountListPage },
  { path: 'account-detail/:uuid', loadComponent: async () => (await import('./accounts/quenta-account-detail.page')).QuentaAccountDetailPage },
  { path: 'order-dashboard', loadComponent: async () => (await import('./order-dashboard/order-dashboard.page')).OrderDashboardPage },
];
