import { Injectable } from '@angular/core';
import { BuildingPartSection } from '../../../data/entities/catalog';
import { LocalModelService } from '../../../data/local-model.service';

@Injectable({ providedIn: 'root' })
export class BuildingPartSectionService extends LocalModelService<BuildingPartSection> {
  readonly modelType = BuildingPartSection;
  readonly tableAlias = 'building_part_section';
}
