/** List type to the id of its first item and the values in the order of their ids. */
// prettier-ignore
export const numberedLists: Record<string, [firstId: number, values: string[]]> = {
  SelectionAccountIndustry: [120001, [
    'Paint retail', 'Building materials', 'Painting contractors', 'Construction', 'Architects and specifiers',
    'Housing corporations', 'Wood industry', 'Metal industry', 'Online retail', 'Logistics',
  ]],
  SelectionAccountSubType: [130001, ['Dealer', 'Project', 'Key account', 'Trade', 'Delivery point']],
  SelectionAccountType: [100001, ['Customer', 'Prospect', 'Wholesaler', 'Specifier', 'Competitor customer']],
  SelectionAccountVisitFrequency: [140001, ['Weekly', 'Every two weeks', 'Monthly', 'Quarterly', 'Yearly']],
  SelectionAddressType: [150001, ['Visiting address', 'Postal address', 'Delivery address', 'Billing address']],
  SelectionApprovalStatus: [580001, [
    'None', 'Open', 'Pending', 'Approved', 'Rejected', 'Recalled', 'Reassigned', 'Ignored',
  ]],
  SelectionAttendeeTypes: [2700001, ['Optional', 'Required', 'Organizer']],
  SelectionBuildingPartBase: [2500001, [
    'Window frames and doors', 'Woodwork and panelling', 'Masonry and plaster', 'Concrete', 'Steel', 'Ceilings',
  ]],
  SelectionCampaignStatus: [5600001, ['Active', 'Inactive', 'Planned', 'Completed']],
  SelectionCommonApprovalStatus: [590001, ['Open', 'In Approval', 'Approved', 'Rejected', 'In Cancellation']],
  SelectionContactLanguage: [250001, ['Dutch', 'English', 'French', 'German', 'Vietnamese']],
  SelectionContactManagementLevel: [260001, ['Owner', 'Board', 'Middle management', 'Staff']],
  SelectionContactRole: [270001, ['Decision maker', 'Buyer', 'Advisor', 'User', 'Administration']],
  SelectionContactStatus: [240001, ['Active', 'Inactive']],
  SelectionCurrencies: [470001, ['EUR', 'VND', 'USD', 'GBP', 'HUF', 'INR', 'RON']],
  SelectionDirectOrderSendStatus: [9980001, ['Unsent', 'In Progress', 'Sent', 'Error']],
  SelectionDirectOrderStatus: [6930001, ['Open', 'Completed', 'Order Processing', 'Canceled']],
  SelectionInvolvedPartiesRole: [290001, ['Client', 'Architect', 'Main contractor', 'Painter', 'Consultant']],
  SelectionLanguage: [80001, [
    'English', 'Mandarin', 'Cantonese', 'Thai', 'Vietnamese', 'Dutch', 'Spanish', 'Italian', 'German', 'French',
    'Polish', 'Czech', 'Slovak', 'Hungarian', 'Romanian', 'Bulgarian', 'Greek', 'Turkish', 'Danish', 'Swedish',
    'Norwegian', 'Finnish', 'Estonian', 'Latvian', 'Lithuanian', 'Russian', 'Portuguese (Portugal)',
    'Portuguese (Brazil)',
  ]],
  SelectionMonths: [3500001, [
    'January', 'February', 'March', 'April', 'May', 'June', 'July', 'August', 'September', 'October', 'November',
    'December',
  ]],
  SelectionOpportunityChemistry: [8960001, ['Acrylic', 'Alkyd', 'Epoxy', 'Polyester', 'Polyurethane', 'Silicone']],
  SelectionOpportunityClassification: [7240001, ['Continuous', 'Contract/Project']],
  SelectionOpportunityCloseReason: [7260001, [
    'Price', 'Product performance', 'Delivery time', 'Service', 'Existing relationship', 'Project cancelled',
  ]],
  SelectionOpportunityCuringTechnology: [8980001, ['Air drying', 'Thermal', 'UV', 'Two component']],
  SelectionOpportunityFunction: [8950001, ['Primer', 'Basecoat', 'Topcoat', 'Clearcoat', 'Sealer']],
  SelectionOpportunityIBPDemandPlan: [8910001, ['Not included', 'Included', 'Included with risk']],
  SelectionOpportunityMarketSegmentLevel1: [7270001, [
    'Residential building', 'Commercial building', 'Public sector', 'Furniture', 'Machinery', 'Transport',
  ]],
  SelectionOpportunityPhase: [7210001, [
    'Identification', 'Validation', 'Analyze', 'Proposal', 'Commitment', 'Implementation', 'Support',
  ]],
  SelectionOpportunitySalesMethod: [7280001, ['Consultative', 'Tender', 'Transactional']],
  SelectionOpportunitySegment: [410007, [
    'PIP', 'PEP', 'WMC', 'MIP', 'MEP', 'ECN', 'DST', 'PTY', 'OPD', 'WTP', 'PCO', 'OTH',
  ]],
  SelectionOpportunitySolventTechnology: [8970001, ['Waterborne', 'Solventborne', 'High solid', 'Powder']],
  SelectionOpportunityStatus: [7230001, ['Open', 'Closed as won', 'Closed as lost']],
  SelectionOpportunitySubBuOwner: [8920001, [
    'Coil and Extrusion', 'Packaging', 'Industrial Finishes', 'Wood Finishes',
  ]],
  SelectionOpportunityType: [7220001, ['Opportunity', 'Risk']],
  SelectionOpportunityVolumeUnit: [7290001, ['Liters', 'US gallons', 'Kilograms']],
  SelectionPrimaryVhBrands: [310001, ['Varnhold', 'Brisco', 'Kovar', 'Tarvik', 'Quenta']],
  SelectionProductsStatus: [160001, ['Active', 'Inactive', 'Phasing out']],
  SelectionProjectFunding: [320001, ['Private', 'Public', 'Public-private']],
  SelectionProjectIndustrySector: [330001, ['Housing', 'Education', 'Healthcare', 'Offices', 'Heritage', 'Industry']],
  SelectionProjectPaintLifecycle: [340001, ['New build', 'Maintenance', 'Renovation']],
  SelectionProjectStatus: [360001, ['Lead', 'In preparation', 'In progress', 'Completed', 'On hold']],
  SelectionProjectType: [370001, ['Apartment building', 'Terraced houses', 'School', 'Care home', 'Office', 'Monument']],
  SelectionScoreItemClassifications: [2400001, ['Minor', 'Major', 'Serious']],
  SelectionSmu: [380001, ['North', 'Central', 'South']],
  SelectionSpecificationSystemSets: [390001, ['Maintenance', 'New build']],
  SelectionSpecificationTypes: [2300001, ['KIS', 'NEN 2767', 'Warranty', 'Maintenance scheme', 'Visit report']],
  SelectionStoreTypes: [400001, ['Paint shop', 'Hardware store', 'Building materials store', 'Flagship store']],
  SelectionTaskActivityReason: [420001, ['Customer request', 'Follow-up of visit', 'Complaint', 'Campaign']],
  SelectionTaskActivityType: [430001, ['Phone call', 'E-mail', 'Visit', 'Internal']],
  SelectionTaskDuration: [440001, ['15 minutes', '30 minutes', '1 hour', '2 hours', 'Half a day']],
  SelectionTasksCategory: [450001, ['Market & Sales Support', 'Preview/Sampling', 'Technical advice', 'Administration']],
  SelectionTasksPriority: [460001, ['Low', 'Normal', 'High']],
  SelectionVisitActivityTypes: [2800001, [
    'Develop the relationship', 'Establish customer need/present idea', 'Establish need', 'Present proposal',
    'Negotiate proposal', 'Ordertaking', 'Solve problem', 'Customer problem/complaint handling', 'Customer Training',
    'Provide service / training', 'Merchandising', 'Campaign selling', 'Campaign management', 'POS grade 10',
    'Preparation of visit call', 'Administration', 'Internal meetings / training', 'Traveltime', 'Holiday', 'Sickness',
    'Private',
  ]],
  SelectionVisitRejectionReason: [2900001, [
    'Holiday', 'Sickness', 'Internal Meeting', 'Internal Training', 'Car Related', 'Travel Related',
    'Management Directive',
  ]],
  SelectionVisitsStatus: [350001, ['Planned', 'In Progress', 'Completed', 'Canceled', 'Rejected', 'Draft']],
};

