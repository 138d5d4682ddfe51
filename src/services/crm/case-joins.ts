import type { LeftJoinSpec } from '../../data/sql/rule-query';
import { related } from '../common/joins';

/** Cases name list items and users by uuid. */
const byUuid = (table: string, alias: string, joinProperty: string): LeftJoinSpec => ({
  table,
  alias,
  property: 'uuid',
  joinProperty,
});
const item = (alias: string): LeftJoinSpec => byUuid('std_list_items', alias, `${alias}_sid`);
const person = (alias: string): LeftJoinSpec => byUuid('users', alias, `${alias}_uuid`);

export const caseJoins: LeftJoinSpec[] = [
  related('accounts', 'account', 'account_id'),
  item('internal_status'),
  item('customer_status'),
  person('assigned_user'),
  related('contacts', 'contact', 'contact_id'),
  related('addresses', 'address', 'address_id'),
  item('source'),
  byUuid('users', 'created_by', 'created_by'),
  person('owner'),
  person('reporter'),
  item('symptom_level_1'),
  item('symptom_level_2'),
  item('symptom_level_3'),
];
