import type { BaseModel } from './base.model';

/**
 * Tables whose changes go up one record at a time, at once. Those of other tables need a `twoWay` step in
 * `src/background/crm-sync-steps.ts`: they go up with the next full sync, in the CRM edition only.
 */
export const UPLOADED_TABLES = [
  'account_product_cluster',
  'approvals',
  'attachments',
  'attendees',
  'calendar_events',
  'direct_order_products',
  'direct_orders',
  'specification_building_part',
  'specification_nen2767_scores',
  'specification_section',
  'specification_surface_filters',
  'specification_surface_pre_treatment',
  'specification_surfaces',
  'specifications',
  'survey_answers',
  'survey_responses',
  'user_painting_system',
  'user_pre_treatment',
  'user_section',
  'visit_plans',
  'visits',
] as const;

export type UploadedTable = (typeof UPLOADED_TABLES)[number];

export type UploadedModel = BaseModel & { table: UploadedTable };

export const isUploaded = (table: string): boolean => (UPLOADED_TABLES as readonly string[]).includes(table);
