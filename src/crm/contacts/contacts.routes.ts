import type { Routes } from '@angular/router';
import { toCome } from '../../ui/coming-soon/to-come';

export const contactRoutes: Routes = [
  { path: '', loadComponent: async () => (await import('./contacts.page')).ContactsPage },
  toCome('detail', 'models.contacts'),
];
