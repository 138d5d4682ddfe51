import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import {
  type Specification,
  type SpecificationSurface,
  type SpecificationSurfacePreTreatment,
  SpecificationVersion,
} from '../../../data/entities/projects';
import type { Writable } from '../../../data/local-model.service';
import { JobQueueService } from '../../../sync/job-queue/job-queue.service';
import { SpecificationService } from '../specification.service';
import { SpecificationSurfaceFilterService } from './specification-surface-filter.service';
import { SpecificationSurfacePreTreatmentService } from './specification-surface-pre-treatment.service';
import { SpecificationSurfaceService } from './specification-surface.service';

/** A pre-treatment that a surface gets: a copy of the catalogue's whose texts the user may rewrite. */
export type SurfacePreTreatment = Pick<
  SpecificationSurfacePreTreatment,
  'uuid' | 'pre_treatment_id' | 'name' | 'description'
> & { pre_treatment_code: string | null };

export interface EditedSurface {
  surface: SpecificationSurface;
  /** The columns that the user has changed. */
  changes: Writable<SpecificationSurface>;
  preTreatments: SurfacePreTreatment[];
  /** The options under which its painting system was chosen; nothing when none was chosen anew. */
  filterOptionIds?: number[];
}

/** Stores a surface and all that hangs on it with their uploads in one step: all of it, or nothing. */
@Injectable({ providedIn: 'root' })
export class SurfaceWriter {
  private readonly jobQueue = inject(JobQueueService);
  private readonly surfaces = inject(SpecificationSurfaceService);
  private readonly preTreatments = inject(SpecificationSurfacePreTreatmentService);
  private readonly filters = inject(SpecificationSurfaceFilterService);
  private readonly specifications = inject(SpecificationService);

  async save(edited: EditedSurface, specification: Specification): Promise<void> {
    const { surface, preTreatments, filterOptionIds } = edited;
    const { uuid } = surface;
    const schemes = { ...surface } as SpecificationSurface;
    await firstValueFrom(this.surfaces.createMaintenanceScheme(specification, schemes));
    const { maintenance_years, alternative_maintenance_years } = schemes;
    const filled = { maintenance_years, alternative_maintenance_years };
    const isNew = !(await this.surfaces.findOneLocalP({ uuid }));
    const ofSurface = { specification_surface_uuid: uuid, deleted_at: null };
    const oldPreTreatments = await this.preTreatments.findLocalP(ofSurface);
    const oldFilters = filterOptionIds ? await this.filters.findLocalP(ofSurface) : [];

    await this.jobQueue.together(async step => {
      // What the server has deleted meanwhile is entered anew rather than lost.
      if (isNew) await step.create(this.surfaces, { ...surface, ...filled });
      else await step.update(this.surfaces, uuid, { ...edited.changes, ...filled });

      const chosen = new Set(preTreatments.map(entry => entry.uuid));
      for (const old of oldPreTreatments) if (!chosen.has(old.uuid)) await step.remove(this.preTreatments, old);
      const rows = preTreatments
        .filter(entry => !oldPreTreatments.some(old => isSame(old, entry)))
        .map(({ pre_treatment_id, name, description, uuid }) => ({
          ...{ uuid, pre_treatment_id, name, description },
          ...ofSurface,
        }));
      if (rows.length) await step.create(this.preTreatments, rows);

      for (const old of oldFilters) await step.remove(this.filters, old);
      const options = (filterOptionIds ?? []).map(id => ({
        specification_surface_uuid: uuid,
        painting_system_filter_option_id: id,
      }));
      if (options.length) await step.create(this.filters, options);

      if (isNew && !specification.version) {
        await step.update(this.specifications, specification.uuid, { version: SpecificationVersion.PS2 });
      }
    });
  }
}

const isSame = (old: SpecificationSurfacePreTreatment, { uuid, name, description }: SurfacePreTreatment) =>
  old.uuid === uuid && old.name === name && old.description === description;
