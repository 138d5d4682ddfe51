import type { Case } from '../../data/entities/tasks';
import type { ListColumn } from '../../ui/list/list-source';

type Item = 'internal_status' | 'customer_status' | 'source' | `symptom_level_${1 | 2 | 3}`;
type Person = 'assigned_user' | 'reporter' | 'owner';
type Joined =
  | `${Item}_value`
  | `${Person}_fullname`
  | 'account_name'
  | 'address_address'
  | `contact_${'full_name' | 'phone' | 'mobile'}`;

/** A case as it is read with its joins. */
export type ShownCase = Case & Partial<Record<Joined, string | null>>;

/** A case that was not sent yet has no number, so its summary comes first. */
export const caseColumns: ListColumn<ShownCase>[] = [
  { title: 'cases.form.summary', value: 'summary', width: 2 },
  { title: 'cases.form.id', value: 'id' },
  { title: 'cases.form.description', value: 'description', width: 2 },
  { title: 'cases.form.internalStatus', value: 'internal_status_value' },
  { title: 'cases.form.customerStatus', value: 'customer_status_value' },
  { title: 'cases.form.assignee', value: 'assigned_user_fullname' },
  { title: 'cases.form.reporter', value: 'reporter_fullname', tabletOnly: true },
  { title: 'common.owner', value: 'owner_fullname', tabletOnly: true },
  { title: 'cases.form.source', value: 'source_value', tabletOnly: true },
];
