import type { ProviderToken } from '@angular/core';
import { SpecificationReportApprovalService } from '../services/approvals/specification-report-approval.service';
import { SpecificationCustomerLogoService } from '../services/attachments/specification-customer-logo.service';
import { SpecificationPhotoService } from '../services/attachments/specification-photo.service';
import { SpecificationSurfacePhotoService } from '../services/attachments/specification-surface-photo.service';
import { UserPaintingSystemService } from '../services/specifications/favourites/user-painting-system.service';
import { UserPreTreatmentService } from '../services/specifications/favourites/user-pre-treatment.service';
import { UserSectionService } from '../services/specifications/favourites/user-section.service';
import { ProductCatalogService } from '../services/specifications/product-catalog.service';
import { ProjectService } from '../services/specifications/project.service';
import { SpecificationReportService } from '../services/specifications/reports/specification-report.service';
import { SpecificationBuildingPartService } from '../services/specifications/specification-building-part.service';
import { SpecificationNenScoreCardService } from '../services/specifications/specification-nen-score-card.service';
import { SpecificationNen2767ScoreService } from '../services/specifications/specification-nen2767-score.service';
import { SpecificationSectionService } from '../services/specifications/specification-section.service';
import { SpecificationService } from '../services/specifications/specification.service';
import { SpecificationSurfaceFilterService } from '../services/specifications/surfaces/specification-surface-filter.service';
import { SpecificationSurfacePreTreatmentService } from '../services/specifications/surfaces/specification-surface-pre-treatment.service';
import { SpecificationSurfaceService } from '../services/specifications/surfaces/specification-surface.service';
import { UserService } from '../services/users/user.service';
import { oneWay, quick, type SyncStep, twoWay } from './sync-step';

/** The part of the full sync that specifications need. */
export const specificationSteps: SyncStep[] = [
  twoWay(SpecificationService),
  oneWay(ProjectService),
  oneWay(UserService),
  twoWay(SpecificationBuildingPartService),
  twoWay(SpecificationSectionService),
  twoWay(UserSectionService),
  twoWay(SpecificationSurfaceService),
  twoWay(SpecificationSurfacePreTreatmentService),
  twoWay(UserPreTreatmentService),
  twoWay(UserPaintingSystemService),
  twoWay(SpecificationPhotoService),
  twoWay(SpecificationCustomerLogoService),
  twoWay(SpecificationSurfacePhotoService),
  twoWay(SpecificationNen2767ScoreService),
  twoWay(SpecificationNenScoreCardService),
  twoWay(SpecificationSurfaceFilterService),
  twoWay(ProductCatalogService),
  twoWay(SpecificationReportService),
  twoWay(SpecificationReportApprovalService),
];

const ONLY_IN_FULL_SYNC: ProviderToken<unknown>[] = [
  UserService,
  ProductCatalogService,
  SpecificationReportService,
  SpecificationReportApprovalService,
];

/** The specification sync runs whatever the user's permissions are. */
export const specificationSyncSteps = specificationSteps.filter(({ service }) => !ONLY_IN_FULL_SYNC.includes(service));

export const specificationUploads: SyncStep[] = [
  quick(SpecificationService),
  quick(SpecificationBuildingPartService),
  quick(SpecificationSectionService),
  quick(SpecificationSurfaceService),
  quick(SpecificationSurfacePreTreatmentService),
  quick(SpecificationPhotoService),
  quick(SpecificationCustomerLogoService),
  quick(SpecificationSurfacePhotoService),
  quick(SpecificationNen2767ScoreService),
  quick(SpecificationNenScoreCardService),
  quick(SpecificationSurfaceFilterService),
];
