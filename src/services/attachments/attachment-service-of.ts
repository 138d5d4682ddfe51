/*
 * Picks the service class that uploads one given attachment. A filled survey_uuid decides first,
 * whatever the type; otherwise type_id is looked up in a table. A type that the table lacks gives
 * undefined, which the caller has to handle. The result names a class, not an instance.
 */
import type { Type } from '@angular/core';
import { type Attachment, AttachmentType, SpecificationAttachmentType } from '../../data/entities/tasks';
import { AccountProductClusterAttachmentService } from './account-product-cluster-attachment.service';
import type { AttachmentService } from './attachment.service';
import { SpecificationCustomerLogoService } from './specification-customer-logo.service';
import { SpecificationPhotoService } from './specification-photo.service';
import { SpecificationSurfacePhotoService } from './specification-surface-photo.service';
import { SurveyAnswerAttachmentService } from './survey-answer-attachment.service';
import { VisitAttachmentService } from './visit-attachment.service';

export interface AttachmentUploader {
  service: Type<AttachmentService>;
  /** How the log names the kind of file. */
  label: string;
}

/**
 * Reached in two ways, by a survey_uuid or by the type OTHER. A file of type PHOTO with a
 * survey_uuid gets this entry too, not the one for visit photos.
 */
const ofAnswers: AttachmentUploader = { service: SurveyAnswerAttachmentService, label: 'Survey Answer Attachment' };

/**
 * The keys come from two enums but share one table, so their numbers must differ: of two equal
 * keys the later entry would win.
 */
const byType: Partial<Record<number, AttachmentUploader>> = {
  [SpecificationAttachmentType.SPECIFICATION_SURFACE_PHOTO]: {
    service: SpecificationSurfacePhotoService,
    label: 'Specification Surface Photo',
  },
  [SpecificationAttachmentType.SPECIFICATION_PHOTO]: {
    service: SpecificationPhotoService,
    label: 'Specification Photo',
  },
  [SpecificationAttachmentType.SPECIFICATION_CUSTOMER_LOGO]: {
    service: SpecificationCustomerLogoService,
    label: 'Specification Customer Logo',
  },
  [AttachmentType.ACCOUNT_PRODUCT_CLUSTER]: {
    service: AccountProductClusterAttachmentService,
    label: 'Account Product Cluster photo',
  },
  [AttachmentType.PHOTO]: { service: VisitAttachmentService, label: 'Visit Photo' },
  // Those that came from the server do not name their survey.
  [AttachmentType.OTHER]: ofAnswers,
};

/** Who uploads a single attachment; the other kinds only travel with a sync. */
export const attachmentServiceOf = ({
  survey_uuid,
  type_id,
}: Pick<Attachment, 'survey_uuid' | 'type_id'>): AttachmentUploader | undefined =>
  survey_uuid ? ofAnswers : byType[type_id];
