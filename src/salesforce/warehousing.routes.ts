import type { Routes } from '@angular/router';

/** Below `warehousing`. One line a page. */
// prettier-ignore
export const warehousingRoutes: Routes = [
  { path: 'sap-transfer-order-list', loadComponent: async () => (await import('./warehousing/sap-transfer-order-list.page')).SapTransferOrderListPage },
  { path: 'sap-transfer-order-detail/:uuid', loadComponent: async () => (await import('./warehousing/sap-transfer-order-detail.page')).SapTransferOrderDetailPage },
];
