import type { BaseModel } from './base.model';

/** Tables whose changes go up one record at a time, at once. What other tables hold goes up with the next full sync. */
export type UploadedTable =
  | 'account_product_cluster'
  | 'approvals'
  | 'attachments'
  | 'attendees'
  | 'calendar_events'
  | 'direct_order_products'
  | 'direct_orders'
  | 'specification_building_part'
  | 'specification_nen2767_scores'
  | 'specification_section'
  | 'specification_surface_filters'
  | 'specification_surface_pre_treatment'
  | 'specification_surfaces'
  | 'specifications'
  | 'survey_answers'
  | 'survey_responses'
  | 'user_painting_system'
  | 'user_pre_treatment'
  | 'user_section'
  | 'visit_plans'
  | 'visits';

export type UploadedModel = BaseModel & { table: UploadedTable };
