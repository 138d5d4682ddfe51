import type { SpecificationSurface } from '../../data/entities/projects';
import type { SurfacePreTreatment } from '../../services/specifications/surfaces/surface-writer.service';

/** Stands for the uuid in the address of a surface that is yet to be made. */
export const NEW_SURFACE = 'new';

/** A new surface as the device keeps it until it is saved. */
export type UnfinishedSurface = SpecificationSurface & {
  preTreatments: SurfacePreTreatment[];
  filterOptionIds?: number[];
};

/** Worth to be offered again: square metres alone are not. */
export const hasContent = ({ preTreatments, ...surface }: UnfinishedSurface): boolean =>
  !!preTreatments.length ||
  !!(surface.name || surface.painting_system_id || surface.alternative_painting_system_id || surface.comments);
