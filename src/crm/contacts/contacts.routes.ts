/*
 * Maps the contact list and its detail page to components loaded on demand.
 */
import type { Routes } from '@angular/router';

export const contactRoutes: Routes = [
  { path: '', loadComponent: async () => (await import('./contacts.page')).ContactsPage },
  { path: 'detail', loadComponent: async () => (await import('./contact-detail.page')).ContactDetailPage },
];
