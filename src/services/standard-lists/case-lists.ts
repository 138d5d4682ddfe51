import type { StandardListItem } from '../../data/entities/system';

export interface CaseStandardListItem {
  id: string;
  name: string;
  parent_stdlist_item_id: string | null;
  /** JSON text of a rule that says who may pick the item. */
  conditions: string | null;
}

export interface CaseStandardListEntry {
  name: string;
  items?: CaseStandardListItem[] | null;
}

export const CASE_LISTS = [
  'case_symptom_level_1',
  'case_symptom_level_2',
  'case_symptom_level_3',
  'case_marketing_sales_unit',
  'case_internal_status',
  'case_customer_status',
  'case_source',
];

const RESTRICTED_LIST = 'case_symptom_level_1';
const RULE_DATA = { createPermissions: 'RuVidedizi' };

const capitalise = (word: string) => word.charAt(0).toUpperCase() + word.slice(1);

/** "case_symptom_level_1" is kept on the device as "SelectionCaseSymptomLevel1". */
export const localListType = (name: string): string => `Selection${name.split('_').map(capitalise).join('')}`;

export const toLocalItem = (
  { id, name, parent_stdlist_item_id }: CaseStandardListItem,
  list: string,
): Partial<StandardListItem> => ({
  uuid: id,
  type: localListType(list),
  value: name,
  parent_stdlist_item_uuid: parent_stdlist_item_id,
});

/** The items that this app may offer, by list. */
export async function selectCaseItems(
  lists: CaseStandardListEntry[],
): Promise<{ name: string; items: CaseStandardListItem[] }[]> {
  const { LogicEngine } = await import('json-logic-engine');
  const engine = new LogicEngine();
  const applies = ({ conditions }: CaseStandardListItem) => {
    try {
      return !!engine.run(JSON.parse(conditions ?? 'null'), RULE_DATA);
    } catch {
      // A rule that cannot be read allows nothing, and the other items still arrive.
      return false;
    }
  };
  return lists.map(({ name, items }) => ({
    name,
    items: (items ?? []).filter(item => name !== RESTRICTED_LIST || applies(item)),
  }));
}
