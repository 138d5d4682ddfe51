/** Indexes beyond those that the classes declare, for the lists that filter or sort by these columns. */
export const EXTRA_INDEXES: Record<string, string[][]> = {
  accounts: [['name']],
  addresses: [['account_id']],
  attachments: [['related_model_uuid']],
  attendees: [['targetable_uuid'], ['targetable_id']],
  calendar_events: [['start'], ['eventable_uuid'], ['eventable_id']],
  campaign_targets: [['targetable_id']],
  contacts: [['account_id']],
  pricing_rules: [['product_id'], ['product_group_id']],
  product_product_colors: [['product_id']],
  product_product_filters: [['product_id']],
  product_store_types: [['store_type_id']],
  survey_answers: [['survey_response_uuid']],
  survey_responses: [['respondable_id']],
  tasks: [['taskable_id']],
  visit_campaigns: [['visit_id']],
  visits: [['account_id'], ['visit_plan_uuid'], ['status_id']],
};
