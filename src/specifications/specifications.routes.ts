import type { Routes } from '@angular/router';
import { toCome } from '../ui/coming-soon/to-come';

/** The pages of one specification, as tabs. */
// prettier-ignore
const tabRoutes: Routes = [
  toCome(':uuid', 'models.specifications'),
  toCome(':uuid/building-parts', 'models.building_parts'),
  toCome(':uuid/sections', 'models.sections'),
  toCome(':uuid/sections/group-detail/:groupUuid', 'models.section_groups'),
  toCome(':uuid/surfaces', 'models.specification_surfaces'),
  toCome(':uuid/surfaces/:surfaceUuid', 'models.specification_surfaces'),
  toCome(':uuid/surfaces/:surfaceUuid/photos', 'models.attachments'),
  toCome(':uuid/surfaces/:surfaceUuid/photos/:photoUuid/edit', 'models.attachments'),
  toCome(':uuid/maintenance-scheme', 'models.specifications'),
  toCome(':uuid/nen2767', 'models.specification_nen2767_scores'),
  toCome(':uuid/nen2767/:nenItemUuid', 'models.specification_nen2767_scores'),
  toCome(':uuid/warranty', 'models.specifications'),
  toCome(':uuid/reports', 'models.attachments'),
];

/** One line a page. */
// prettier-ignore
export const specificationRoutes: Routes = [
  toCome('projects', 'navigation.items.projects.label'),
  toCome('projects/detail/:uuid', 'models.projects'),
  { path: 'specifications', pathMatch: 'full', redirectTo: 'specifications/specifications' },
  toCome('specifications/specifications', 'navigation.items.specifications.label'),
  { path: 'specifications/detail', children: tabRoutes },
];
