import { DUE } from './row-stamps';

/**
 * Indexes beyond those that the classes declare, for the lists that filter or sort by these columns. One that also holds
 * what a search compares spares it the rows that do not match. An expression serves the lists that sort by the same one.
 * Each index of a large table makes the first sync slower.
 */
export const EXTRA_INDEXES: Record<string, string[][]> = {
  account_account_groups: [['account_id']],
  account_relationships: [['account_id']],
  accounts: [
    ['name', 'deleted_at', 'id'],
    // Counting the accounts of an owner reads this index alone.
    ['LOWER(name)', 'deleted_at', 'name', 'id', 'owner_id', 'ocf_account_type_3_id', 'is_prospect', 'status_id'],
  ],
  addresses: [['account_id', 'main_address', 'deleted_at', 'city', 'postalcode'], [DUE]],
  assortment_plans: [['account_id']],
  attachments: [['related_model_uuid']],
  attendees: [['targetable_uuid'], ['targetable_id']],
  calendar_events: [['start'], ['eventable_uuid'], ['eventable_id']],
  building_part_section: [['building_part_id', 'deleted_at', 'section_id']],
  campaign_targets: [['targetable_id']],
  cases: [['account_id']],
  contacts: [['account_id'], ['full_name', 'deleted_at', 'id'], [DUE]],
  direct_order_products: [['direct_order_uuid'], ['direct_order_id']],
  direct_orders: [['account_id']],
  pricing_rules: [
    ['product_id', 'account_id'],
    ['product_group_id', 'account_id'],
  ],
  product_product_colors: [['product_id']],
  product_product_filters: [['product_id']],
  product_store_types: [['store_type_id'], ['product_id', 'store_type_id']],
  specification_building_part: [['specification_id']],
  specification_nen2767_scores: [['specification_id']],
  specification_nen_score_cards: [['specification_nen2767_score_uuid']],
  specification_section: [['specification_id']],
  specification_surface_filters: [['specification_surface_uuid']],
  specification_surface_pre_treatment: [['specification_surface_uuid']],
  specification_surfaces: [['specification_building_part_uuid']],
  std_list_items: [['id']],
  survey_answers: [['survey_response_uuid']],
  survey_responses: [['respondable_id']],
  tasks: [['taskable_id']],
  visit_campaigns: [['visit_id']],
  visits: [['account_id'], ['visit_plan_uuid'], ['status_id']],
};
