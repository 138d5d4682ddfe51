import { Component, inject, signal } from '@angular/core';
import { IonToggle } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { Translator } from '../../core/translator';
import type { SpecificationSurface } from '../../data/entities/projects';
import { allOf, among } from '../../data/sql/rules';
import { PaintingSystemService } from '../../services/specifications/catalog/painting-system.service';
import {
  type BuildingPartWithSurfaces,
  SpecificationSurfaceService,
} from '../../services/specifications/surfaces/specification-surface.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { CardComponent } from '../../ui/card/card.component';
import { RecordPageComponent } from '../../ui/card/record-page.component';
import { MemoryList } from '../../ui/list/memory-list';
import type { Choice } from '../../ui/overlay/overlays.service';
import { SurfaceListComponent } from '../surfaces/surface-list.component';
import { SpecificationBasePage } from '../tabs/specification-base.page';

const MOST_YEARS = 10;

type ShownSurface = SpecificationSurface & {
  /** What its painting system allows. */
  painting_system_warranty: number;
  has_warranty: boolean;
};

type Warranty = Pick<ShownSurface, 'warranty' | 'has_warranty'>;

/** For how many years each surface is guaranteed. Every change is stored at once. */
@Component({
  selector: 'page-warranty',
  imports: [CardComponent, IonToggle, RecordPageComponent, SurfaceListComponent, TranslatePipe],
  templateUrl: './warranty.page.html',
  styleUrl: './warranty.page.css',
})
export class WarrantyPage extends SpecificationBasePage {
  readonly list = new MemoryList(
    () => this.loadWarrantyData(),
    part => part.building_part_name ?? '',
    2,
  );
  readonly warrantyYears = signal<Choice<number>[]>([]);

  private readonly surfaceService = inject(SpecificationSurfaceService);
  private readonly paintingSystemService = inject(PaintingSystemService);
  private readonly jobQueue = inject(JobQueueService);
  private readonly translator = inject(Translator);

  override async initialise(): Promise<void> {
    await super.initialise();
    await this.list.reload();
  }

  async onChangeHasWarranty(surface: ShownSurface, has_warranty: boolean): Promise<void> {
    await this.store(surface, { has_warranty, warranty: has_warranty ? surface.painting_system_warranty : 0 });
  }

  async onChangeWarranty(surface: ShownSurface, warranty: number): Promise<void> {
    if (warranty > surface.painting_system_warranty) {
      this.utility.presentI18nToast('warranty.message.info.higherWarranty', 'danger');
    }
    await this.store(surface, { warranty, has_warranty: warranty !== 0 });
  }

  /** What could not be stored does not show, either. */
  private async store(surface: ShownSurface, { warranty, has_warranty }: Warranty): Promise<void> {
    const { warranty: oldWarranty, has_warranty: hadWarranty } = surface;
    Object.assign(surface, { warranty, has_warranty });
    try {
      await this.jobQueue.update(this.surfaceService, surface.uuid, { warranty });
    } catch (error) {
      Object.assign(surface, { warranty: oldWarranty, has_warranty: hadWarranty });
      this.redraw();
      await this.handleError(error);
    }
  }

  private async loadWarrantyData(): Promise<BuildingPartWithSurfaces[]> {
    const id = this.specification()?.id ?? null;
    const parts = await this.surfaceService.getSpecificationBuildingPartSurfacesP(id);
    const surfaces = parts.flatMap(part => part.surfaces);
    const ids = surfaces.map(({ painting_system_id }) => painting_system_id);
    const systems = await this.paintingSystemService.findLocalWhereP(allOf(among('id', [...new Set(ids)])));
    const allowed = new Map(systems.map(system => [system.id, system.warranty ?? 0]));
    for (const surface of surfaces) {
      const painting_system_warranty = allowed.get(surface.painting_system_id) ?? 0;
      const warranty = surface.warranty ?? painting_system_warranty;
      Object.assign(surface, { painting_system_warranty, warranty, has_warranty: warranty !== 0 });
    }
    // Some systems allow more than is usual.
    const most = Math.max(MOST_YEARS, ...surfaces.map(({ warranty }) => warranty!));
    this.warrantyYears.set(await this.readChoices(most));
    return parts;
  }

  private async readChoices(most: number): Promise<Choice<number>[]> {
    const [none, year, years] = await Promise.all(
      ['warranty.noWarranty', 'warranty.year', 'warranty.years'].map(key => this.translator.translate(key)),
    );
    const textOf = (value: number) => (value ? `${value} ${value === 1 ? year : years}` : none);
    return Array.from({ length: most + 1 }, (_, value) => ({ value, text: textOf(value) }));
  }
}
