import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { streamOf } from '../../../core/streams';
import { BuildingPart } from '../../../data/entities/catalog';
import { LocalModelService } from '../../../data/local-model.service';
import { allOf, is, live } from '../../../data/sql/rules';

@Injectable({ providedIn: 'root' })
export class BuildingPartService extends LocalModelService<BuildingPart> {
  readonly modelType = BuildingPart;
  readonly tableAlias = 'building_part';

  getBuildingParts(systemSetId: number): Observable<BuildingPart[]> {
    return streamOf(
      this.findLocalWhereP({ ...allOf(live(), is('system_set_id', systemSetId)), orderBy: { sort: 'weight' } }),
    );
  }
}
