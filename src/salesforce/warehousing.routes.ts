import type { Routes } from '@angular/router';
import { toCome } from '../ui/coming-soon/to-come';

/** Below `warehousing`. One line a page. */
// prettier-ignore
export const warehousingRoutes: Routes = [
  toCome('sap-transfer-order-list', 'navigation.items.transferOrders.label'),
  toCome('sap-transfer-order-detail/:uuid', 'models.sap_transfer_orders'),
];
