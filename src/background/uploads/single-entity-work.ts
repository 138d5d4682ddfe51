/*
 * Maps the name of a table to the work that sends one of its changed records to the server. The
 * caller passes the injector, the record and the options; the entry fetches its service and hands
 * the other two on. `uploadWith` serves tables whose service sends the record by its common
 * method, `cascade` those with a named method that may send dependants too. The key type
 * `UploadedTable` makes the compiler demand an entry for each table in it.
 */
import type { Injector, ProviderToken } from '@angular/core';
import type { BaseModel } from '../../data/base.model';
import type { UploadedTable } from '../../data/uploaded-tables';
import { UserPaintingSystemService } from '../../services/specifications/favourites/user-painting-system.service';
import { UserPreTreatmentService } from '../../services/specifications/favourites/user-pre-treatment.service';
import { UserSectionService } from '../../services/specifications/favourites/user-section.service';
import { SpecificationSectionService } from '../../services/specifications/specification-section.service';
import { SpecificationService } from '../../services/specifications/specification.service';
import { SpecificationSurfaceFilterService } from '../../services/specifications/surfaces/specification-surface-filter.service';
import { SpecificationSurfacePreTreatmentService } from '../../services/specifications/surfaces/specification-surface-pre-treatment.service';
import { DirectOrderProductService } from '../../services/orders/direct-order-product.service';
import { AccountProductClusterService } from '../../services/products/account-product-cluster.service';
import { VisitAttendeeService } from '../../services/visits/visit-attendee.service';
import type { JobOutcome } from '../../sync/job-queue/job-request';
import { ApprovalUploadService } from './approval-upload.service';
import { AttachmentUploadService } from './attachment-upload.service';
import { DirectOrderUploadService } from './direct-order-upload.service';
import type { SingleEntitySyncOptions } from './single-entity-options';
import { SpecificationUploadService } from './specification-upload.service';
import { SurveyUploadService } from './survey-upload.service';
import { VisitUploadService } from './visit-upload.service';

/**
 * The injector comes with the call, so the map can be a plain constant. An outcome tells the
 * caller how the job ended; work without one resolves to nothing.
 */
export type SingleEntityWork = (
  injector: Injector,
  record: BaseModel,
  options: SingleEntitySyncOptions,
) => Promise<JobOutcome | void>;

/**
 * What a method named in a `cascade` entry has to accept: the record first, then the options.
 */
type Operation<T> = (record: T, options: SingleEntitySyncOptions) => Promise<JobOutcome | void>;

/**
 * The one method `uploadWith` needs. A service of any class fits if it has it, whatever the
 * promise resolves to.
 */
interface UploadsRecord {
  singleEntitySync(record: BaseModel, options?: SingleEntitySyncOptions): Promise<unknown>;
}

/** The work of a table whose records go up alone. */
export const uploadWith =
  (service: ProviderToken<UploadsRecord>): SingleEntityWork =>
  async (injector, record, options) => {
    // Awaited, so that a failed upload rejects the work, but the result is dropped: these tables
    // report no outcome.
    await injector.get(service).singleEntitySync(record, options);
  };

/** The work of a table whose records take others along. */
const cascade =
  <S, N extends keyof S>(service: ProviderToken<S>, operation: N): SingleEntityWork =>
  (injector, record, options) => {
    // Looked up when the work runs, not when the map is built, so loading this module creates no
    // service.
    const uploads = injector.get(service);
    // `call` keeps `this`, which the method needs to reach its injected fields. The cast is there
    // because `keyof S` proves just that the name exists; that it is a method taking a record and
    // options is up to whoever adds an entry. Its promise is returned as it is, so an outcome gets
    // through, unlike in `uploadWith`.
    return (uploads[operation] as Operation<BaseModel>).call(uploads, record, options);
  };

/** How a changed record of each table reaches the server. */
export const singleEntityWork: Record<UploadedTable, SingleEntityWork> = {
  visit_plans: cascade(VisitUploadService, 'singleEntitySyncVisitPlan'),
  visits: cascade(VisitUploadService, 'singleEntitySyncVisit'),
  calendar_events: cascade(VisitUploadService, 'singleEntitySyncCalendarEvent'),
  survey_responses: cascade(SurveyUploadService, 'singleEntitySyncSurveyResponse'),
  survey_answers: cascade(SurveyUploadService, 'singleEntitySyncSurveyAnswer'),
  attachments: cascade(AttachmentUploadService, 'singleEntitySyncAttachment'),
  specification_building_part: cascade(SpecificationUploadService, 'singleEntitySyncSpecificationBuildingPart'),
  specification_nen2767_scores: cascade(SpecificationUploadService, 'singleEntitySyncSpecificationNenScore'),
  specification_surfaces: cascade(SpecificationUploadService, 'singleEntitySyncSpecificationSurface'),
  approvals: cascade(ApprovalUploadService, 'singleEntitySyncApproval'),
  direct_orders: cascade(DirectOrderUploadService, 'singleEntitySyncDirectOrder'),
  specifications: uploadWith(SpecificationService),
  specification_section: uploadWith(SpecificationSectionService),
  specification_surface_pre_treatment: uploadWith(SpecificationSurfacePreTreatmentService),
  user_section: uploadWith(UserSectionService),
  user_painting_system: uploadWith(UserPaintingSystemService),
  user_pre_treatment: uploadWith(UserPreTreatmentService),
  attendees: uploadWith(VisitAttendeeService),
  account_product_cluster: uploadWith(AccountProductClusterService),
  direct_order_products: uploadWith(DirectOrderProductService),
  specification_surface_filters: uploadWith(SpecificationSurfaceFilterService),
};
