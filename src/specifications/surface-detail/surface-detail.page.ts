import { Component, effect, inject, signal, untracked } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonButton, IonIcon, NavController } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { closeCircle, createOutline } from 'ionicons/icons';
import { firstValueFrom } from 'rxjs';
import type { Specification, SpecificationSurface } from '../../data/entities/projects';
import { SectionService } from '../../services/specifications/catalog/section.service';
import type { ChosenBuildingPart } from '../../services/specifications/chosen-building-part.service';
import { SpecificationBuildingPartService } from '../../services/specifications/specification-building-part.service';
import { SpecificationService } from '../../services/specifications/specification.service';
import { SpecificationSurfacePreTreatmentService } from '../../services/specifications/surfaces/specification-surface-pre-treatment.service';
import { SpecificationSurfaceService } from '../../services/specifications/surfaces/specification-surface.service';
import { type SurfacePreTreatment, SurfaceWriter } from '../../services/specifications/surfaces/surface-writer.service';
import { VaruredidPermissionsService } from '../../services/specifications/varuredid-permissions.service';
import { EditPageBase } from '../../ui/base/edit-page-base';
import type { RecordDraft } from '../../ui/base/record-draft';
import { CardComponent } from '../../ui/card/card.component';
import { RecordPageComponent } from '../../ui/card/record-page.component';
import { NumberFieldComponent } from '../../ui/form/number-field.component';
import { PickFieldComponent } from '../../ui/form/pick-field.component';
import { TextFieldComponent } from '../../ui/form/text-field.component';
import { SingleChoiceModal } from '../../ui/pickers/single-choice.modal';
import { TextsModal } from '../texts/texts.modal';
import { systemColumns } from './painting-system-choice';
import { PaintingSystemSectionsComponent } from './painting-system-sections.component';
import { PaintingSystemsPage } from './painting-systems.modal';
import { textsOf } from './pre-treatment-texts';
import { PreTreatmentsPage } from './pre-treatments.modal';
import { hasContent, NEW_SURFACE, type UnfinishedSurface } from './unfinished-surface';

/**
 * One surface of a building part: made or changed. Nothing of it is stored before "Save", but an unfinished new one is
 * kept with every letter, and offered when the next is begun.
 */
