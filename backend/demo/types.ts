/** A record as the main back end keeps it: snake_case columns, ids as numbers, times as UTC "YYYY-MM-DD HH:mm:ss". */
export interface Row {
  uuid: string;
  /** Numbers are unique within a resource. Missing ids are assigned at loading. */
  id?: number;
  owner_id?: number | null;
  created_at?: string;
  updated_at?: string;
  deleted_at?: string | null;
  [column: string]: unknown;
}

/** Somebody who can sign in. His `users` row carries `roles` and `permissions` as plain lists of texts. */
export interface DemoUser {
  username: string;
  password: string;
  /** Shown beside the user name on the sign-on page and at the start of the development servers. */
  description: string;
  /** `uuid` of his row in `resources.users`. */
  uuid: string;
}

export interface StdListOptions {
  name: string;
  /** Item id as decimal text to display value: { "350001": "Planned" }. */
  options: Record<string, string>;
}

export interface CaseListItem {
  id: string;
  name: string;
  parent_stdlist_item_id: string | null;
  /** JSON text of a JsonLogic rule or of null. */
  conditions: string | null;
}

export interface CaseList {
  name: string;
  items: CaseListItem[];
}

export interface DemoFile {
  mime: string;
  content: Uint8Array | string;
}

/**
 * Keys of `resources` are resource paths without "mobile-app/": "accounts", "visit-plans", "calendar-events",
 * "account-teammembers" under "account-team-members". Rows refer to each other by the columns of the device tables
 * (`account_id`, `visit_plan_id` and `visit_plan_uuid`, `eventable_type` with `eventable_id` and `eventable_uuid`);
 * relations and computed attributes follow from them. List columns (`type_ids`, `activity_type_ids`,
 * `competitors_ids`, `sfa_store_types_ids`, `details`) are real lists, not JSON text. `assigned_roles` is left out.
 *
 * Links that have no column get rows of their own:
 * - "visit-surveys": `visit_id`, `survey_id`
 * - "campaign-visit-surveys": `campaign_visit_id`, `survey_id`
 *
 * The first address of an account is its primary one.
 *
 * Attachments name their record by `entity` (resource path: "visits", "specifications", "specification-surfaces",
 * "account-product-clusters", "surveys") and `entity_uuid`; `path` is the file name.
 */
export interface DemoData {
  users: DemoUser[];
  resources: Record<string, Row[]>;
  stdLists: StdListOptions[];
  caseLists: CaseList[];
  /** Rows of the case-management back end. */
  cases: Row[];
  /** Product catalogue: table name ("painting_systems") to rows; the exported file gets these tables and columns. */
  catalog: Record<string, Row[]>;
  /** Contents by the `uuid` of the attachment or document. An attachment without one answers a small picture. */
  files: Record<string, DemoFile>;
}

export interface DemoOptions {
  now: Date;
  edition: 'sfa' | 'crm';
  /** "large" and "specifications" add a user with many records, for measuring. */
  size: 'demo' | 'large' | 'specifications';
}
