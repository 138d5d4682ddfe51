import { Component, inject, signal } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { arrowBack, arrowForward, cameraOutline, createOutline, trashOutline } from 'ionicons/icons';
import { firstValueFrom } from 'rxjs';
import { oneAtATime } from '../../core/one-at-a-time';
import { Translator } from '../../core/translator';
import type { SpecificationSurface } from '../../data/entities/projects';
import type { Attachment } from '../../data/entities/tasks';
import { Network } from '../../platform/network';
import { PictureIntake } from '../../services/attachments/picture-intake.service';
import { SpecificationSurfacePhotoService } from '../../services/attachments/specification-surface-photo.service';
import { PictureService } from '../../services/device/picture.service';
import { SpecificationSurfaceService } from '../../services/specifications/surfaces/specification-surface.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { ShownRecordBase } from '../../ui/base/shown-record-base';
import { CardComponent } from '../../ui/card/card.component';
import { RecordPageComponent } from '../../ui/card/record-page.component';
import { NoticeComponent } from '../../ui/notice/notice.component';
import { DataPictureComponent } from '../../ui/picture/data-picture.component';
import { captionOf, inOrder, metaOf, movedMetas, weightOf } from './photo-order';

/** The photos of one surface, in the adviser's order. */
@Component({
  selector: 'page-surface-photos',
  imports: [
    CardComponent,
    DataPictureComponent,
    IonButton,
    IonIcon,
    NoticeComponent,
    RecordPageComponent,
    TranslatePipe,
  ],
  templateUrl: './surface-photos.page.html',
  styleUrl: './surface-photos.page.css',
})
export class SurfacePhotosPage extends ShownRecordBase<SpecificationSurface> {
  protected readonly dataSetService = inject(SpecificationSurfaceService);
  protected readonly source = { path: 'surfaceUuid' };

  readonly photos = signal<Attachment[] | undefined>(undefined);
  readonly icons = {
    add: cameraOutline,
    back: arrowBack,
    on: arrowForward,
    edit: createOutline,
    delete: trashOutline,
  };
  readonly captionOf = captionOf;

  private readonly address = inject(ActivatedRoute).snapshot.paramMap;
  private readonly surfaceUuid = this.address.get('surfaceUuid')!;
  readonly surfacesHref = `/specifications/detail/${this.address.get('uuid')}/surfaces`;

  private readonly photoService = inject(SpecificationSurfacePhotoService);
  private readonly pictures = inject(PictureService);
  private readonly pictureIntake = inject(PictureIntake);
  private readonly jobQueue = inject(JobQueueService);
  private readonly network = inject(Network);
  private readonly translator = inject(Translator);
  private readonly router = inject(Router);

  /** News from a sync change nothing that shows. */
  override ionViewWillEnter(): void {
    void this.load();
  }

  override async load(): Promise<void> {
    await super.load();
    await this.readPhotos();
    await this.fetchFiles();
  }

  async addNewPhoto(): Promise<void> {
    await this.pictures.addPictures(async uris => {
      const last = Math.max(0, ...this.photos()!.map(weightOf).filter(Number.isFinite));
      const values = (at: number) => ({ meta: metaOf('', last + at + 1) });
      await this.attempt(() => this.pictureIntake.add(this.photoService, this.surfaceUuid, uris, values));
      await this.readPhotos();
    });
  }

  async movePhoto(from: number, to: number): Promise<void> {
    await this.attempt(() =>
      this.jobQueue.together(step => step.updateKnown(this.photoService, movedMetas(this.photos()!, from, to))),
    );
    await this.readPhotos();
  }

  async deletePhoto(photo: Attachment): Promise<void> {
    const caption = captionOf(photo) || (await this.translator.translate('surfaces.message.info.noCaptionAvailable'));
    if (!(await this.utility.confirm('surfaces.message.dialog.deleteSurfacePhoto', caption, true))) return;
    await this.attempt(async () => {
      await this.jobQueue.remove(this.photoService, photo);
      this.utility.presentI18nToast('surfaces.message.info.photoDeletedSucceed', 'success');
    });
    await this.readPhotos();
  }

  async editPhoto({ uuid }: Attachment): Promise<void> {
    await this.router.navigate([this.surfacesHref, this.surfaceUuid, 'photos', uuid, 'edit']);
  }

  private async readPhotos(): Promise<void> {
    const photos = this.photoService.getSpecificationSurfacePhotos({ specificationSurfaceUuid: this.surfaceUuid });
    this.photos.set(inOrder(await firstValueFrom(photos)));
  }

  /** A sync brings the records of photos without their files. Each shows as soon as it is here. */
  private readonly fetchFiles = oneAtATime(async () => {
    const missing = this.photos()!.filter(({ file_path }) => !file_path);
    for (const attachment of this.network.online ? missing : []) {
      if (await this.photoService.insertRemoteAttachmentInLocal({ attachment })) await this.readPhotos();
    }
  });
}
