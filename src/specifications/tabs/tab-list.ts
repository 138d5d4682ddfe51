import { bookmarks, clipboard, document, documentText, hammer, layers, podium, ribbon } from 'ionicons/icons';
import type { Specification } from '../../data/entities/projects';

export interface SpecificationTab {
  /** Below the specification's own address. */
  path: string;
  /** Translation key. */
  title: string;
  icon: string;
  /** Whoever lacks it does not see the tab. */
  permission?: string;
  isWanted?: (specification: Specification, isOnline: boolean) => boolean;
}

/** In the order in which they show. */
export const specificationTabs: SpecificationTab[] = [
  { path: '', title: 'specifications.tabs.detail', icon: clipboard },
  {
    path: 'building-parts',
    title: 'specifications.tabs.buildingParts',
    icon: podium,
    permission: 'read_building_parts_tab_brisco_app',
  },
  {
    path: 'sections',
    title: 'specifications.tabs.sections',
    icon: bookmarks,
    permission: 'read_sections_tab_brisco_app',
  },
  { path: 'surfaces', title: 'specifications.tabs.surfaces', icon: layers, permission: 'read_surface_tab_brisco_app' },
  {
    path: 'maintenance-scheme',
    title: 'specifications.tabs.maintenanceScheme',
    icon: hammer,
    permission: 'read_maintenance_scheme_tab_brisco_app',
    isWanted: ({ hasMaintenanceScheme }) => hasMaintenanceScheme,
  },
  {
    path: 'nen2767',
    title: 'specifications.tabs.nen2767',
    icon: documentText,
    permission: 'read_nen_items_tab_brisco_app',
    isWanted: ({ hasNen }) => hasNen,
  },
  {
    path: 'warranty',
    title: 'specifications.tabs.warranty',
    icon: ribbon,
    permission: 'read_warranty_tab_brisco_app',
    isWanted: ({ hasWarranty }) => hasWarranty,
  },
  {
    path: 'reports',
    title: 'specifications.tabs.reports',
    icon: document,
    permission: 'read_reports_tab_brisco_app',
    isWanted: (_specification, isOnline) => isOnline,
  },
];
