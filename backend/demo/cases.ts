/*
 * Produces the selection lists for customer cases and then cases that refer to them. The lists are
 * built without a world: three levels of symptoms linked by parent ids, followed by flat lists of
 * states, sources and sales units. They have to be made first and handed to the function that adds
 * cases, which finds them by name and copies the ids of their items into each case.
 */
import type { Customer } from './accounts.ts';
import { Random } from './random.ts';
import type { CaseList, CaseListItem } from './types.ts';
import type { Team } from './users.ts';
import type { Stored, World } from './world.ts';

const OPEN = '21a378f9-6bf6-4f90-90da-d6c52b151a3c';
const DISMISSED = '2e076ae0-78bb-4448-aeed-9669e127b19f';
const CLOSED = '5c886251-fafa-4851-9d46-2ca5e903937f';
const CUSTOMER_OPEN = '4282dbcd-c856-483e-8299-07942c5c8b38';
const CUSTOMER_CLOSED = '27dc3796-4c3d-42e0-92b6-ce227b44eb5a';
const SOURCE_API = 'f3683ad3-602d-4078-9d0d-f6faab153b8c';
const BUSINESS_UNIT = 'fbdcd557-1af2-457f-93de-0ac1e6a2a025';
const COATINGS = '7f3d44d8-3b7d-4767-91bb-718ded8a04c5';

/** Who reports a case says nothing of its state: it begins as open. */
export const newCase = { internal_status_sid: OPEN, customer_status_sid: CUSTOMER_OPEN };

/**
 * The keys become the names of the lists. Cases look up `case_marketing_sales_unit` by that name,
 * so renaming it here alone breaks them.
 */
const named = {
  case_internal_status: { Open: OPEN, Dismissed: DISMISSED, Closed: CLOSED },
  case_customer_status: {
    Open: CUSTOMER_OPEN,
    Closed: CUSTOMER_CLOSED,
    'Closed with disagreement': '159ce2da-b6c2-4c6c-af30-e5a96ba00edf',
    'Settlement pending': 'a6123e88-a6e0-43dd-b34f-aa355ff878b0',
    'Awaiting customer feedback': 'd6d82922-6d5f-4bc5-87ba-268c9d4ec3a7',
  },
  case_source: { API: SOURCE_API, Phone: '', 'E-mail': '' },
  case_marketing_sales_unit: { North: '', Central: '', South: '' },
};

/**
 * First level, second level, then the third-level names. Each entry becomes one list item linked
 * to the entry above it.
 */
const symptoms: Record<string, Record<string, string[]>> = {
  Product: { Colour: ['Wrong shade', 'Difference between batches'], Application: ['Poor coverage', 'Slow drying'] },
  Delivery: { Damage: ['Dented cans', 'Leaking cans'], Quantity: ['Too little', 'Wrong article'] },
  Invoice: { Price: ['Discount missing', 'Wrong price list'] },
  'Internal audit': { Documents: ['Data sheet missing'] },
};

/** Creating a case of this kind takes a permission that the app doesn't have. */
const RESERVED = 'Internal audit';

export function caseLists(): CaseList[] {
  // A seed of its own keeps the lists apart from the draws of any world. Ids are drawn in the
  // order of the entries, so inserting one shifts the ids drawn after it.
  const random = new Random('case lists');
  // Uses the id given, or draws one. Items without a parent get null, which marks the top of a
  // list.
  const item = (name: string, parent: CaseListItem | null = null, id = ''): CaseListItem => ({
    id: id || random.uuid(),
    name,
    parent_stdlist_item_id: parent?.id ?? null,
    conditions: null,
  });
  const levels: CaseListItem[][] = [[], [], []];
  for (const [first, seconds] of Object.entries(symptoms)) {
    const top = item(first);
    const allowed = first === RESERVED ? 'AuditTeam' : 'RuVidedizi';
    // The rule is stored as JSON text: the variable `createPermissions` has to equal one given
    // value. Only top-level symptoms carry it; the items below keep null.
    top.conditions = JSON.stringify({ '==': [{ var: 'createPermissions' }, allowed] });
    levels[0]!.push(top);
    for (const [second, thirds] of Object.entries(seconds)) {
      const middle = item(second, top);
      levels[1]!.push(middle);
      levels[2]!.push(...thirds.map(third => item(third, middle)));
    }
  }
  // The index gives the number in the name: the first array becomes `case_symptom_level_1`.
  return [
    ...levels.map((items, at) => ({ name: `case_symptom_level_${at + 1}`, items })),
    ...Object.entries(named).map(([name, items]) => ({
      name,
      items: Object.entries(items).map(([value, id]) => item(value, null, id)),
    })),
  ];
}

export function addCases(
  world: World,
  lists: CaseList[],
  customers: Customer[],
  { by }: Team,
  showcase: Customer,
): Stored[] {
  const random = world.random('cases');
  const items = (name: string) => lists.find(list => list.name === name)!.items;
  // At least one customer must belong to the demo user, since cases are picked from this list
  // below.
  const own = customers.filter(({ account }) => account.owner_id === by['demo']!.id);
  for (let count = 0; count < 45; count++) {
    // Cases 0 to 3 go to the showcase customer, 4 to 24 to customers of the demo user, and 25 to
    // 44 to any customer.
    const { account, address, contacts } = count < 4 ? showcase : random.pick(count < 25 ? own : customers);
    // Chosen from the bottom up, so that the three levels agree: `Dented cans` leads to `Damage`,
    // whose parent is `Delivery`. Separate draws for each level could combine symptoms that don't
    // belong together.
    const third = random.pick(items('case_symptom_level_3'));
    const second = items('case_symptom_level_2').find(({ id }) => id === third.parent_stdlist_item_id)!;
    // The weights add up to 100, so about 27 of the 45 cases are open.
    const status = random.weighted([
      [60, OPEN],
      [30, CLOSED],
      [10, DISMISSED],
    ]);
    // The customer sees just two states here: a dismissed case counts as closed, like one that was
    // closed. Names run from CASE-20000 to CASE-20044.
    world.add('cases', {
      display_name: `CASE-${20_000 + count}`,
      account_id: account.id,
      summary: `${third.name}: delivery of last week`,
      description: 'The customer reports the problem on part of the delivery and asks for a replacement.',
      internal_status_sid: status,
      customer_status_sid: status === OPEN ? CUSTOMER_OPEN : CUSTOMER_CLOSED,
      assigned_user_uuid: random.pick(world.rows('users')).uuid,
      reporter_uuid: by['demo']!.uuid,
      owner_uuid: by['demo']!.uuid,
      source_sid: SOURCE_API,
      symptom_level_1_sid: second.parent_stdlist_item_id,
      symptom_level_2_sid: second.id,
      symptom_level_3_sid: third.id,
      marketing_sales_unit_sid: random.pick(items('case_marketing_sales_unit')).id,
      contact_id: contacts[0]?.id ?? null,
      address_id: address.id,
      business_unit_sid: BUSINESS_UNIT,
      business_area_sid: COATINGS,
      created_by: by['demo']!.uuid,
    });
  }
  // Returns all cases in the world, including those added before this call.
  return world.rows('cases');
}
