import { AccountAccountGroupService } from '../services/accounts/account-account-group.service';
import { AccountContactService } from '../services/accounts/account-contact.service';
import { AccountGroupService } from '../services/accounts/account-group.service';
import { AccountOwnerDelegationService } from '../services/accounts/account-owner-delegation.service';
import { AccountRelationshipService } from '../services/accounts/account-relationship.service';
import { AssortmentPlanService } from '../services/accounts/assortment-plan.service';
import { MyAccountsService } from '../services/accounts/my-accounts.service';
import { MyAddressesService } from '../services/accounts/my-addresses.service';
import { OwnerDelegationService } from '../services/accounts/owner-delegation.service';
import { RelationshipTypeService } from '../services/accounts/relationship-type.service';
import { ApprovalService } from '../services/approvals/approval.service';
import { DirectOrderApprovalService } from '../services/approvals/direct-order-approval.service';
import { AccountProductClusterAttachmentService } from '../services/attachments/account-product-cluster-attachment.service';
import { SurveyAnswerAttachmentService } from '../services/attachments/survey-answer-attachment.service';
import { DirectOrderProductService } from '../services/orders/direct-order-product.service';
import { DirectOrderService } from '../services/orders/direct-order.service';
import { TransferOrderService } from '../services/orders/transfer-order.service';
import { AccountProductClusterService } from '../services/products/account-product-cluster.service';
import { PricelistService } from '../services/products/pricelist.service';
import { PricingRuleService } from '../services/products/pricing-rule.service';
import { ProductClusterService } from '../services/products/product-cluster.service';
import { ProductColorService } from '../services/products/product-color.service';
import { ProductFilterService } from '../services/products/product-filter.service';
import { ProductGroupService } from '../services/products/product-group.service';
import { ProductProductColorService } from '../services/products/product-product-color.service';
import { ProductProductFilterService } from '../services/products/product-product-filter.service';
import { ProductProductGroupService } from '../services/products/product-product-group.service';
import { ProductStoreTypeService } from '../services/products/product-store-type.service';
import { ProductService } from '../services/products/product.service';
import { CampaignTargetService } from '../services/surveys/campaign-target.service';
import { MySurveyService } from '../services/surveys/my-survey.service';
import { SurveyAnswerService } from '../services/surveys/survey-answer.service';
import { TeammemberService } from '../services/users/teammember.service';
import { UserService } from '../services/users/user.service';
import { MyVisitsService } from '../services/visits/my-visits.service';
import { VisitAttendeeService } from '../services/visits/visit-attendee.service';
import { VisitPlanService } from '../services/visits/visit-plan.service';
import { VisitService } from '../services/visits/visit.service';
import { both, call, hasAll, hasAny, not, oneWay, type StepGroup, type SyncStep } from './sync-step';

const APPROVAL = 'visit_plan_approval_tarvik_sfa_app';
const plans = hasAny('visit_planning_management_tarvik_sfa_app', APPROVAL);
const orders = hasAll('ordering_tarvik_sfa_app');
const approves = hasAll(APPROVAL);

const accountSteps: SyncStep[] = [
  oneWay(UserService),
  oneWay(MyAccountsService),
  oneWay(AccountContactService),
  oneWay(MyAddressesService),
  oneWay(OwnerDelegationService),
  oneWay(AccountOwnerDelegationService),
  oneWay(AssortmentPlanService),
];

const planningSteps: SyncStep[] = [
  oneWay(CampaignTargetService),
  oneWay(VisitService, approves),
  oneWay(MyVisitsService, not(approves)),
  call(VisitService, visits => visits.hideRemovedFromPlans()),
  oneWay(VisitAttendeeService),
  // A plan that came before its visits could be submitted without them: the server would delete them.
  oneWay(VisitPlanService),
  oneWay(ApprovalService),
  oneWay(TeammemberService),
  oneWay(AccountProductClusterService),
  oneWay(ProductClusterService),
  oneWay(AccountProductClusterAttachmentService),
  oneWay(MySurveyService),
  oneWay(SurveyAnswerService),
  oneWay(SurveyAnswerAttachmentService),
];

const orderSteps: SyncStep[] = [
  oneWay(DirectOrderService),
  oneWay(DirectOrderProductService),
  oneWay(PricelistService),
  oneWay(ProductService),
  oneWay(ProductFilterService),
  oneWay(ProductProductFilterService),
  oneWay(ProductColorService),
  oneWay(ProductProductColorService),
  oneWay(AccountRelationshipService),
  oneWay(RelationshipTypeService),
  oneWay(ProductStoreTypeService),
  oneWay(ApprovalService),
  oneWay(DirectOrderApprovalService),
];

const pricingRuleSteps: SyncStep[] = [
  oneWay(AccountGroupService),
  oneWay(AccountAccountGroupService),
  oneWay(ProductGroupService),
  oneWay(ProductProductGroupService),
  oneWay(PricingRuleService),
];

/** This edition only downloads here: its changes go up by jobs of the queue. */
export const salesForceGroups: StepGroup[] = [
  { when: user => plans(user) || orders(user), steps: accountSteps },
  { when: plans, steps: planningSteps },
  { when: orders, steps: orderSteps },
  { when: both(orders, hasAll('order_use_pricing_rules_tarvik_sfa_app')), steps: pricingRuleSteps },
  { when: hasAll('transfer_order_tarvik_sfa_app'), steps: [oneWay(TransferOrderService)] },
];