@Component({
  selector: 'page-surface-detail',
  imports: [
    CardComponent,
    IonButton,
    IonIcon,
    NumberFieldComponent,
    PaintingSystemSectionsComponent,
    PickFieldComponent,
    RecordPageComponent,
    TextFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './surface-detail.page.html',
  styleUrl: './surface-detail.page.css',
})
export class SurfaceDetailPage extends EditPageBase<SpecificationSurface> {
  protected readonly dataSetService = inject(SpecificationSurfaceService);
  protected readonly messages = {
    invalid: 'surfaces.message.info.nameAndPaintingSystemRequired',
    saved: 'surfaces.message.info.savedSucceed',
  };
  readonly specification = signal<Specification | null>(null);
  readonly buildingPart = signal<ChosenBuildingPart | null>(null);
  readonly preTreatments = signal<SurfacePreTreatment[]>([]);
  /** Some countries see the sections of the system in place of pre-treatments and alternatives. */
  readonly permissionHide = signal(false);
  readonly icons = { edit: createOutline, remove: closeCircle };

  private readonly address = inject(ActivatedRoute).snapshot.paramMap;
  private readonly navigation = inject(NavController);
  private readonly specificationService = inject(SpecificationService);
  private readonly buildingPartService = inject(SpecificationBuildingPartService);
  private readonly preTreatmentService = inject(SpecificationSurfacePreTreatmentService);
  private readonly sectionService = inject(SectionService);
  private readonly countryPermissions = inject(VaruredidPermissionsService);
  private readonly surfaceWriter = inject(SurfaceWriter);
  private readonly isNew = this.address.get('surfaceUuid') === NEW_SURFACE;
  private availableComments: string[] = [];
  private knownPreTreatments: SurfacePreTreatment[] = [];
  private preTreatmentsBefore: SurfacePreTreatment[] = [];
  private filterOptionIds?: number[];
  private loading?: Promise<void>;

  readonly surfacesHref = `/specifications/detail/${this.address.get('uuid')}/surfaces`;

  constructor() {
    super();
    this.editableMode.set(true);
    // Each one is kept as it is chosen, with the dialog still open.
    effect(() => void (this.preTreatments() && untracked(() => this.keep())));
  }

  /** A sync that ends while the unfinished surface is offered must not ask a second time. */
  override load(): Promise<void> {
    return (this.loading ??= super.load().finally(() => (this.loading = undefined)));
  }

  /** What an unfinished surface holds is kept as it is entered: the app may end at any moment. */
  async keep(): Promise<void> {
    const surface = this.record;
    if (!this.isNew || !surface) return;
    const unfinished = Object.assign({ ...surface }, this.others()) as UnfinishedSurface;
    if (hasContent(unfinished)) await this.dataSetService.storeTemporarySurface(unfinished);
    else await this.dataSetService.removeTemporarySurface(surface);
  }

  async choosePaintingSystem(surface: SpecificationSurface, isAlternative = false): Promise<void> {
    const inputs = { buildingPart: this.buildingPart()! };
    const chosen = await this.overlays.open(PaintingSystemsPage, inputs, 'bigger-modal');
    if (!chosen) return;
    this.filterOptionIds = chosen.filterOptionIds;
    await this.change(surface, systemColumns(chosen.system, isAlternative));
  }

  removePaintingSystem(surface: SpecificationSurface, isAlternative = false): Promise<void> {
    return this.change(surface, systemColumns(null, isAlternative));
  }

  async choosePreTreatments(): Promise<void> {
    const { preTreatments: selected, knownPreTreatments: known } = this;
    const inputs = { buildingPart: this.buildingPart()!, selected, known };
    await this.overlays.open(PreTreatmentsPage, inputs, 'bigger-modal');
  }

  async editPreTreatment(entry: SurfacePreTreatment): Promise<void> {
    await this.overlays.open(TextsModal, textsOf(this.preTreatments, [entry]));
  }

  async chooseComment(surface: SpecificationSurface): Promise<void> {
    if (!this.availableComments.length) {
      this.utility.presentI18nToast('surfaces.message.info.noCommentsAvailable');
      return;
    }
    const inputs = { question: 'surfaces.comments.availableComments', answers: this.availableComments };
    const comments = await this.overlays.open(SingleChoiceModal, inputs);
    if (comments) await this.change(surface, { comments });
  }

  /** An unfinished new surface is kept anyway. */
  protected override entered(): unknown {
    return this.isNew || [super.entered(), this.others()];
  }

  protected override validate({ name, painting_system_id }: SpecificationSurface): boolean {
    return !!name?.trim() && !!painting_system_id;
  }

  protected override async storeDraft(draft: RecordDraft<SpecificationSurface>): Promise<void> {
    const { record: surface } = draft;
    const changes = draft.changes(this.dataSetService.getTableColumns());
    const { preTreatmentsBefore } = this;
    await this.surfaceWriter.save({ surface, changes, preTreatmentsBefore, ...this.others() }, this.specification()!);
    // The unfinished one may be another, which the user still wants.
    if (this.isNew) await this.dataSetService.removeTemporarySurface(surface);
    this.input.isStored();
    await this.navigation.navigateBack(this.surfacesHref);
  }

  protected override async readRecord(): Promise<SpecificationSurface | null> {
    const specification = await this.specificationService.findOrFetch(this.address.get('uuid')!).catch(() => null);
    const stored = await this.dataSetService.findOneLocalP({
      uuid: this.address.get('surfaceUuid')!,
      deleted_at: null,
    });
    const partUuid = stored?.specification_building_part_uuid ?? this.address.get('specificationBuildingPartUuid');
    const part = partUuid ? await this.buildingPartService.getSpecificationBuilingPartByUuid(partUuid) : null;
    if (!specification || !part || !(stored || this.isNew)) return null;
    this.specification.set(specification);
    this.buildingPart.set(part);
    this.permissionHide.set(await firstValueFrom(this.countryPermissions.hide()));
    const { system_set_id } = specification;
    if (system_set_id) {
      this.availableComments = await firstValueFrom(this.sectionService.getAvailableComments(system_set_id));
    }
    if (!stored) return this.begin(part.uuid);
    const ofSurface = { specificationSurfaceUuid: stored.uuid };
    const withDeleted = { ...ofSurface, includeSoftDeleted: true };
    this.knownPreTreatments = await this.preTreatmentService.getSpecificationSurfacePreTreatmentsP(withDeleted);
    this.preTreatmentsBefore = await this.preTreatmentService.getSpecificationSurfacePreTreatmentsP(ofSurface);
    this.preTreatments.set(this.preTreatmentsBefore);
    return stored;
  }

  private async begin(specification_building_part_uuid: string): Promise<SpecificationSurface> {
    const ofPart = { specification_building_part_uuid };
    const unfinished = (await this.dataSetService.getTemporarySurface(ofPart)) as UnfinishedSurface | null;
    const asNew = (values: object) => this.dataSetService.convertObjectsIntoT([values])[0];
    if (unfinished && !(await this.dataSetService.findOneLocalP({ uuid: unfinished.uuid }))) {
      const texts = await this.utility.getDialogTranslations('surfaces.message.dialog.backToSurfacesPage');
      if (await this.utility.ask({ ...texts, mustAnswer: true })) {
        const { preTreatments, filterOptionIds, ...surface } = unfinished;
        this.preTreatments.set(preTreatments);
        this.filterOptionIds = filterOptionIds;
        return asNew(surface);
      }
    }
    await this.dataSetService.removeTemporarySurface(ofPart);
    return asNew({ uuid: crypto.randomUUID(), ...ofPart });
  }

  private async change(surface: SpecificationSurface, values: Partial<SpecificationSurface>): Promise<void> {
    Object.assign(surface, values);
    this.redraw();
    await this.keep();
  }

  private others() {
    return { preTreatments: this.preTreatments(), filterOptionIds: this.filterOptionIds };
  }
}
