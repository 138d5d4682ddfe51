import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import { streamOf } from '../../core/streams';
import type { BuildingPart } from '../../data/entities/catalog';
import { SpecificationBuildingPart } from '../../data/entities/projects';
import { asList, type OneOrMany, type Writable } from '../../data/local-model.service';
import { allOf, among, live } from '../../data/sql/rules';
import { currentUuid } from '../../data/replaced-uuids';
import type { Row } from '../../sync/remote-resource';
import { deleteBelow } from '../../sync/upload';
import { BelowSpecificationService } from './below-specification.service';
import { BuildingPartService } from './catalog/building-part.service';
import { type ChosenBuildingPart, ChosenBuildingPartService } from './chosen-building-part.service';
import { SpecificationSurfaceService } from './surfaces/specification-surface.service';

type Link = SpecificationBuildingPart;

/** The building parts that a specification describes. Each goes with its surfaces. */
@Injectable({ providedIn: 'root' })
export class SpecificationBuildingPartService extends BelowSpecificationService<Link> {
  readonly modelType = SpecificationBuildingPart;
  readonly tableAlias = 'specification_building_part';
  readonly modelApiPath = 'specification-building-parts';
  override readonly modelStorageKey = 'specification-building-part';
  protected readonly parents = 'specifications';
  protected readonly parentColumn = 'specification_id';

  private readonly surfaceService = inject(SpecificationSurfaceService);
  private readonly buildingPartService = inject(BuildingPartService);
  private readonly chosenBuildingPartService = inject(ChosenBuildingPartService);

  getBuildingParts(specificationId: number): Observable<BuildingPart[]> {
    const find = async () => {
      const links = await this.findLocalP({ specification_id: specificationId, deleted_at: null });
      const ids = links.map(link => link.building_part_id);
      const rules = allOf(live(), among('id', ids));
      return this.buildingPartService.findLocalWhereP({ ...rules, orderBy: { sort: 'weight' } });
    };
    return streamOf(find());
  }

  getSpecificationBuildingParts(specificationId: number): Observable<ChosenBuildingPart[]> {
    return streamOf(this.chosenBuildingPartService.findOfSpecification(specificationId));
  }

  getSpecificationBuilingPartByUuid(uuid: string): Promise<ChosenBuildingPart | null> {
    return this.chosenBuildingPartService.findByUuid(uuid);
  }

  override async syncToRemoteP(uuid: string, link: Writable<Link>): Promise<Link> {
    try {
      return await super.syncToRemoteP(uuid, link);
    } finally {
      const given = currentUuid(uuid);
      if (given !== uuid) await this.surfaceService.moveTemporarySurface(uuid, given);
    }
  }

  override async deleteRemoteP(uuid: string): Promise<Row | null> {
    const surfaces = await this.surfaceService.findLocalP({ specification_building_part_uuid: uuid });
    await deleteBelow(this.surfaceService, surfaces);
    return super.deleteRemoteP(uuid);
  }

  override async deleteLocalP(data: OneOrMany<Writable<Link>>): Promise<OneOrMany<Link> | undefined> {
    await this.surfaceService.deleteLocalP(await this.liveSurfaces(data));
    return super.deleteLocalP(data);
  }

  override async softDeleteLocalP(data: OneOrMany<Writable<Link>>): Promise<OneOrMany<Link>> {
    await this.surfaceService.softDeleteLocalP(await this.liveSurfaces(data));
    return super.softDeleteLocalP(data);
  }

  private liveSurfaces(data: OneOrMany<Writable<Link>>) {
    const uuids = asList(data).map(({ uuid }) => uuid);
    return this.surfaceService.findLocalWhereP(allOf(live(), among('specification_building_part_uuid', uuids)));
  }
}