/** Lists whose ids have gaps. */
// prettier-ignore
export const listedIds: Record<string, Record<number, string>> = {
  SelectionAccountLocalSegmentationThree: {
    940003: 'Platinum', 940004: 'Gold', 940005: 'B1', 940006: 'Silver', 940007: 'Kovar Point', 940008: 'B2',
    940009: 'POS 1', 940010: 'POS 2', 940011: 'POS 3',
  },
  SelectionAccountStatus: {
    110001: 'Active', 110002: 'Order blocked', 110003: 'New', 110004: 'In contact', 110005: 'Prepare bid',
    110006: 'Bidding', 110007: 'Won', 110008: 'Lost', 110009: 'Partially won', 110010: 'Planning', 110011: 'Assess',
    110012: 'Assess: need big picture', 110013: 'Objection handling / negotiation', 110015: 'Strategic',
    110016: 'Dormant', 110017: 'Closed', 110018: 'Rejected', 110019: 'Inactive',
  },
  SelectionOcfAccountType3: {
    10130005: 'Applicator / Painter / Coater', 10130013: 'Contractor', 10130015: 'Ship to', 10130017: 'Distributor',
    10130019: 'E-tail', 10130031: 'Large store outlet', 10130046: 'Small store outlet', 10130047: 'Specifier',
    10130054: 'Reseller',
  },
};

