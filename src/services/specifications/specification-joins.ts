import type { Project, Specification } from '../../data/entities/projects';
import { SpecificationAttachmentType } from '../../data/entities/tasks';
import type { LeftJoinSpec } from '../../data/sql/rule-query';
import { related, stdList, user } from '../common/joins';

const picture = (alias: string, type: SpecificationAttachmentType): LeftJoinSpec => ({
  table: 'attachments',
  alias,
  property: 'related_model_uuid',
  joinProperty: 'uuid',
  onExtraQuery: `${alias}.deleted_at IS NULL AND ${alias}.type_id = ${type}`,
  columns: ['uuid', 'file_path'],
});

// prettier-ignore
const PROJECT_COLUMNS = [
  'name', 'street', 'postalcode', 'city', 'province', 'district', 'state', 'country_id', 'paint_lifecycle_id',
] as const;

/** What the screens show beside a specification's own columns. */
export const specificationJoins: LeftJoinSpec[] = [
  { ...stdList('system_set', 'system_set_id'), columns: ['value', 'i18n_key'] },
  { ...user('owner', 'owner_id'), columns: ['fullname'] },
  { ...user('requester', 'created_by_id'), columns: ['fullname'] },
  { ...related('projects', 'project', 'project_id'), columns: [...PROJECT_COLUMNS] },
  picture('photo', SpecificationAttachmentType.SPECIFICATION_PHOTO),
  picture('customer_logo', SpecificationAttachmentType.SPECIFICATION_CUSTOMER_LOGO),
  { ...stdList('project_country', 'project.country_id'), columns: ['value'] },
  { ...stdList('project_paint_lifecycle', 'project.paint_lifecycle_id'), columns: ['value'] },
];

type Joined =
  | 'system_set_value'
  | 'system_set_i18n_key'
  | 'owner_fullname'
  | 'requester_fullname'
  | 'project_country_value'
  | 'project_paint_lifecycle_value'
  | `${'photo' | 'customer_logo'}_${'uuid' | 'file_path'}`;

export type ShownSpecification = Specification &
  Partial<
    Record<Joined, string | null> & {
      [Name in (typeof PROJECT_COLUMNS)[number] as `project_${Name}`]: Project[Name];
    }
  >;
