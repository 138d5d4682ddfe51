import { Component, computed, inject, input, signal } from '@angular/core';
import { IonButton, IonContent, IonIcon, IonItem, IonToolbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { closeCircle } from 'ionicons/icons';
import { firstValueFrom } from 'rxjs';
import type { PaintingSystem, PaintSysPaintSysFilterOpt } from '../../data/entities/catalog';
import { BuildingPartPaintingSystemService } from '../../services/specifications/catalog/building-part-painting-system.service';
import {
  type FilterOption,
  PaintingSystemOptionFilterService,
} from '../../services/specifications/catalog/painting-system-option-filter.service';
import { PsPsFilterOptionService } from '../../services/specifications/catalog/ps-ps-filter-option.service';
import type { ChosenBuildingPart } from '../../services/specifications/chosen-building-part.service';
import { UserPaintingSystemService } from '../../services/specifications/favourites/user-painting-system.service';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { Overlays } from '../../ui/overlay/overlays.service';
import { reply } from '../../ui/overlay/reply';
import { permissions } from '../../ui/permissions/permissions';
import { CatalogueList } from '../catalogue/catalogue-list';
import { CatalogueRowsComponent } from '../catalogue/catalogue-rows.component';
import { CatalogueSearchComponent } from '../catalogue/catalogue-search.component';
import { systemsWith } from './painting-system-choice';

const NO_MATCH = 'paintingSystem.message.info.noPaintingSystemAvailable';

export interface ChosenPaintingSystem {
  system: PaintingSystem;
  filterOptionIds: number[];
}

/** Chooses a painting system among those that suit a building part. */
@Component({
  selector: 'page-painting-systems',
  imports: [
    CatalogueRowsComponent,
    CatalogueSearchComponent,
    IonButton,
    IonContent,
    IonIcon,
    IonItem,
    IonToolbar,
    PopupHeaderComponent,
    TranslatePipe,
  ],
  templateUrl: './painting-systems.modal.html',
  styleUrl: './catalogue-modal.css',
})
export class PaintingSystemsPage {
  readonly reply = reply<ChosenPaintingSystem>();
  readonly buildingPart = input.required<ChosenBuildingPart>();
  readonly may = permissions('use_painting_system_filter_brisco_app');
  readonly clearIcon = closeCircle;

  /** The options of each filter, and the one chosen. */
  readonly filters = signal<[name: string, options: FilterOption[]][]>([]);
  readonly chosen = signal<ReadonlyMap<string, FilterOption>>(new Map());
  readonly optionIds = computed(() => [...this.chosen().values()].map(({ id }) => id!));
  private readonly links = signal<PaintSysPaintSysFilterOpt[]>([]);
  private readonly filtered = computed(() => systemsWith(this.optionIds(), this.links()));

  private readonly systems = inject(BuildingPartPaintingSystemService);
  private readonly options = inject(PaintingSystemOptionFilterService);
  private readonly optionLinks = inject(PsPsFilterOptionService);
  private readonly overlays = inject(Overlays);

  readonly list = new CatalogueList<PaintingSystem>(
    () => this.systems.getPaintingSystemsP(this.buildingPart().building_part_id),
    inject(UserPaintingSystemService),
    ({ name, code, top_coat_name, description }) => [name, code, top_coat_name, description].join('\n'),
    ({ id }) => !this.may().use_painting_system_filter_brisco_app || this.filtered().has(id),
  );
  readonly emptyTexts = computed(() => ({
    none:
      this.may().use_painting_system_filter_brisco_app && !this.chosen().size
        ? 'paintingSystem.message.info.selectFilterOption'
        : NO_MATCH,
    noMatch: NO_MATCH,
    noFavourite: 'paintingSystem.message.info.noFavoritePaintingSystemAvailable',
  }));

  async ionViewWillEnter(): Promise<void> {
    const [groups, links] = await Promise.all([
      firstValueFrom(this.options.getPSFilterOptionsGroupedByFilterGroup()),
      this.optionLinks.findLocalP(),
      this.list.reload(),
    ]);
    this.filters.set([...groups]);
    this.links.set(links);
  }

  async selectFilterOption(filter: string, options: FilterOption[]): Promise<void> {
    const choices = options.map(value => ({ value, text: value.name ?? '' }));
    const option = await this.overlays.choose(filter, choices, this.chosen().get(filter));
    if (option) this.chosen.update(chosen => new Map(chosen).set(filter, option));
  }

  clearFilter(filter: string): void {
    this.chosen.update(chosen => new Map([...chosen].filter(([name]) => name !== filter)));
  }

  async selectPaintingSystem(system: PaintingSystem): Promise<void> {
    await this.reply.answer({ system, filterOptionIds: this.optionIds() });
  }
}
