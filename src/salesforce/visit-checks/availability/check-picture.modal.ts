/*
 * Keeps two pictures apart: `attachment` is the stored one, read on entering and downloaded if its
 * file is not here yet, and `newPicture` is a photo that exists only in this modal until it is
 * saved. Saving passes the new photo and the old one's uuid to the intake and answers the opener
 * only on success. Deleting works on the new photo first and reaches the stored one only when
 * there is none.
 */
import { Component, inject, input, signal } from '@angular/core';
import { IonButton, IonContent, IonFooter, IonToolbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { cameraOutline } from 'ionicons/icons';
import { oneAtATime } from '../../../core/one-at-a-time';
import type { Attachment } from '../../../data/entities/tasks';
import { allOf, is, live } from '../../../data/sql/rules';
import { AccountProductClusterAttachmentService } from '../../../services/attachments/account-product-cluster-attachment.service';
import { PictureIntake } from '../../../services/attachments/picture-intake.service';
import { PictureService } from '../../../services/device/picture.service';
import { JobQueueService } from '../../../sync/job-queue/job-queue.service';
import { UtilityService } from '../../../ui/feedback/utility.service';
import { PopupHeaderComponent } from '../../../ui/header/popup-header.component';
import { NoticeComponent } from '../../../ui/notice/notice.component';
import { reply } from '../../../ui/overlay/reply';
import { DataPictureComponent } from '../../../ui/picture/data-picture.component';

/** Shows, takes, replaces and deletes the one photo of a group of products at a visit. */
@Component({
  selector: 'check-picture',
  imports: [
    DataPictureComponent,
    IonButton,
    IonContent,
    IonFooter,
    IonToolbar,
    NoticeComponent,
    PopupHeaderComponent,
    TranslatePipe,
  ],
  templateUrl: './check-picture.modal.html',
  styleUrls: ['./check-picture.modal.css', '../../../visits/footer-actions.css'],
})
export class CheckPictureModal {
  /**
   * The arrow function puts off reading `newPicture`, which is initialised further down.
   */
  readonly reply = reply(() => this.newPicture());
  readonly accountProductClusterUuid = input.required<string>();
  readonly accountProductClusterName = input.required<string>();
  readonly icon = cameraOutline;
  /** Undefined until it is read. */
  readonly attachment = signal<Attachment | null | undefined>(undefined);
  /** Taken, but not saved yet. */
  readonly newPicture = signal<string | null>(null);

  private readonly photos = inject(AccountProductClusterAttachmentService);
  private readonly pictures = inject(PictureService);
  private readonly pictureIntake = inject(PictureIntake);
  private readonly jobQueue = inject(JobQueueService);
  private readonly utility = inject(UtilityService);

  async ionViewWillEnter(): Promise<void> {
    // Should several live rows exist for the same group, only the newest is shown.
    const [photo] = await this.photos.findLocalWhereP({
      ...allOf(live(), is('related_model_uuid', this.accountProductClusterUuid())),
      orderBy: { sort: 'created_at', order: 'DESC' },
      limit: 1,
    });
    // A row without a path has its file fetched first. No row, or a download without a result,
    // gives null, which ends the undefined state of "not read yet".
    this.attachment.set(photo && !photo.file_path ? await this.download(photo) : (photo ?? null));
  }

  takePicture(): Promise<void> {
    // Only the first picture is used, and taking another overwrites one that is not saved.
    return this.pictures.takePicture(([uri]) => this.newPicture.set(uri));
  }

  readonly savePicture = oneAtATime(async () => {
    // Without a stored picture `oldUuid` is undefined, and the new one replaces nothing.
    const [recordUuid, oldUuid] = [this.accountProductClusterUuid(), this.attachment()?.uuid];
    const added = await this.pictureIntake.replace(this.photos, recordUuid, this.newPicture()!, oldUuid);
    // After a failed copy the modal stays open with `newPicture` still set, so the user can try
    // again.
    if (added) await this.reply.answer();
  });

  readonly deletePicture = oneAtATime(async () => {
    const stored = this.attachment();
    // With both pictures present, the first tap drops the new one and a second tap is needed for
    // the stored one.
    if (this.newPicture()) {
      this.newPicture.set(null);
    } else if (stored) {
      // Queued before the signal is cleared: if this rejects, the picture stays on the screen.
      await this.jobQueue.remove(this.photos, stored);
      this.attachment.set(null);
    }
  });

  private async download(attachment: Attachment): Promise<Attachment | null> {
    const loading = await this.utility.presentI18nLoadingP('visitExecution.checkIn.messages.dialog.loadingAttachments');
    try {
      return (await this.photos.insertRemoteAttachmentInLocal({ attachment, uiFeedback: false })) ?? null;
    } finally {
      // Runs after a failed download too, or the loading indicator would stay over the modal.
      await loading.dismiss();
    }
  }
}