/** Sales regions carry the ids that the product clusters of stores are chosen by. */
// prettier-ignore
export const regionsOfSales = {
  sfa: {
    50341: 'North-West', 50344: 'Ho Chi Minh City', 50345: 'Red River Delta', 50347: 'South-East',
    50349: 'Mekong Delta', 50350: 'Hanoi', 50404: 'North-East', 50405: 'North Central Coast',
    50406: 'South Central Coast', 50407: 'Central Highlands',
  },
  crm: { 50101: 'Noord', 50102: 'Oost', 50103: 'Randstad Noord', 50104: 'Randstad Zuid', 50105: 'Zuid' },
} as const;

/** Product categories with the ids of their sub-categories. */
// prettier-ignore
export const productCategories: [name: string, subCategories: number[]][] = [
  ['Coil primers', range(1, 8)], ['Coil backing coats', range(9, 14)], ['Coil topcoats', range(15, 22)],
  ['Coil clearcoats', range(23, 26)], ['Extrusion topcoats', range(27, 35)], ['Extrusion primers', range(36, 40)],
  ['Roofing systems', range(41, 43)], ['Coil additives', [44]], ['Coil services', [45]],
  ['Food can interior', range(46, 48)], ['Food can exterior', range(49, 51)], ['Beverage cans', range(52, 56)],
  ['Closures', range(57, 59)], ['Tubes and aerosols', range(60, 62)], ['Drums and pails', [63]],
  ['Powder coatings', range(64, 66)], ['Liquid primers', [...range(67, 72), ...range(101, 104)]],
  ['Liquid topcoats', [...range(73, 77), ...range(105, 110)]],
  ['Wood lacquers', [...range(78, 84), ...range(94, 100)]], ['Stains', range(85, 89)],
  ['Fillers and putties', range(90, 91)], ['Thinners and hardeners', range(92, 93)], ['Wood oils', [112]],
];

// prettier-ignore
export const subCategoryKinds = [
  'standard', 'fast drying', 'high build', 'low emission', 'matt', 'satin', 'gloss', 'textured', 'metallic',
  'chrome free', 'weather resistant', 'chemical resistant', 'flexible', 'food safe', 'heat resistant',
];

/**
 * Whole numbers from the first to the last, both included: range(41, 43) gives 41, 42, 43, and
 * equal bounds give one number. Bounds the wrong way round give an empty array, not an error. It
 * has to stay a function declaration, because productCategories above calls it while the module
 * loads; a const arrow function in this place would not be initialised yet and would throw. The
 * blocks must not overlap, since each sub-category id now belongs to one category: widening
 * range(9, 14) to 15 would also claim the first id of 'Coil topcoats'. Id 111 is in no category.
 */
function range(from: number, to: number): number[] {
  // The + 1 counts the upper bound in; without it the last id of every block would drop out. For
  // range(23, 26) the length is 4, the index runs from 0 to 3, and adding 23 gives 23, 24, 25, 26.
  // Array.from calls the mapper for each index although the object holds no elements, whereas map
  // on a bare new Array(4) would skip the empty slots. Each call makes a new array, so two
  // categories do not share one, and a category with two blocks can spread both into its own list:
  // 'Liquid primers' gets 6 + 4 = 10 ids.
  return Array.from({ length: to - from + 1 }, (_, at) => from + at);
}
