import { Component, computed, inject, input, type WritableSignal } from '@angular/core';
import { IonButton, IonContent, IonFooter, IonIcon, IonToolbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { closeOutline, createOutline, informationCircleOutline } from 'ionicons/icons';
import { firstValueFrom } from 'rxjs';
import type { PreTreatment } from '../../data/entities/catalog';
import { BuildingPartPreTreatmentService } from '../../services/specifications/catalog/building-part-pre-treatment.service';
import { PreTreatmentService } from '../../services/specifications/catalog/pre-treatment.service';
import type { ChosenBuildingPart } from '../../services/specifications/chosen-building-part.service';
import { UserPreTreatmentService } from '../../services/specifications/favourites/user-pre-treatment.service';
import type { SurfacePreTreatment } from '../../services/specifications/surfaces/surface-writer.service';
import { UtilityService } from '../../ui/feedback/utility.service';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { Overlays } from '../../ui/overlay/overlays.service';
import { reply } from '../../ui/overlay/reply';
import { CatalogueList } from '../catalogue/catalogue-list';
import { CatalogueRowsComponent } from '../catalogue/catalogue-rows.component';
import { CatalogueSearchComponent } from '../catalogue/catalogue-search.component';
import { TextsModal } from '../texts/texts.modal';
import { byCode, inOrder, textsOf } from './pre-treatment-texts';

/** Chooses what is done to a surface before it is painted. Each choice shows at once where the dialog was opened. */
@Component({
  selector: 'page-pre-treatments',
  imports: [
    CatalogueRowsComponent,
    CatalogueSearchComponent,
    FooterButtonComponent,
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    IonToolbar,
    PopupHeaderComponent,
    TranslatePipe,
  ],
  templateUrl: './pre-treatments.modal.html',
  styleUrl: './catalogue-modal.css',
})
export class PreTreatmentsPage {
  readonly reply = reply();
  readonly buildingPart = input.required<ChosenBuildingPart>();
  readonly selected = input.required<WritableSignal<SurfacePreTreatment[]>>();
  /** Entries that the surface has or had: one that is chosen again comes back with its texts. */
  readonly known = input<SurfacePreTreatment[]>([]);
  readonly icons = { edit: createOutline, info: informationCircleOutline, remove: closeOutline };
  private readonly selectedIds = computed(() => new Set(this.selected()().map(entry => entry.pre_treatment_id)));

  private readonly links = inject(BuildingPartPreTreatmentService);
  private readonly preTreatments = inject(PreTreatmentService);
  private readonly overlays = inject(Overlays);
  private readonly utility = inject(UtilityService);

  readonly list = new CatalogueList<PreTreatment>(
    () => this.readAvailable(),
    inject(UserPreTreatmentService),
    ({ name, code }) => `${name}\n${code}`,
    ({ id }) => !this.selectedIds().has(id),
  );
  readonly emptyTexts = computed(() => ({
    none: this.selectedIds().size ? '' : 'preTreatments.message.info.noPreTreatmentAvailableForBuildingPart',
    noMatch: 'preTreatments.message.info.noPreTreatmentAvailable',
    noFavourite: 'preTreatments.message.info.noFavoritePreTreatment',
  }));

  ionViewWillEnter(): void {
    void this.list.reload();
  }

  selectPreTreatment({ id, code, name, description }: PreTreatment): void {
    // A second tap comes before the row has gone.
    if (this.selectedIds().has(id)) return;
    const entry = this.known().find(({ pre_treatment_id }) => pre_treatment_id === id) ?? {
      ...{ uuid: crypto.randomUUID(), pre_treatment_id: id, name, description },
      pre_treatment_code: code,
    };
    this.selected().update(entries => inOrder([...entries, entry]));
  }

  async unselectPreTreatment(entry: SurfacePreTreatment): Promise<void> {
    if (!(await this.utility.confirm('preTreatments.message.dialog.deletePreTreatment', entry.name, true))) return;
    this.selected().update(entries => entries.filter(({ uuid }) => uuid !== entry.uuid));
  }

  async showPreTreatmentInformation(preTreatment: PreTreatment): Promise<void> {
    await this.overlays.open(TextsModal, { title: 'preTreatments.detail', texts: [preTreatment] });
  }

  async editSelected(): Promise<void> {
    await this.overlays.open(TextsModal, textsOf(this.selected()));
  }

  private async readAvailable(): Promise<PreTreatment[]> {
    const { building_part_id } = this.buildingPart();
    const links = await this.links.findLocalP({ building_part_id, deleted_at: null });
    const offered = await firstValueFrom(
      this.preTreatments.getPreTreatments(links.map(({ pre_treatment_id }) => pre_treatment_id)),
    );
    return offered.sort(byCode);
  }
}
