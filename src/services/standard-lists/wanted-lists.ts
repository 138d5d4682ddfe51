/*
 * Works out which standard lists a user needs from his permissions and business area. Each group
 * in the table pairs a test with list names; the tests are run on the user, the names of the
 * groups that pass are joined, and repeats are dropped. Groups may therefore overlap freely, and a
 * name keeps the place where it first occurs. The download keeps only lists whose names match
 * these exactly, so a misspelt name brings no list and no error.
 */
import { isCoatings, type User } from '../../data/entities/accounts';

/**
 * The test gets the whole user, so a group can depend on permissions, on the business area or on
 * both.
 */
interface WantedLists {
  for: (user: User) => boolean;
  lists: string[];
}

/**
 * Builds a test for a group. With 'OR', one of the named permissions is enough, so a group that
 * names two is open to a user who has just one of them.
 */
const allowed =
  (...permissions: string[]) =>
  (user: User) =>
    user.hasPermissions(permissions, 'OR');

// prettier-ignore
const wanted: WantedLists[] = [
  {
    // Holds for a user without permissions too, so these lists are the least that anyone gets.
    for: () => true,
    lists: [
      'SelectionContactStatus', 'SelectionContactLanguage', 'SelectionContactManagementLevel', 'SelectionContactRole',
      'SelectionCurrencies', 'SelectionCountries', 'SelectionLanguage', 'SelectionProjectRegionOfSales',
      'SelectionVisitsStatus', 'SelectionTasksCategory', 'SelectionTasksPriority', 'SelectionTaskActivityType',
      'SelectionTaskActivityReason', 'SelectionTaskDuration',
    ],
  },
  {
    for: allowed('specification_management_brisco_app'),
    lists: [
      'SelectionPrimaryVhBrands', 'SelectionInvolvedPartiesRole', 'SelectionProjectFunding',
      'SelectionProjectIndustrySector', 'SelectionProjectPaintLifecycle', 'SelectionProjectStatus',
      'SelectionProjectType', 'SelectionSpecificationSystemSets', 'SelectionSpecificationTypes',
      'SelectionBuildingPartBase', 'SelectionScoreItemClassifications',
    ],
  },
  {
    for: allowed('ordering_tarvik_brisco_app'),
    lists: [
      'SelectionAccountType', 'SelectionAccountSubType', 'SelectionOcfAccountType3', 'SelectionAccountStatus',
      'SelectionAccountIndustry', 'SelectionCommonApprovalStatus', 'SelectionAccountVisitFrequency',
      'SelectionPrimaryVhBrands', 'SelectionProductsStatus', 'SelectionDirectOrderStatus',
    ],
  },
  {
    // Coatings users get these lists even without the activities permission, in addition to those
    // of the next group.
    for: user => allowed('activities_brisco_app')(user) || isCoatings(user),
    lists: ['SelectionAttendeeTypes', 'SelectionVisitActivityTypes', 'SelectionCampaignStatus', 'SelectionMonths'],
  },
  {
    for: isCoatings,
    lists: [
      'SelectionOpportunityPhase', 'SelectionOpportunityType', 'SelectionOpportunitySalesMethod',
      'SelectionOpportunityStatus', 'SelectionOpportunityClassification', 'SelectionOpportunityMarketSegmentLevel1',
      'SelectionOpportunityVolumeUnit', 'SelectionSmu', 'SelectionOpportunityIBPDemandPlan',
      'SelectionOpportunitySubBuOwner', 'SelectionOpportunityProductCategory',
      'SelectionOpportunityProductSubCategory', 'SelectionOpportunityFunction', 'SelectionOpportunityChemistry',
      'SelectionOpportunitySolventTechnology', 'SelectionOpportunityCuringTechnology',
      'SelectionOpportunityCloseReason',
    ],
  },
  {
    for: allowed('visit_planning_management_tarvik_sfa_app', 'visit_plan_approval_tarvik_sfa_app'),
    lists: [
      'SelectionAccountLocalSegmentationThree', 'SelectionVisitActivityTypes', 'SelectionVisitRejectionReason',
      'SelectionAccountType', 'SelectionAccountSubType', 'SelectionCommonApprovalStatus', 'SelectionStoreTypes',
      'SelectionAccountStatus', 'SelectionCurrencies', 'SelectionOcfAccountType3',
    ],
  },
  {
    for: allowed('ordering_tarvik_sfa_app'),
    lists: [
      'SelectionDirectOrderStatus', 'SelectionDirectOrderSendStatus', 'SelectionAddressType',
      'SelectionCommonApprovalStatus', 'SelectionStoreTypes', 'SelectionApprovalStatus',
    ],
  },
  {
    for: allowed('ordering_dashboard_product_segment_value_tarvik_sfa_app'),
    lists: ['SelectionOpportunitySegment'],
  },
];

/** The lists that the user's screens need, each once. */
export const wantedLists = (user: User): string[] => [
  ...new Set(wanted.filter(group => group.for(user)).flatMap(group => group.lists)),
];
