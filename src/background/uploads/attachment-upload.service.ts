import { Injectable, Injector, inject } from '@angular/core';
import { isMissing } from '../../core/failure';
import { LoggerService } from '../../core/logger.service';
import { type Attachment, SpecificationAttachmentType } from '../../data/entities/tasks';
import { attachmentServiceOf } from '../../services/attachments/attachment-service-of';
import { SyncType } from '../sync-info';
import type { SingleEntitySyncOptions } from './single-entity-options';
import { SpecificationUploadService } from './specification-upload.service';
import { SurveyUploadService } from './survey-upload.service';

@Injectable({ providedIn: 'root' })
export class AttachmentUploadService {
  private readonly logger = inject(LoggerService);
  private readonly injector = inject(Injector);
  private readonly surveyUploads = inject(SurveyUploadService);

  async singleEntitySyncAttachment(attachment: Attachment, options: SingleEntitySyncOptions = {}): Promise<void> {
    const { uuid, type_id } = attachment;
    const about = { section: SyncType.SINGLE_ENTITY, uuid, sync_id: options.syncId };
    const target = attachmentServiceOf(attachment);
    if (!target) {
      const details = { ...about, modelClass: 'Attachments', attachment_type_id: type_id };
      void this.logger.warn(details, 'This attachment type is not supported yet.');
      return;
    }
    const service = this.injector.get(target.service);
    await service.singleEntitySync(attachment, options).catch(async error => {
      if (!isMissing(error) || !(await this.restoreSurface(attachment))) throw error;
      // The surface may have been made anew, with another uuid.
      await service.singleEntitySync((await service.findOneLocalP({ uuid })) ?? attachment, options);
    });
    if (attachment.survey_uuid) await this.surveyUploads.nameMissingFiles(attachment.related_model_uuid!);
    const details = { ...about, modelClass: target.service.name, remote_uuid: attachment.remote_uuid };
    void this.logger.info(details, `Remote saved the ${target.label}`);
  }

  /** Another device may have deleted the surface meanwhile: a new photo of it would show nowhere. */
  private async restoreSurface({ type_id, related_model_uuid, remote_uuid, deleted_at }: Attachment): Promise<boolean> {
    const isNew = !remote_uuid && !deleted_at;
    if (!isNew || type_id !== SpecificationAttachmentType.SPECIFICATION_SURFACE_PHOTO) return false;
    return this.injector.get(SpecificationUploadService).restoreSurface(related_model_uuid!);
  }
}
