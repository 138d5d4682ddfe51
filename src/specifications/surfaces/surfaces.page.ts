import { Component, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { informationCircleOutline } from 'ionicons/icons';
import { firstValueFrom } from 'rxjs';
import { changedByUser } from '../../data/local-edits';
import { SpecificationSurfacePhotoService } from '../../services/attachments/specification-surface-photo.service';
import {
  type ChosenPreTreatment,
  SpecificationSurfacePreTreatmentService,
  type SurfaceWithPreTreatments,
} from '../../services/specifications/surfaces/specification-surface-pre-treatment.service';
import {
  type BuildingPartWithSurfaces,
  SpecificationSurfaceService,
} from '../../services/specifications/surfaces/specification-surface.service';
import { VaruredidPermissionsService } from '../../services/specifications/varuredid-permissions.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { CardComponent } from '../../ui/card/card.component';
import { RecordPageComponent } from '../../ui/card/record-page.component';
import { PickFieldComponent } from '../../ui/form/pick-field.component';
import { ShownValueComponent } from '../../ui/form/shown-value.component';
import { MemoryList } from '../../ui/list/memory-list';
import { permissions } from '../../ui/permissions/permissions';
import { SpecificationBasePage } from '../tabs/specification-base.page';
import { TextsModal } from '../texts/texts.modal';
import { NEW_SURFACE } from '../surface-detail/unfinished-surface';
import { SurfaceListComponent } from './surface-list.component';

type ShownSurface = SurfaceWithPreTreatments & { num_of_images: number };

/** What is painted on a building: its surfaces, by building part. */
@Component({
  selector: 'page-surfaces',
  imports: [
    CardComponent,
    IonButton,
    IonIcon,
    PickFieldComponent,
    RecordPageComponent,
    ShownValueComponent,
    SurfaceListComponent,
    TranslatePipe,
  ],
  templateUrl: './surfaces.page.html',
  styleUrl: './surfaces.page.css',
})
export class SurfacesPage extends SpecificationBasePage {
  readonly list = new MemoryList(
    () => this.readParts(),
    part => part.building_part_name ?? '',
    1,
  );
  /** Some countries work without pre-treatments and alternative systems. */
  readonly permissionHide = signal(false);
  readonly may = permissions('painting_systems_management_brisco_app');
  readonly infoIcon = informationCircleOutline;

  private readonly surfaceService = inject(SpecificationSurfaceService);
  private readonly preTreatmentService = inject(SpecificationSurfacePreTreatmentService);
  private readonly photoService = inject(SpecificationSurfacePhotoService);
  private readonly countryPermissions = inject(VaruredidPermissionsService);
  private readonly jobQueue = inject(JobQueueService);
  private readonly router = inject(Router);

  override async initialise(): Promise<void> {
    await super.initialise();
    const hide = firstValueFrom(this.countryPermissions.hide()).then(hide => this.permissionHide.set(hide));
    await Promise.all([hide, this.list.reload()]);
  }

  /** While its own upload runs. */
  isBlocked({ uuid }: ShownSurface): boolean {
    return this.synchronisationService.getSyncInfo().entity_being_synced?.uuid === uuid;
  }

  async add({ uuid }: BuildingPartWithSurfaces): Promise<void> {
    await this.open(NEW_SURFACE, { specificationBuildingPartUuid: uuid });
  }

  async edit({ uuid }: ShownSurface): Promise<void> {
    await this.open(uuid);
  }

  async showPhotos({ uuid }: ShownSurface): Promise<void> {
    await this.open(uuid, 'photos');
  }

  async editPaintingSystem(surface: ShownSurface, isAlternative = false): Promise<void> {
    const prefix = isAlternative ? 'alternative_painting_system' : 'painting_system';
    const [name, description] = [`${prefix}_name`, `${prefix}_description`] as const;
    // A sync may have brought other texts since the list was read.
    const shown = (await this.surfaceService.findOneLocalP({ uuid: surface.uuid })) ?? surface;
    await this.overlays.open(TextsModal, {
      title: 'paintingSystem.edit',
      texts: [{ name: shown[name], description: shown[description] }],
      ...(this.may().painting_systems_management_brisco_app && {
        save: async ([text]) => {
          // What was typed must not vanish with a surface that another device has deleted meanwhile.
          const changes = changedByUser(
            { [name]: text.name, [description]: text.description },
            { [name]: shown[name], [description]: shown[description] },
          );
          if (!Object.keys(changes).length) return;
          await this.jobQueue.update(this.surfaceService, surface.uuid, { ...changes, deleted_at: null });
        },
      }),
    });
    await this.list.reload();
  }

  async showPreTreatment({ name, description, pre_treatment_code }: ChosenPreTreatment): Promise<void> {
    await this.overlays.open(TextsModal, {
      title: 'preTreatments.detail',
      texts: [{ code: pre_treatment_code, name, description }],
    });
  }

  async delete(surface: ShownSurface): Promise<void> {
    if (!(await this.utility.confirm('surfaces.message.dialog.deleteSurface', surface.name, true))) return;
    await this.attempt(async () => {
      await this.jobQueue.remove(this.surfaceService, surface);
      this.utility.presentI18nToast('surfaces.message.info.deletedSucceed', 'success');
    });
    await this.list.reload();
  }

  private async open(...address: (string | object)[]): Promise<void> {
    await this.router.navigate(['/specifications/detail', this.specification()!.uuid, 'surfaces', ...address]);
  }

  private async readParts(): Promise<BuildingPartWithSurfaces[]> {
    const id = this.specification()?.id ?? null;
    const parts = await this.surfaceService.getSpecificationBuildingPartSurfacesP(id);
    const surfaces = parts.flatMap(part => part.surfaces);
    const [photos] = await Promise.all([
      this.photoService.countOfSurfaces(surfaces.map(({ uuid }) => uuid)),
      firstValueFrom(this.preTreatmentService.attachSpecificationSurfacesPreTreatments(surfaces)),
    ]);
    for (const surface of surfaces) Object.assign(surface, { num_of_images: photos.get(surface.uuid) ?? 0 });
    return parts;
  }
}
