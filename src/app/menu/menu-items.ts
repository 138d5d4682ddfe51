import {
  barChartOutline,
  briefcaseOutline,
  businessOutline,
  calendarOutline,
  cartOutline,
  checkboxOutline,
  copyOutline,
  cubeOutline,
  documentTextOutline,
  homeOutline,
  mapOutline,
  peopleOutline,
  personOutline,
  pieChartOutline,
  ribbonOutline,
  settingsOutline,
  storefrontOutline,
  trendingUpOutline,
  walkOutline,
} from 'ionicons/icons';
import type { LogicalOperation } from '../../core/permission-walk';
import type { User } from '../../data/entities/accounts';

export interface MenuProperties {
  isManager: boolean;
}

export interface MenuItem {
  /** Translation key. */
  name: string;
  /** Drawing of the icon. */
  icon: string;
  route: string;
  permissions: string[];
  operation?: LogicalOperation;
  /** The flag that shows an entry without permissions. */
  property?: keyof MenuProperties;
}

// prettier-ignore
export const salesForceMenu: MenuItem[] = [
  { name: 'navigation.items.home.label', icon: homeOutline, route: '/', permissions: ['app_default'] },
  {
    name: 'navigation.items.visitDashboard.label', icon: pieChartOutline, route: '/sfa-quenta/visit-plan-dashboard', operation: 'OR',
    permissions: ['visit_planning_management_tarvik_sfa_app', 'visit_plan_approval_tarvik_sfa_app'],
  },
  { name: 'navigation.items.orderDashboard.label', icon: barChartOutline, route: '/sfa-quenta/order-dashboard', permissions: ['ordering_dashboard_tarvik_sfa_app'] },
  { name: 'navigation.items.agenda.label', icon: calendarOutline, route: '/sfa-quenta/agenda', permissions: ['agenda_tarvik_sfa_app'] },
  { name: 'navigation.items.accountsQuenta.label', icon: businessOutline, route: '/sfa-quenta/account-list', permissions: ['account_management_tarvik_sfa_app'] },
  { name: 'navigation.items.order.label', icon: cartOutline, route: '/sfa-quenta/order-list', permissions: ['ordering_tarvik_sfa_app'] },
  { name: 'navigation.items.myVisitPlans.label', icon: mapOutline, route: '/sfa-quenta/visit-plan-list', permissions: ['visit_planning_management_tarvik_sfa_app'] },
  { name: 'navigation.items.myTeamsVisitPlans.label', icon: peopleOutline, route: '/sfa-quenta/visit-plan-list-team', permissions: [], property: 'isManager' },
  { name: 'navigation.items.transferOrders.label', icon: cubeOutline, route: '/warehousing/sap-transfer-order-list', permissions: ['transfer_order_tarvik_sfa_app'] },
  { name: 'navigation.items.settings.label', icon: settingsOutline, route: '/settings', permissions: ['app_default'] },
];

// prettier-ignore
export const crmMenu: MenuItem[] = [
  { name: 'navigation.items.dashboard.label', icon: homeOutline, route: '/', permissions: ['app_default'] },
  { name: 'navigation.items.projects.label', icon: briefcaseOutline, route: '/projects', permissions: ['project_management_brisco_app'] },
  { name: 'navigation.items.specifications.label', icon: documentTextOutline, route: '/specifications', permissions: ['specification_management_brisco_app'] },
  { name: 'navigation.items.activities.label', icon: calendarOutline, route: '/activities', permissions: ['activities_brisco_app'] },
  { name: 'navigation.items.accounts.label', icon: businessOutline, route: '/accounts', permissions: ['account_management_brisco_app'] },
  { name: 'navigation.items.coatings.subitems.contacts', icon: personOutline, route: '/contacts', permissions: ['contact_management_brisco_app'] },
  { name: 'navigation.items.coatings.subitems.opportunities', icon: trendingUpOutline, route: '/opportunities', permissions: ['account_opportunities_management_brisco_app'] },
  { name: 'navigation.items.storeList.label', icon: storefrontOutline, route: '/sfa/store-list', permissions: ['store_account_management_tarvik_sfa_app'] },
  { name: 'visitPlanning.label', icon: mapOutline, route: '/sfa/visit-planning', permissions: ['visit_planning_brisco_app'] },
  { name: 'visitExecution.label', icon: walkOutline, route: '/sfa/visit-execution', permissions: ['visit_planning_brisco_app'] },
  { name: 'navigation.items.visitPlanTemplates.label', icon: copyOutline, route: '/sfa/template-list', permissions: ['visit_plan_template_management_tarvik_sfa_app'] },
  { name: 'navigation.items.todoList.label', icon: checkboxOutline, route: '/sfa/todo-list', permissions: ['todo_list_tarvik_sfa_app'] },
  { name: 'navigation.items.retailStandard.label', icon: ribbonOutline, route: '/sfa/retail-standard', permissions: ['retail_standard_tarvik_sfa_app'] },
  { name: 'navigation.items.settings.label', icon: settingsOutline, route: '/settings', permissions: ['app_default'] },
];

export const visibleItems = (items: MenuItem[], user: User, properties: MenuProperties): MenuItem[] =>
  items.filter(({ permissions, operation, property }) =>
    permissions.length ? user.hasPermissions(permissions, operation) : !!property && properties[property],
  );
