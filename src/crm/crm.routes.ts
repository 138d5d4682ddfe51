import type { Routes } from '@angular/router';

/** One line a page. */
// prettier-ignore
export const crmRoutes: Routes = [
  { path: 'accounts', loadComponent: async () => (await import('./accounts/accounts.page')).AccountsPage },
  { path: 'accounts/detail', loadComponent: async () => (await import('./accounts/account-detail.page')).AccountDetailPage },
  { path: 'accounts/detail/direct-order-detail', loadComponent: async () => (await import('./orders/direct-order-detail.page')).DirectOrderDetailPage },
  { path: 'contacts', loadComponent: async () => (await import('./contacts/contacts.page')).ContactsPage },
  { path: 'contacts/detail', loadComponent: async () => (await import('./contacts/contact-detail.page')).ContactDetailPage },
  { path: 'case-detail', loadComponent: async () => (await import('./cases/case-detail.page')).CaseDetailPage },
  { path: 'activities', loadComponent: async () => (await import('./activities/activities.page')).ActivitiesPage },
  { path: 'activities/visit-detail/:uuid', loadComponent: async () => (await import('./activities/visit-detail.page')).VisitDetailPage },
  { path: 'tasks-detail', loadComponent: async () => (await import('./tasks/task-detail.page')).TaskDetailPage },
  { path: 'opportunities', loadComponent: async () => (await import('./opportunities/opportunities.page')).OpportunitiesPage },
  { path: 'opportunities/detail', loadComponent: async () => (await import('./opportunities/opportunity-detail.page')).OpportunityDetailPage },
  { path: 'campaigns', loadComponent: async () => (await import('./campaigns/campaigns.page')).CampaignsPage },
  { path: 'campaigns/detail', loadComponent: async () => (await import('./campaigns/campaign-detail.page')).CampaignDetailPage },
];
