import type { Type } from '@angular/core';
import { type Attachment, AttachmentType, SpecificationAttachmentType } from '../../data/entities/tasks';
import { AccountProductClusterAttachmentService } from './account-product-cluster-attachment.service';
import type { AttachmentService } from './attachment.service';
import { SpecificationCustomerLogoService } from './specification-customer-logo.service';
import { SpecificationPhotoService } from './specification-photo.service';
import { SpecificationSurfacePhotoService } from './specification-surface-photo.service';
import { SurveyAnswerAttachmentService } from './survey-answer-attachment.service';

const byType: Partial<Record<number, Type<AttachmentService>>> = {
  [SpecificationAttachmentType.SPECIFICATION_SURFACE_PHOTO]: SpecificationSurfacePhotoService,
  [SpecificationAttachmentType.SPECIFICATION_PHOTO]: SpecificationPhotoService,
  [SpecificationAttachmentType.SPECIFICATION_CUSTOMER_LOGO]: SpecificationCustomerLogoService,
  [AttachmentType.ACCOUNT_PRODUCT_CLUSTER]: AccountProductClusterAttachmentService,
};

/** The service that uploads a single attachment; the other kinds only travel with a sync. */
export const attachmentServiceOf = ({
  survey_uuid,
  type_id,
}: Pick<Attachment, 'survey_uuid' | 'type_id'>): Type<AttachmentService> | undefined =>
  survey_uuid ? SurveyAnswerAttachmentService : byType[type_id];
