import { firstValueFrom } from 'rxjs';
import { LoggerService } from '../core/logger.service';
import { isCoatings } from '../data/entities/accounts';
import { AccountContactService } from '../services/accounts/account-contact.service';
import { AccountOpportunityService } from '../services/accounts/account-opportunity.service';
import { AccountStoreService } from '../services/accounts/account-store.service';
import { AccountService } from '../services/accounts/account.service';
import { AddressService } from '../services/accounts/address.service';
import { AssortmentPlanService } from '../services/accounts/assortment-plan.service';
import { ApprovalService } from '../services/approvals/approval.service';
import { StoreSurveyAnswerAttachmentService } from '../services/attachments/store-survey-answer-attachment.service';
import { SurveyAnswerAttachmentService } from '../services/attachments/survey-answer-attachment.service';
import { VisitAttachmentService } from '../services/attachments/visit-attachment.service';
import { AccountOpportunityPhaseService } from '../services/crm/account-opportunity-phase.service';
import { CaseService } from '../services/crm/case.service';
import { DocumentFoldersService } from '../services/crm/document-folders.service';
import { DocumentsService } from '../services/crm/documents.service';
import { OpportunityService } from '../services/crm/opportunity.service';
import { TaskService } from '../services/crm/task.service';
import { UnitTypeService } from '../services/crm/unit-type.service';
import { DirectOrderProductService } from '../services/orders/direct-order-product.service';
import { DirectOrderService } from '../services/orders/direct-order.service';
import { PricelistService } from '../services/products/pricelist.service';
import { ProductGroupService } from '../services/products/product-group.service';
import { ProductService } from '../services/products/product.service';
import { ProjectByCountryService } from '../services/specifications/project-by-country.service';
import { CampaignProductService } from '../services/surveys/campaign-product.service';
import { CampaignTargetService } from '../services/surveys/campaign-target.service';
import { CampaignVisitService } from '../services/surveys/campaign-visit.service';
import { CampaignService } from '../services/surveys/campaign.service';
import { DistributionSurveyItemService } from '../services/surveys/distribution-survey-item.service';
import { PricingSurveyItemService } from '../services/surveys/pricing-survey-item.service';
import { StoreSurveyAnswerService } from '../services/surveys/store-survey-answer.service';
import { StoreSurveyQuestionService } from '../services/surveys/store-survey-question.service';
import { StoreSurveyResponseService } from '../services/surveys/store-survey-response.service';
import { StoreSurveyService } from '../services/surveys/store-survey.service';
import { SurveyAnswerService } from '../services/surveys/survey-answer.service';
import { SurveyQuestionService } from '../services/surveys/survey-question.service';
import { SurveyResponseService } from '../services/surveys/survey-response.service';
import { SurveySectionService } from '../services/surveys/survey-section.service';
import { SurveyService } from '../services/surveys/survey.service';
import { UserService } from '../services/users/user.service';
import { AccountTeammembersService } from '../services/accounts/account-teammembers.service';
import { CalendarEventService } from '../services/visits/calendar-event.service';
import { StoreCalendarEventService } from '../services/visits/store-calendar-event.service';
import { StoreVisitService } from '../services/visits/store-visit.service';
import { VisitAccountService } from '../services/visits/visit-account.service';
import { VisitAttendeeService } from '../services/visits/visit-attendee.service';
import { VisitCampaignService } from '../services/visits/visit-campaign.service';
import { VisitInstoreProductsService } from '../services/visits/visit-instore-products.service';
import { VisitPlanTemplateService } from '../services/visits/visit-plan-template.service';
import { VisitPlanService } from '../services/visits/visit-plan.service';
import { VisitService } from '../services/visits/visit.service';
import { specificationSteps } from './specification-sync-steps';
import {
  both,
  call,
  everybody,
  hasAll,
  not,
  oneWay,
  type StepGroup,
  type SyncStep,
  twoWay,
  type UserCondition,
} from './sync-step';

const SPECIFICATIONS = 'specification_management_brisco_app';
const ACTIVITIES = 'activities_brisco_app';
const ORDERING = 'ordering_tarvik_brisco_app';
const STORE_PLANNING = ['visit_planning_management_brisco_app', 'visit_plan_approval_brisco_app'];

