import type { Routes } from '@angular/router';
import { canLeavePageGuard } from './templates/can-leave-page.guard';

const loadTemplate = async () => (await import('./templates/template-detail.page')).TemplateDetailPage;

/** Below `sfa`. One line a page. */
// prettier-ignore
export const storeRoutes: Routes = [
  { path: '', pathMatch: 'full', loadComponent: async () => (await import('../visits/surveys/surveys.page')).SurveysPage },
  { path: 'store-list', loadComponent: async () => (await import('./list/store-list.page')).StoreListPage },
  { path: 'store-list/store-detail/:uuid', loadComponent: async () => (await import('./store-detail/store-detail.page')).StoreDetailPage },
  { path: 'visit-planning', loadComponent: async () => (await import('./planning/sfa-visit-planning.page')).SfaVisitPlanningPage },
  { path: 'visit-planning/visit-plan-detail/:uuid', loadComponent: async () => (await import('./planning/sfa-visit-plan-detail.page')).SfaVisitPlanDetailPage },
  { path: 'template-list', loadComponent: async () => (await import('./templates/template-list.page')).TemplateListPage },
  { path: 'template-list/template-detail', canDeactivate: [canLeavePageGuard], loadComponent: loadTemplate },
  { path: 'template-list/template-detail/:uuid', canDeactivate: [canLeavePageGuard], loadComponent: loadTemplate },
  { path: 'visit-execution', loadComponent: async () => (await import('./execution/visit-execution.page')).SfaVisitExecutionPage },
  { path: 'visit-execution/visit-detail/:uuid', loadComponent: async () => (await import('./execution/visit-check-in.page')).SfaVisitCheckInPage },
  { path: 'visit-execution/check-in/execution-survey-list', loadComponent: async () => (await import('./fixed-checks/execution-survey-list.page')).SfaExecutionSurveyListPage },
  { path: 'visit-execution/check-in/execution-survey-list/execution-survey', loadComponent: async () => (await import('./fixed-checks/execution-survey.page')).SfaExecutionSurveyPage },
  { path: 'user-detail', loadComponent: async () => (await import('./user-detail/user-detail.page')).UserDetailPage },
  { path: 'todo-list', loadComponent: async () => (await import('./todo/todo-list.page')).TodoListPage },
  { path: 'retail-standard', loadComponent: async () => (await import('./retail-standard/retail-standard.page')).RetailStandardPage },
];
