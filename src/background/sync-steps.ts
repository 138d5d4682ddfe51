import type { ProviderToken } from '@angular/core';
import { LoggerService } from '../core/logger.service';
import { AccountOpportunityService } from '../services/accounts/account-opportunity.service';
import { AccountService } from '../services/accounts/account.service';
import { MyAccountsService } from '../services/accounts/my-accounts.service';
import { TaskService } from '../services/crm/task.service';
import { ProductProductGroupService } from '../services/products/product-product-group.service';
import { ProductStoreTypeService } from '../services/products/product-store-type.service';
import { ProductCatalogService } from '../services/specifications/product-catalog.service';
import { StdListService } from '../services/standard-lists/std-list.service';
import { CampaignProductService } from '../services/surveys/campaign-product.service';
import { AppName } from '../services/users/app-state.service';
import { TeammemberService } from '../services/users/teammember.service';
import { UserService } from '../services/users/user.service';
import { VisitAccountService } from '../services/visits/visit-account.service';
import { VisitInstoreProductsService } from '../services/visits/visit-instore-products.service';
import { ModelAccessCheck } from './model-access-check';
import {
  both,
  call,
  everybody,
  hasAll,
  hasAny,
  isCoatings,
  not,
  oneWay,
  type StepGroup,
  type SyncStep,
  twoWay,
  type UserCondition,
} from './sync-step';

/*
 * Parents come before children: a download selects its rows by the ids of local rows that an earlier step stored.
 * A service that stands in several groups runs in each.
 */

const SPECIFICATIONS = 'specification_management_brisco_app';
const ACTIVITIES = 'activities_brisco_app';
const ORDERING = 'ordering_tarvik_brisco_app';
const STORE_PLANNING = ['visit_planning_management_brisco_app', 'visit_plan_approval_brisco_app'];

const opening: StepGroup = {
  when: everybody,
  steps: [call(ModelAccessCheck, check => check.checkForRemoteModelsAccess()), oneWay(StdListService)],
};

const specificationSteps: SyncStep[] = [oneWay(UserService), twoWay(ProductCatalogService)];

/** Answers of store surveys go up from those who visit stores; their managers only read them. */
const storeVisitSteps = (visitsStores: UserCondition): SyncStep[] => [
  oneWay(UserService),
  call(
    LoggerService,
    logger => logger.info({ section: 'full-sync' }, 'SKIP checkForSurveyAnswerAttachmentUpdates, user is a manager'),
    not(visitsStores),
  ),
];

const crmGroups: StepGroup[] = [
  { when: hasAll(SPECIFICATIONS), steps: specificationSteps },
  {
    when: hasAll(ACTIVITIES),
    steps: [
      oneWay(UserService),
      oneWay(VisitAccountService),
      oneWay(AccountService),
      oneWay(VisitInstoreProductsService),
    ],
  },
  { when: hasAll(ORDERING), steps: [oneWay(AccountService), oneWay(CampaignProductService)] },
  {
    when: isCoatings,
    steps: [oneWay(AccountOpportunityService), oneWay(AccountService), twoWay(TaskService), oneWay(UserService)],
  },
  { when: hasAll(...STORE_PLANNING), steps: storeVisitSteps(everybody) },
  {
    when: both(hasAll(SPECIFICATIONS, ACTIVITIES), isCoatings),
    steps: storeVisitSteps(user => user.hasRoles('CRM_APP_VISIT_PLAN')),
  },
  { when: both(isCoatings, hasAll(...STORE_PLANNING, ORDERING)), steps: [] },
  { when: hasAll(...STORE_PLANNING, ORDERING), steps: [] },
];

const plans = hasAny('visit_planning_management_tarvik_sfa_app', 'visit_plan_approval_tarvik_sfa_app');
const orders = hasAll('ordering_tarvik_sfa_app');

/** This edition only downloads here: its changes go up by jobs of the queue. */
const salesForceGroups: StepGroup[] = [
  { when: user => plans(user) || orders(user), steps: [oneWay(UserService), oneWay(MyAccountsService)] },
  { when: plans, steps: [oneWay(TeammemberService)] },
  { when: orders, steps: [oneWay(ProductStoreTypeService)] },
  { when: both(orders, hasAll('order_use_pricing_rules_tarvik_sfa_app')), steps: [oneWay(ProductProductGroupService)] },
  { when: hasAll('transfer_order_tarvik_sfa_app'), steps: [] },
];

export const fullSyncGroups: Record<AppName, StepGroup[]> = {
  [AppName.BRC]: [opening, ...crmGroups],
  [AppName.SFA]: [opening, ...salesForceGroups],
};

const NOT_IN_SPECIFICATION_SYNC: ProviderToken<unknown>[] = [UserService, ProductCatalogService];

/** The specification sync runs whatever the user's permissions are. */
export const specificationSyncSteps = specificationSteps.filter(
  ({ service }) => !NOT_IN_SPECIFICATION_SYNC.includes(service),
);

export const quickSyncGroups: StepGroup[] = [{ when: hasAll(SPECIFICATIONS), steps: [] }];