const visitSteps: SyncStep[] = [
  // Visits of the user's people come by the list of these.
  oneWay(UserService),
  twoWay(VisitService),
  twoWay(CalendarEventService),
  twoWay(VisitAttendeeService),
  oneWay(SurveyService),
  oneWay(VisitAccountService),
  oneWay(AccountService),
  oneWay(AccountTeammembersService),
  oneWay(CampaignService),
  oneWay(SurveyQuestionService),
  call(SurveyQuestionService, questions => questions.hideRemoved()),
  oneWay(CampaignTargetService),
  call(VisitCampaignService, links => firstValueFrom(links.initializeTable())),
  oneWay(CampaignVisitService),
  twoWay(SurveyResponseService),
  twoWay(SurveyAnswerAttachmentService),
  call(SurveyAnswerService, answers => answers.checkForSurveyAnswerAttachmentUpdatesP()),
  twoWay(SurveyAnswerService),
  oneWay(UnitTypeService),
  twoWay(AssortmentPlanService),
  oneWay(DistributionSurveyItemService),
  oneWay(PricingSurveyItemService),
  oneWay(VisitInstoreProductsService),
];

const orderSteps: SyncStep[] = [
  oneWay(AccountService),
  oneWay(CampaignTargetService),
  oneWay(CampaignService),
  oneWay(CampaignProductService),
  twoWay(DirectOrderService),
  twoWay(DirectOrderProductService),
  call(DirectOrderService, orders => orders.sendOrdersToHandlingP()),
];

const coatingsSteps: SyncStep[] = [
  twoWay(OpportunityService),
  oneWay(AccountOpportunityService),
  oneWay(AccountService),
  oneWay(PricelistService),
  oneWay(ProjectByCountryService),
  twoWay(TaskService),
  oneWay(UserService),
  twoWay(CaseService),
  twoWay(AccountOpportunityPhaseService),
];

/** Answers of store surveys go up from those who visit stores; their managers only read them. */
const storeVisitSteps = (visitsStores: UserCondition): SyncStep[] => [
  oneWay(UserService),
  oneWay(AccountStoreService),
  twoWay(VisitPlanService),
  twoWay(StoreVisitService),
  call(StoreVisitService, visits => visits.hideRemovedFromPlans()),
  twoWay(StoreCalendarEventService),
  twoWay(VisitAttachmentService),
  call(ApprovalService, approvals => approvals.synchroniseVisitPlanApprovals()),
  twoWay(VisitPlanTemplateService),
  oneWay(StoreSurveyService),
  call(StoreSurveyService, surveys => surveys.hideReplaced()),
  oneWay(StoreSurveyQuestionService),
  call(StoreSurveyQuestionService, questions => questions.hideRemoved()),
  oneWay(SurveySectionService),
  twoWay(StoreSurveyResponseService, visitsStores),
  oneWay(StoreSurveyResponseService, not(visitsStores)),
  call(StoreSurveyAnswerService, answers => answers.checkForSurveyAnswerAttachmentUpdatesP(), visitsStores),
  call(
    LoggerService,
    logger => logger.info({ section: 'full-sync' }, 'SKIP checkForSurveyAnswerAttachmentUpdates, user is a manager'),
    not(visitsStores),
  ),
  twoWay(StoreSurveyAnswerService, visitsStores),
  oneWay(StoreSurveyAnswerService, not(visitsStores)),
  twoWay(ApprovalService),
  twoWay(StoreSurveyAnswerAttachmentService, visitsStores),
  oneWay(StoreSurveyAnswerAttachmentService, not(visitsStores)),
  oneWay(DocumentFoldersService),
  oneWay(DocumentsService),
];

export const crmGroups: StepGroup[] = [
  { when: hasAll(SPECIFICATIONS), steps: specificationSteps },
  { when: hasAll(ACTIVITIES), steps: visitSteps },
  { when: hasAll(ORDERING), steps: orderSteps },
  { when: isCoatings, steps: coatingsSteps },
  { when: hasAll(...STORE_PLANNING), steps: storeVisitSteps(everybody) },
  {
    when: both(hasAll(SPECIFICATIONS, ACTIVITIES), isCoatings),
    steps: storeVisitSteps(user => user.hasRoles('CRM_APP_VISIT_PLAN')),
  },
  {
    when: both(isCoatings, hasAll(...STORE_PLANNING, ORDERING)),
    steps: [twoWay(AccountContactService), twoWay(AddressService)],
  },
  {
    when: hasAll(...STORE_PLANNING, ORDERING),
    steps: [oneWay(PricelistService), oneWay(ProductService), oneWay(ProductGroupService)],
  },
];
