import { Injectable } from '@angular/core';
import { BuildingPartPreTreatment } from '../../../data/entities/catalog';
import { LocalModelService } from '../../../data/local-model.service';

@Injectable({ providedIn: 'root' })
export class BuildingPartPreTreatmentService extends LocalModelService<BuildingPartPreTreatment> {
  readonly modelType = BuildingPartPreTreatment;
  readonly tableAlias = 'building_part_pre_treatment';
}
