// prettier-ignore
const accountFields = [
  'activity_radius', 'amount_credit_status', 'approval_status_id', 'axaptaid', 'credit_limit', 'fax', 'general_email',
  'general_phone', 'industry_id', 'is_wholesaler', 'lymtd_sales', 'lytd_sales', 'mtd_forecasted_sales', 'mtd_sales',
  'name', 'ocf_account_type_3_id', 'paints_share', 'primary_vh_brand_id', 'route', 'sap_id', 'searchterm', 'status_id',
  'store_type_id', 'sub_type_id', 'total_sales_last_year', 'total_store_m2', 'type_id', 'vat_number',
  'visit_frequency_id', 'website', 'ytd_forecasted_sales', 'ytd_sales',
].map((field) => `read_accounts_field_${field}`);

// prettier-ignore
const common = [
  ...accountFields,
  'read_direct_orders', 'read_tasks', 'read_contacts', 'read_cases', 'read_assortment_plans',
  'update_assortment_plans', 'update_addresses_field_cn_lat', 'update_addresses_field_cn_lon',
];

// prettier-ignore
const visiting = [
  'login_tarvik_sfa_app', 'account_management_tarvik_sfa_app', 'agenda_tarvik_sfa_app',
  'visit_planning_management_tarvik_sfa_app', 'visit_execution_availability_check_tarvik_sfa_app',
  'visit_execution_order_taking_tarvik_sfa_app', 'account_show_external_id_tarvik_sfa_app',
  'account_show_sales_plan_tarvik_sfa_app', 'account_show_sap_id_tarvik_sfa_app',
  'visit_plan_approval_on_submit_tarvik_sfa_app',
];

// prettier-ignore
const ordering = [
  'ordering_tarvik_sfa_app', 'ordering_dashboard_tarvik_sfa_app',
  'ordering_dashboard_product_segment_value_tarvik_sfa_app', 'order_add_product_show_color_filter_tarvik_sfa_app',
  'order_detail_header_account_main_contact_name_tarvik_sfa_app', 'order_detail_header_account_name_tarvik_sfa_app',
  'order_detail_header_account_owner_name_tarvik_sfa_app', 'order_detail_header_account_sap_id_tarvik_sfa_app',
  'order_detail_header_credit_limit_tarvik_sfa_app', 'order_detail_header_credit_status_tarvik_sfa_app',
  'order_detail_header_requested_delivery_date_tarvik_sfa_app', 'order_detail_header_ship_to_tarvik_sfa_app',
  'order_detail_product_show_discount_tarvik_sfa_app', 'order_discount_tarvik_sfa_app',
  'order_product_use_store_type_relationship_tarvik_sfa_app', 'order_use_pricing_rules_tarvik_sfa_app',
  'order_integration_sap', 'order_integration_sap_direct_orders', 'use_ship_to_accounts_tarvik_sfa_app',
];

const approving = ['visit_plan_approval_tarvik_sfa_app'];
const warehouse = ['login_tarvik_sfa_app', 'transfer_order_tarvik_sfa_app'];

// prettier-ignore
const storeMenu = [
  'store_account_management_tarvik_sfa_app', 'todo_list_tarvik_sfa_app', 'retail_standard_tarvik_sfa_app',
  // Brings the names of the stores' types and states.
  'visit_planning_management_tarvik_sfa_app',
];

// prettier-ignore
const stores = [
  ...storeMenu, 'visit_planning_management_brisco_app', 'visit_plan_approval_brisco_app', 'visit_planning_brisco_app',
  'visit_plan_template_management_tarvik_sfa_app', 'update_visit_plan_approval',
];

// prettier-ignore
const customers = [
  'login_brisco_app', 'account_management_brisco_app', 'activities_brisco_app', 'contact_management_brisco_app',
  'account_opportunities_management_brisco_app', 'ordering_tarvik_brisco_app', 'ordering_brisco_app',
  'create_assortment_plans_brisco_app', 'delete_assortment_plans_brisco_app',
  'read_account_field_is_dormant_brisco_app', 'read_account_field_is_focus_customer_brisco_app',
  'read_active_campaigns_and_activities_dashboard_widgets',
  'show_account_sales_details_on_account_details_page_brisco_app',
  'show_account_status_on_account_detail_page_brisco_app',
  'show_assortment_plans_details_on_account_detail_page_brisco_app',
  'show_cases_on_account_detail_page_brisco_app', 'show_contacts_details_on_account_detail_page_brisco_app',
  'show_force_checkin_button_on_visit_detail_page_brisco_app', 'show_outlet_details_on_account_detail_page_brisco_app',
  'show_sales_forecast_on_opportunity_detail_page_brisco_app', 'show_tasks_on_account_detail_page_brisco_app',
];

// prettier-ignore
const specifying = [
  'login_brisco_app', 'specification_management_brisco_app', 'project_management_brisco_app',
  'painting_systems_management_brisco_app', 'section_management_brisco_app', 'section_grouping_brisco_app',
  'read_building_parts_tab_brisco_app', 'read_maintenance_scheme_tab_brisco_app', 'read_nen_items_tab_brisco_app',
  'read_reports_tab_brisco_app', 'read_sections_tab_brisco_app', 'read_surface_tab_brisco_app',
  'read_warranty_tab_brisco_app', 'request_attachment_approval_brisco_app', 'use_painting_system_filter_brisco_app',
  'show_report_warnings_modal_to_handle_dgs_warnings_brisco_app',
  'show_specification_address_on_specification_header_brisco_app',
  'show_specification_owner_full_name_field_on_specification_header_brisco_app',
  'show_specification_project_name_on_specification_header_brisco_app',
];

const unique = (...groups: string[][]) => [...new Set(groups.flat())];

export const sfaPermissions = {
  // Whoever may confirm transfer orders starts with them instead of with his day.
  everything: unique(visiting, ordering, approving, common, ['order_integration_email_direct_orders']),
  manager: unique(visiting, ordering, approving, common),
  representative: unique(visiting, ordering, common),
  warehouse,
  none: ['read_contacts'],
};

const specifier = unique(specifying, ['account_management_brisco_app', 'read_contacts'], accountFields);

export const crmPermissions = {
  everything: unique(customers, stores, specifying, common),
  manager: unique(customers, stores, common),
  representative: unique(customers, stores, common),
  /** Approving plans takes away the buttons of a visit. */
  account: unique(customers, common),
  planApprover: unique(storeMenu, [
    'login_brisco_app',
    'visit_planning_management_brisco_app',
    'visit_plan_approval_brisco_app',
  ]),
  storeVisitor: unique(storeMenu, [
    'login_brisco_app',
    'specification_management_brisco_app',
    'activities_brisco_app',
    'visit_planning_brisco_app',
    'visit_plan_template_management_tarvik_sfa_app',
    'show_force_checkin_button_on_visit_detail_page_brisco_app',
    'update_addresses_field_cn_lat',
    'update_addresses_field_cn_lon',
  ]),
  few: [
    'login_brisco_app',
    'account_management_brisco_app',
    'activities_brisco_app',
    'show_account_status_on_account_detail_page_brisco_app',
    'show_tasks_on_account_detail_page_brisco_app',
    'read_accounts_field_name',
    'read_accounts_field_general_phone',
    'read_accounts_field_status_id',
  ],
  specifier,
  /** Sees all painting systems of a part at once; the others none before they have chosen a filter. */
  unfilteredSpecifier: specifier.filter(name => name !== 'use_painting_system_filter_brisco_app'),
  none: ['read_contacts'],
};
