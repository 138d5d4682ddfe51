import type { UploadedTable } from './uploaded-tables';

/** A column in which the rows of a table name the record that they belong to. */
export interface RecordLink {
  table: UploadedTable | 'specification_nen_score_cards';
  parent: UploadedTable;
  /** Holds the parent's uuid, which the device knows first. */
  uuid: string;
  /** Holds the parent's id, which the server gives. */
  id?: string;
}

const link = (table: UploadedTable, name: string, parent: UploadedTable): RecordLink => ({
  table,
  parent,
  uuid: `${name}_uuid`,
  id: `${name}_id`,
});

const filesOf = (parent: UploadedTable): RecordLink => ({ table: 'attachments', parent, uuid: 'related_model_uuid' });

export const RECORD_LINKS: readonly RecordLink[] = [
  link('visits', 'visit_plan', 'visit_plans'),
  link('calendar_events', 'eventable', 'visits'),
  link('attendees', 'targetable', 'visits'),
  link('direct_order_products', 'direct_order', 'direct_orders'),
  {
    table: 'specification_surfaces',
    parent: 'specification_building_part',
    uuid: 'specification_building_part_uuid',
  },
  {
    table: 'specification_surface_pre_treatment',
    parent: 'specification_surfaces',
    uuid: 'specification_surface_uuid',
  },
  { table: 'specification_surface_filters', parent: 'specification_surfaces', uuid: 'specification_surface_uuid' },
  {
    table: 'specification_nen_score_cards',
    parent: 'specification_nen2767_scores',
    uuid: 'specification_nen2767_score_uuid',
    id: 'specification_nen2767_score_id',
  },
  { table: 'survey_answers', parent: 'survey_responses', uuid: 'survey_response_uuid' },
  filesOf('visits'),
  filesOf('specifications'),
  filesOf('specification_surfaces'),
  filesOf('account_product_cluster'),
];

/** These name their specification by its id alone. */
export const IN_SPECIFICATION = [
  'specification_building_part',
  'specification_nen2767_scores',
  'specification_section',
] as const satisfies readonly UploadedTable[];
