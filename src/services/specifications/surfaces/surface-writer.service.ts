import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import {
  type Specification,
  type SpecificationSurface,
  type SpecificationSurfacePreTreatment,
  SpecificationVersion,
} from '../../../data/entities/projects';
import { changedByUser } from '../../../data/local-edits';
import type { Writable } from '../../../data/local-model.service';
import { allOf, among, live } from '../../../data/sql/rules';
import { JobQueueService } from '../../../sync/job-queue/job-queue.service';
import { SpecificationBuildingPartService } from '../specification-building-part.service';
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
  /** Those that the user saw when he began. What a sync has brought since is not his to take away. */
  preTreatmentsBefore: SurfacePreTreatment[];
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
  private readonly buildingParts = inject(SpecificationBuildingPartService);
  private readonly specifications = inject(SpecificationService);

  async save(edited: EditedSurface, specification: Specification): Promise<void> {
    const { surface, preTreatments, filterOptionIds } = edited;
    const { uuid } = surface;
    const stored = await this.surfaces.findOneLocalP({ uuid });
    // What a sync has taken away meanwhile is entered anew rather than lost.
    const isNew = !stored || !!stored.deleted_at;
    const part = await this.buildingParts.findOneLocalP({ uuid: surface.specification_building_part_uuid });
    const filled = await this.missingSchemes(specification, isNew ? surface : { ...stored, ...edited.changes });
    const ofSurface = { specification_surface_uuid: uuid, deleted_at: null };
    const before = isNew ? [] : edited.preTreatmentsBefore;
    const chosen = new Set(preTreatments.map(entry => entry.uuid));
    const gone = before.map(entry => entry.uuid).filter(entry => !chosen.has(entry));
    const oldPreTreatments = await this.preTreatments.findLocalWhereP(allOf(live(), among('uuid', gone)));
    const known = await this.preTreatments.readStored(preTreatments);
    const oldFilters = filterOptionIds ? await this.filters.findLocalP(ofSurface) : [];

    // Completed meanwhile, it may have left the device. What was entered is stored all the same.
    const isHere = await this.specifications.findOrFetch(specification.uuid).catch(() => null);

    await this.jobQueue.together(async step => {
      if (part?.deleted_at) await step.update(this.buildingParts, part.uuid, { deleted_at: null });
      if (isNew) await step.create(this.surfaces, { ...surface, ...filled, deleted_at: null });
      else await step.update(this.surfaces, uuid, { ...edited.changes, ...filled });

      for (const old of oldPreTreatments) await step.remove(this.preTreatments, old);
      const rows = preTreatments.flatMap(({ uuid, pre_treatment_id, name, description }) => {
        const texts = { name, description };
        const old = before.find(entry => entry.uuid === uuid);
        const changes = changedByUser(texts, old ?? {});
        if (old && !Object.keys(changes).length) return [];
        if (old && known.has(uuid)) return [{ uuid, ...changes, deleted_at: null }];
        return [{ uuid, pre_treatment_id, ...texts, ...ofSurface }];
      });
      if (rows.length) await step.create(this.preTreatments, rows);

      for (const old of oldFilters) await step.remove(this.filters, old);
      const options = (filterOptionIds ?? []).map(id => ({
        specification_surface_uuid: uuid,
        painting_system_filter_option_id: id,
      }));
      if (options.length) await step.create(this.filters, options);

      if (isNew && isHere && !specification.version) {
        await step.update(this.specifications, specification.uuid, { version: SpecificationVersion.PS2 });
      }
    });
  }

  /** One that is there stays as it is. */
  private async missingSchemes(specification: Specification, surface: Writable<SpecificationSurface>) {
    const { maintenance_years, alternative_maintenance_years } = surface;
    const schemes = { ...surface } as SpecificationSurface;
    await firstValueFrom(this.surfaces.createMaintenanceScheme(specification, schemes));
    return {
      ...(maintenance_years ? {} : { maintenance_years: schemes.maintenance_years }),
      ...(alternative_maintenance_years
        ? {}
        : { alternative_maintenance_years: schemes.alternative_maintenance_years }),
    };
  }
}
