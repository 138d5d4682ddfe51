/*
 * Gathers the project and specification entities in one place, as a map for code that handles the
 * models together and as named exports for code that needs one class. Enums and the
 * MaintenanceYear type are passed on separately and stay out of the map. Specification imports its
 * enum straight from the enum module, so it does not depend on this index in turn.
 */
import { Project } from './project.entity';
import { Specification } from './specification.entity';
import { SpecificationBuildingPart } from './specification-building-part.entity';
import { SpecificationNen2767Score } from './specification-nen2767-score.entity';
import { SpecificationNenScoreCard } from './specification-nen-score-card.entity';
import { SpecificationSection } from './specification-section.entity';
import { SpecificationSurface } from './specification-surface.entity';
import { SpecificationSurfaceFilter } from './specification-surface-filter.entity';
import { SpecificationSurfacePreTreatment } from './specification-surface-pre-treatment.entity';
import { UserPaintingSystem } from './user-painting-system.entity';
import { UserPreTreatment } from './user-pre-treatment.entity';
import { UserSection } from './user-section.entity';

/** Keys are the display names of the tables; they are texts and survive minification. */
export const projectModels = {
  Project,
  Specification,
  SpecificationBuildingPart,
  SpecificationNen2767Score,
  SpecificationNenScoreCard,
  SpecificationSection,
  SpecificationSurface,
  SpecificationSurfaceFilter,
  SpecificationSurfacePreTreatment,
  UserPaintingSystem,
  UserPreTreatment,
  UserSection,
};

/**
 * A new entity belongs both in the map and in this list.
 */
export {
  Project,
  Specification,
  SpecificationBuildingPart,
  SpecificationNen2767Score,
  SpecificationNenScoreCard,
  SpecificationSection,
  SpecificationSurface,
  SpecificationSurfaceFilter,
  SpecificationSurfacePreTreatment,
  UserPaintingSystem,
  UserPreTreatment,
  UserSection,
};
export { SpecificationType, SpecificationVersion } from './specification.enums';
export type { MaintenanceYear } from './specification-surface.entity';
