import { Injectable, inject } from '@angular/core';
import { BuildingPartPaintingSystem, type PaintingSystem } from '../../../data/entities/catalog';
import { LocalModelService } from '../../../data/local-model.service';
import { allOf, among, is, live } from '../../../data/sql/rules';
import { PaintingSystemService } from './painting-system.service';

/** Which painting systems suit which building part. */
@Injectable({ providedIn: 'root' })
export class BuildingPartPaintingSystemService extends LocalModelService<BuildingPartPaintingSystem> {
  readonly modelType = BuildingPartPaintingSystem;
  readonly tableAlias = 'building_part_painting_system';

  private readonly paintingSystemService = inject(PaintingSystemService);

  async getPaintingSystemsP(buildingPartId: number): Promise<PaintingSystem[]> {
    const links = await this.findLocalP({ building_part_id: buildingPartId, deleted_at: null });
    const ids = links.map(link => link.painting_system_id);
    const offered = allOf(live(), among('id', ids), is('active', 1));
    return this.paintingSystemService.findLocalWhereP({ ...offered, orderBy: { sort: 'sort_order' } });
  }
}
