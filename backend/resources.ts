import { modelClass } from './relations.ts';
import type { RuleGroup } from './rules.ts';

export interface Viewer {
  id: number;
  /** The user and everybody below him. */
  team: number[];
  country: number | null;
  /** Visit plans whose approval waits for the user, whoever made them. */
  plansToDecide?: number[];
}

export interface Resource {
  /** Where the records lie. */
  name: string;
  /** What a user gets to see of it. */
  scope?: (viewer: Viewer) => RuleGroup;
  /** Columns kept as lists; the app sends some of them as JSON text. */
  lists?: string[];
  /** The uuid of a deleted record can't be used again. */
  uuidOnce?: boolean;
  /** Relations that come along without being asked for. */
  include?: string;
  /** Records that a manager approves: their type in the approval steps. */
  approvable?: string;
}

const plain = `account-account-groups account-groups account-opportunity-phases account-owner-delegations
  account-relationships account-team-members addresses approvals assortment-plans attendees
  calendar-events campaign-products campaign-targets campaign-visits campaigns competitors contacts delivery-locations
  distribution-survey-items distribution-surveys document-folders documents owner-delegations
  paint-sys-paint-sys-filter-opt painting-system-filter-options painting-system-filters pricelists pricing-rules
  pricing-survey-items pricing-surveys product-clusters product-colors product-filters product-groups
  product-product-colors product-product-filters product-product-groups product-store-types products projects
  relationship-types sap-transfer-orders specification-building-parts specification-nen-score-cards specification-nen2767-scores specification-sections specification-surface-filters
  specification-surfaces survey-answers survey-questions survey-responses survey-sections surface-pre-treatments tasks
  teammembers unit-types user-painting-systems user-pre-treatments user-sections users account-product-clusters
  accounts`.split(/\s+/);

const rule = (field: string, operator: string, value: unknown) => ({ field, operator, value });
const all = (...rules: RuleGroup['rules']): RuleGroup => ({ condition: 'AND', rules });
const any = (...rules: RuleGroup['rules']): RuleGroup => ({ condition: 'OR', rules });

const ofTeam = ({ team }: Viewer): RuleGroup => all(rule('owner_id', 'in', team));
const ofUser = ({ id }: Viewer): RuleGroup => all(rule('owner_id', 'equal', id));
/** Who is to decide on a plan sees it with all that belongs to it; `column` holds the plan's id. */
const ofTeamOrToDecide =
  (column: string) =>
  (viewer: Viewer): RuleGroup =>
    viewer.plansToDecide?.length ? any(ofTeam(viewer), rule(column, 'in', viewer.plansToDecide)) : ofTeam(viewer);
const ofAccounts =
  (path = '') =>
  ({ id, team }: Viewer): RuleGroup =>
    any(
      rule(`${path}owner_id`, 'in', team),
      rule(`${path}accountTeammembers.user_id`, 'equal', id),
      rule(`${path}teammembers.teammember_id`, 'equal', id),
      rule(`${path}ownerDelegations.target_user_id`, 'equal', id),
    );

const visits = { name: 'visits', lists: ['activity_type_ids'] };
const surveys = { name: 'surveys', lists: ['sfa_store_types_ids'] };

/** Paths below the main back end. */
export const resources: Record<string, Resource> = {
  ...Object.fromEntries(plain.map(name => [name, { name }])),
  'account-opportunities': { name: 'account-opportunities', lists: ['competitors_ids'] },
  attachments: { name: 'attachments', lists: ['meta'], approvable: modelClass('Attachment') },
  'direct-order-products': { name: 'direct-order-products', uuidOnce: true },
  'direct-orders': { name: 'direct-orders', approvable: modelClass('DirectOrder') },
  'specification-documents': { name: 'specification-documents', include: 'templates,specificationAttachments' },
  specifications: { name: 'specifications', lists: ['type_ids'] },
  surveys,
  visits,
  'visit-plans': { name: 'visit-plans', approvable: modelClass('VisitPlan'), scope: ofTeamOrToDecide('id') },
  'visit-plan-templates': { name: 'visit-plan-templates', lists: ['details'], scope: ofUser },
  'mobile-app/account-stores': { name: 'accounts' },
  'mobile-app/my-accounts': { name: 'accounts', scope: ofAccounts() },
  'mobile-app/my-addresses': { name: 'addresses', scope: ofAccounts('account.') },
  'mobile-app/my-products': { name: 'products' },
  'mobile-app/my-surveys': {
    ...surveys,
    scope: ({ country }) => any(rule('country_id', 'equal', country), rule('country_id', 'equal', null)),
  },
  'mobile-app/my-visits': { ...visits, scope: ofTeam },
  'mobile-app/projects': { name: 'projects' },
  'mobile-app/store-calendar-events': { name: 'calendar-events', scope: ofTeamOrToDecide('visit.visit_plan_id') },
  'mobile-app/store-surveys': { ...surveys, scope: () => all(rule('sfa_store_types_ids', 'not_equal', null)) },
  'mobile-app/store-visits': { ...visits, scope: ofTeamOrToDecide('visit_plan_id') },
};
