import { Component, computed, inject, signal } from '@angular/core';
import { IonButton, IonIcon, IonItem, IonList } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { arrowForward, trashOutline } from 'ionicons/icons';
import { firstValueFrom } from 'rxjs';
import type { BuildingPart } from '../../data/entities/catalog';
import { BuildingPartService } from '../../services/specifications/catalog/building-part.service';
import { SpecificationBuildingPartService } from '../../services/specifications/specification-building-part.service';
import { ChoicePageComponent } from '../choice/choice-page.component';
import { SpecificationBasePage } from '../tabs/specification-base.page';
import { BuildingPartChoice } from './building-part-choice.service';

/** Which parts of the building the specification describes. */
@Component({
  selector: 'page-building-parts',
  imports: [ChoicePageComponent, IonButton, IonIcon, IonItem, IonList, TranslatePipe],
  templateUrl: './building-parts.page.html',
  styleUrl: '../choice/choice-rows.css',
})
export class BuildingPartsPage extends SpecificationBasePage {
  readonly selectedBuildingParts = signal<BuildingPart[]>([]);
  /** Those of the specification's system set that are not chosen yet. */
  readonly availableBuildingParts = computed(() => {
    const chosen = new Set(this.selectedBuildingParts().map(({ id }) => id));
    return this.offered().filter(({ id }) => !chosen.has(id));
  });
  readonly isLoaded = signal(false);
  readonly icons = { arrowForward, trashOutline };

  private readonly offered = signal<BuildingPart[]>([]);
  private readonly buildingParts = inject(BuildingPartService);
  private readonly links = inject(SpecificationBuildingPartService);
  private readonly choice = inject(BuildingPartChoice);

  override async initialise(): Promise<void> {
    await super.initialise();
    const specification = this.specification();
    if (!specification) return;
    await this.attempt(async () => {
      const [offered] = await Promise.all([
        firstValueFrom(this.buildingParts.getBuildingParts(specification.system_set_id!)),
        this.readSelected(),
      ]);
      this.offered.set(offered);
      this.isLoaded.set(true);
    }, 'loading-building-parts');
  }

  async selectBuildingPart(part: BuildingPart): Promise<void> {
    await this.choice.add(this.specification()!, part);
    await this.readSelected();
    this.logAction('add', 'User has added a building part', 'building_part', part);
  }

  async showConfirmDeleteBuildingPart(part: BuildingPart): Promise<void> {
    if (!(await this.utility.confirm('buildingParts.message.dialog.deleteBuildingPart', part.name, true))) return;
    await this.choice.remove(this.specification()!, part);
    await this.readSelected();
    this.logAction('remove', 'User has removed a building part', 'building_part', part);
  }

  private async readSelected(): Promise<void> {
    const parts = await firstValueFrom(this.links.getBuildingParts(this.specification()!.id!));
    this.selectedBuildingParts.set(parts);
  }
}
