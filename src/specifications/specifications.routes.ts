import type { Routes } from '@angular/router';

/** The pages of one specification: its tabs, and what is opened from them. */
// prettier-ignore
const tabRoutes: Routes = [
  { path: '', pathMatch: 'full', loadComponent: async () => (await import('./detail/specification.page')).SpecificationPage },
  { path: 'building-parts', loadComponent: async () => (await import('./building-parts/building-parts.page')).BuildingPartsPage },
  { path: 'sections', loadComponent: async () => (await import('./sections/sections.page')).SectionsPage },
  { path: 'sections/group-detail/:groupUuid', loadComponent: async () => (await import('./sections/section-group-detail.page')).SectionGroupDetailPage },
  { path: 'surfaces', loadComponent: async () => (await import('./surfaces/surfaces.page')).SurfacesPage },
  { path: 'surfaces/:surfaceUuid', loadComponent: async () => (await import('./surface-detail/surface-detail.page')).SurfaceDetailPage },
  { path: 'surfaces/:surfaceUuid/photos', loadComponent: async () => (await import('./photos/surface-photos.page')).SurfacePhotosPage },
  { path: 'surfaces/:surfaceUuid/photos/:photoUuid/edit', loadComponent: async () => (await import('./photos/photo-editor.page')).PhotoEditorComponent },
  { path: 'maintenance-scheme', loadComponent: async () => (await import('./maintenance-scheme/maintenance-scheme.page')).MaintenanceSchemePage },
  { path: 'nen2767', loadComponent: async () => (await import('./nen2767/nen2767.page')).NEN2767Page },
  { path: 'nen2767/:nenItemUuid', loadComponent: async () => (await import('./nen2767/nen-item-detail.page')).NenItemDetailPage },
  { path: 'warranty', loadComponent: async () => (await import('./warranty/warranty.page')).WarrantyPage },
  { path: 'reports', loadComponent: async () => (await import('./reports/reports.page')).ReportsPage },
];

/** One line a page. */
// prettier-ignore
export const specificationRoutes: Routes = [
  { path: 'projects', loadComponent: async () => (await import('./projects/projects.page')).ProjectsPage },
  { path: 'projects/detail/:uuid', loadComponent: async () => (await import('./projects/project-detail.page')).ProjectDetailPage },
  { path: 'specifications', pathMatch: 'full', redirectTo: 'specifications/specifications' },
  { path: 'specifications/specifications', loadComponent: async () => (await import('./list/specifications.page')).SpecificationsPage },
  {
    path: 'specifications/detail/:uuid',
    loadComponent: async () => (await import('./tabs/specification-tabs.page')).SpecificationTabs,
    children: tabRoutes,
  },
];
