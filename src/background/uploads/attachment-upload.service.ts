import { Injectable, Injector, inject } from '@angular/core';
import { LoggerService } from '../../core/logger.service';
import type { Attachment } from '../../data/entities/tasks';
import { attachmentServiceOf } from '../../services/attachments/attachment-service-of';
import { SyncType } from '../sync-info';
import type { SingleEntitySyncOptions } from './single-entity-options';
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
    await this.injector.get(target.service).singleEntitySync(attachment, options);
    if (attachment.survey_uuid) await this.surveyUploads.nameMissingFiles(attachment.related_model_uuid!);
    const details = { ...about, modelClass: target.service.name, remote_uuid: attachment.remote_uuid };
    void this.logger.info(details, `Remote saved the ${target.label}`);
  }
}
