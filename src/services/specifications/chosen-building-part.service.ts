import { Injectable } from '@angular/core';
import type { BuildingPart } from '../../data/entities/catalog';
import { SpecificationBuildingPart } from '../../data/entities/projects';
import { LocalModelService } from '../../data/local-model.service';
import { allOf, is, joined, live } from '../../data/sql/rules';
import type { WithJoined } from '../common/joined-columns';
import { related } from '../common/joins';

/** A building part of a specification with what the catalogue says of it. */
export type ChosenBuildingPart = WithJoined<SpecificationBuildingPart, 'building_part', BuildingPart>;

const buildingPart = related('building_parts', 'building_part', 'building_part_id');

/** Reads the building parts of specifications, for their own service and for that of their surfaces. */
@Injectable({ providedIn: 'root' })
export class ChosenBuildingPartService extends LocalModelService<SpecificationBuildingPart> {
  readonly modelType = SpecificationBuildingPart;
  readonly tableAlias = 'specification_building_part';

  async findOfSpecification(specificationId: number | null): Promise<ChosenBuildingPart[]> {
    if (!specificationId) return [];
    const rules = allOf(
      is('specification_id', specificationId),
      live(),
      joined('building_part'),
      live('building_part'),
    );
    const ordered = { ...rules, orderBy: { sort: 'building_part.weight' } };
    return (await this.findLocalWhereP(ordered, [buildingPart])) as ChosenBuildingPart[];
  }

  async findByUuid(uuid: string): Promise<ChosenBuildingPart | null> {
    return (await this.findOneLocalP({ uuid, deleted_at: null }, [buildingPart])) as ChosenBuildingPart | null;
  }
}
