import type { Routes } from '@angular/router';
import { toCome } from '../ui/coming-soon/to-come';

/** Below `sfa`. One line a page. */
// prettier-ignore
export const storeRoutes: Routes = [
  { path: '', pathMatch: 'full', loadComponent: async () => (await import('../visits/surveys/surveys.page')).SurveysPage },
  { path: 'store-list', loadComponent: async () => (await import('./list/store-list.page')).StoreListPage },
  { path: 'store-list/store-detail/:uuid', loadComponent: async () => (await import('./store-detail/store-detail.page')).StoreDetailPage },
  { path: 'visit-planning', loadComponent: async () => (await import('./planning/sfa-visit-planning.page')).SfaVisitPlanningPage },
  { path: 'visit-planning/visit-plan-detail/:uuid', loadComponent: async () => (await import('./planning/sfa-visit-plan-detail.page')).SfaVisitPlanDetailPage },
  toCome('template-list', 'navigation.items.visitPlanTemplates.label'),
  toCome('template-list/template-detail', 'models.visit_plan_templates'),
  toCome('template-list/template-detail/:uuid', 'models.visit_plan_templates'),
  { path: 'visit-execution', loadComponent: async () => (await import('./execution/visit-execution.page')).SfaVisitExecutionPage },
  { path: 'visit-execution/visit-detail/:uuid', loadComponent: async () => (await import('./execution/visit-check-in.page')).SfaVisitCheckInPage },
  { path: 'visit-execution/check-in/execution-survey-list', loadComponent: async () => (await import('./fixed-checks/execution-survey-list.page')).SfaExecutionSurveyListPage },
  { path: 'visit-execution/check-in/execution-survey-list/execution-survey', loadComponent: async () => (await import('./fixed-checks/execution-survey.page')).SfaExecutionSurveyPage },
  { path: 'user-detail', loadComponent: async () => (await import('./user-detail/user-detail.page')).UserDetailPage },
  toCome('todo-list', 'navigation.items.todoList.label'),
  { path: 'retail-standard', loadComponent: async () => (await import('./retail-standard/retail-standard.page')).RetailStandardPage },
];
