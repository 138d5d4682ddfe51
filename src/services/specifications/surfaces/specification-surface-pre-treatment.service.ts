import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { streamOf } from '../../../core/streams';
import type { PreTreatment } from '../../../data/entities/catalog';
import { type SpecificationSurface, SpecificationSurfacePreTreatment } from '../../../data/entities/projects';
import { allOf, among, joined, live } from '../../../data/sql/rules';
import type { WithJoined } from '../../common/joined-columns';
import { related } from '../../common/joins';
import { BelowSpecificationService } from '../below-specification.service';

export type ChosenPreTreatment = WithJoined<SpecificationSurfacePreTreatment, 'pre_treatment', PreTreatment>;
export type SurfaceWithPreTreatments = SpecificationSurface & { preTreatments: ChosenPreTreatment[] };

export interface PreTreatmentsQuery {
  specificationSurfaceUuid: string;
  includeSoftDeleted?: boolean;
}

/** What is done to a surface before it is painted. */
@Injectable({ providedIn: 'root' })
export class SpecificationSurfacePreTreatmentService extends BelowSpecificationService<SpecificationSurfacePreTreatment> {
  readonly modelType = SpecificationSurfacePreTreatment;
  readonly tableAlias = 'surface_pre_treatment';
  readonly modelApiPath = 'surface-pre-treatments';
  override readonly modelStorageKey = 'surface-pre-treatment';
  protected readonly parents = 'surfaces';
  protected readonly parentColumn = 'specification_surface_uuid';

  getSpecificationSurfacePreTreatmentsP({
    specificationSurfaceUuid,
    includeSoftDeleted = false,
  }: PreTreatmentsQuery): Promise<ChosenPreTreatment[]> {
    return this.findOfSurfaces([specificationSurfaceUuid], includeSoftDeleted);
  }

  attachSpecificationSurfacesPreTreatments(surfaces: SpecificationSurface[]): Observable<SurfaceWithPreTreatments[]> {
    const attach = async () => {
      const found = await this.findOfSurfaces(surfaces.map(({ uuid }) => uuid));
      const bySurface = Map.groupBy(found, ({ specification_surface_uuid }) => specification_surface_uuid);
      return surfaces.map(surface => Object.assign(surface, { preTreatments: bySurface.get(surface.uuid) ?? [] }));
    };
    return streamOf(attach());
  }

  private async findOfSurfaces(uuids: string[], includeSoftDeleted = false): Promise<ChosenPreTreatment[]> {
    const onlyLive = includeSoftDeleted ? [] : [live(), live('pre_treatment')];
    const rules = allOf(among('specification_surface_uuid', uuids), joined('pre_treatment'), ...onlyLive);
    const preTreatment = related('pre_treatments', 'pre_treatment', 'pre_treatment_id');
    const ordered = { ...rules, orderBy: { sort: 'weight' } };
    return (await this.findLocalWhereP(ordered, [preTreatment])) as ChosenPreTreatment[];
  }
}
