import { Injectable, inject } from '@angular/core';
import dayjs from 'dayjs';
import { firstValueFrom, type Observable } from 'rxjs';
import { streamOf } from '../../../core/streams';
import {
  SpecificationSurface,
  SpecificationSurfaceFilter,
  SpecificationSurfacePreTreatment,
} from '../../../data/entities/projects';
import { asList, type OneOrMany, type Writable } from '../../../data/local-model.service';
import { currentUuid } from '../../../data/replaced-uuids';
import { allOf, is, live } from '../../../data/sql/rules';
import type { LeftJoinSpec } from '../../../data/sql/rule-query';
import type { Row } from '../../../sync/remote-resource';
import { deleteBelow } from '../../../sync/upload';
import { SpecificationSurfacePhotoService } from '../../attachments/specification-surface-photo.service';
import { deleteDependants } from '../../common/cascade';
import { BelowSpecificationService } from '../below-specification.service';
import { PaintingSystemService } from '../catalog/painting-system.service';
import { type ChosenBuildingPart, ChosenBuildingPartService } from '../chosen-building-part.service';
import { type MaintenancePlan, type MaintenanceRhythm, maintenanceScheme } from './maintenance-scheme';
import { SpecificationSurfaceFilterService } from './specification-surface-filter.service';
import { SpecificationSurfacePreTreatmentService } from './specification-surface-pre-treatment.service';

export type BuildingPartWithSurfaces = ChosenBuildingPart & { surfaces: SpecificationSurface[] };

type Surface = SpecificationSurface;
type OfBuildingPart = Pick<Surface, 'specification_building_part_uuid'>;

const buildingPart: LeftJoinSpec = {
  ...{ table: 'specification_building_part', alias: 'part', columns: [] },
  ...{ property: 'uuid', joinProperty: 'specification_building_part_uuid' },
};

const keyOf = (buildingPartUuid: string | null) => `${buildingPartUuid}.surface.tmp`;
/** A page may have been opened before the server named the building part anew. */
const temporaryKey = (surface: OfBuildingPart) => currentUuid(keyOf(surface.specification_building_part_uuid));

/** The painted surfaces of a building part. Each goes with its pre-treatments, photos and filters. */
@Injectable({ providedIn: 'root' })
export class SpecificationSurfaceService extends BelowSpecificationService<Surface> {
  readonly modelType = SpecificationSurface;
  readonly tableAlias = 'specification_surface';
  readonly modelApiPath = 'specification-surfaces';
  override readonly modelStorageKey = 'specification-surface';
  override readonly filledWith = {
    painting_system_name: 'painting_system_id',
    painting_system_description: 'painting_system_id',
    top_coat_name: 'painting_system_id',
    warranty: 'painting_system_id',
    alternative_painting_system_name: 'alternative_painting_system_id',
    alternative_painting_system_description: 'alternative_painting_system_id',
    alternative_top_coat_name: 'alternative_painting_system_id',
  };
  protected readonly parents = 'buildingParts';
  protected readonly parentColumn = 'specification_building_part_uuid';

  private readonly paintingSystemService = inject(PaintingSystemService);
  private readonly preTreatmentService = inject(SpecificationSurfacePreTreatmentService);
  private readonly photoService = inject(SpecificationSurfacePhotoService);
  private readonly filterService = inject(SpecificationSurfaceFilterService);
  private readonly chosenBuildingPartService = inject(ChosenBuildingPartService);

  async getSpecificationBuildingPartSurfacesP(specificationId: number | null): Promise<BuildingPartWithSurfaces[]> {
    const [parts, surfaces] = await Promise.all([
      this.chosenBuildingPartService.findOfSpecification(specificationId),
      this.findLocalWhereP(allOf(live(), is('part.specification_id', specificationId)), [buildingPart]),
    ]);
    const byPart = Map.groupBy(surfaces, surface => surface.specification_building_part_uuid);
    return parts.map(part => Object.assign(part, { surfaces: byPart.get(part.uuid) ?? [] }));
  }

  // Maintenance

  /** Fills in the schemes that the surface lacks; one that the user may have edited stays. */
  createMaintenanceScheme(specification: MaintenancePlan, surface: Surface): Observable<void> {
    return streamOf(this.fillSchemes(specification, surface));
  }

  generateMaintenanceScheme(specification: MaintenancePlan, paintingSystem: MaintenanceRhythm): string {
    return maintenanceScheme(specification, paintingSystem, dayjs(Date.now()).year());
  }

  // The surface that the user has not finished yet

  async storeTemporarySurface(surface: Surface): Promise<void> {
    await this.storage.set(temporaryKey(surface), surface);
  }

  getTemporarySurface(surface: OfBuildingPart): Promise<Surface | null> {
    return this.storage.get<Surface>(temporaryKey(surface));
  }

  removeTemporarySurface(surface: OfBuildingPart): Promise<void> {
    return this.storage.remove(temporaryKey(surface));
  }

  /** The server has named the building part anew. */
  async moveTemporarySurface(oldUuid: string, specification_building_part_uuid: string): Promise<void> {
    const surface = await this.storage.get<Surface>(keyOf(oldUuid));
    if (!surface) return;
    // One that an open page has kept since is newer.
    const isKept = await this.getTemporarySurface({ specification_building_part_uuid });
    if (!isKept) await this.storeTemporarySurface(Object.assign(surface, { specification_building_part_uuid }));
    await this.storage.remove(keyOf(oldUuid));
  }

  // Deletion

  override async deleteLocalP(data: OneOrMany<Writable<Surface>>): Promise<OneOrMany<Surface> | undefined> {
    await this.deleteWhatBelongsTo(data);
    return super.deleteLocalP(data);
  }

  override async softDeleteLocalP(data: OneOrMany<Writable<Surface>>): Promise<OneOrMany<Surface>> {
    await this.deleteWhatBelongsTo(data);
    return super.softDeleteLocalP(data);
  }

  override async deleteRemoteP(uuid: string): Promise<Row | null> {
    const ofSurface = { specification_surface_uuid: uuid };
    await deleteBelow(this.preTreatmentService, await this.preTreatmentService.findLocalP(ofSurface));
    await deleteBelow(this.photoService, await this.findPhotos(uuid, true));
    await deleteBelow(this.filterService, await this.filterService.findLocalP(ofSurface));
    return super.deleteRemoteP(uuid);
  }

  private async deleteWhatBelongsTo(data: OneOrMany<Writable<Surface>>): Promise<void> {
    const values = asList(data).map(({ uuid }) => uuid!);
    const ofSurfaces = { column: 'specification_surface_uuid', values };
    await deleteDependants(this.databaseService, { type: SpecificationSurfacePreTreatment, ...ofSurfaces });
    for (const uuid of values) await this.photoService.deleteP(await this.findPhotos(uuid));
    await deleteDependants(this.databaseService, { type: SpecificationSurfaceFilter, ...ofSurfaces });
  }

  private findPhotos(specificationSurfaceUuid: string, includeSoftDeleted = false) {
    return firstValueFrom(
      this.photoService.getSpecificationSurfacePhotos({ specificationSurfaceUuid, includeSoftDeleted }),
    );
  }

  private async fillSchemes(specification: MaintenancePlan, surface: Surface): Promise<void> {
    const generate = async (id: number | null): Promise<string | null> => {
      const system = id ? await this.paintingSystemService.findOneLocalP({ id, deleted_at: null }) : null;
      return system && this.generateMaintenanceScheme(specification, system);
    };
    surface.maintenance_years ||= await generate(surface.painting_system_id);
    surface.alternative_maintenance_years ||= await generate(surface.alternative_painting_system_id);
  }
}
