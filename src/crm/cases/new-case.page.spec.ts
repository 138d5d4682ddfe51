/*
 * Runs the form for a new case against stored contacts, addresses and symptoms. The tests follow
 * input through to the stored row, and check what is cleared when a choice higher up changes and
 * that a double save stores one case.
 */
import { Address, Contact } from '../../data/entities/accounts';
import { Case, CaseInternalStatus } from '../../data/entities/tasks';
import { StandardListItem } from '../../data/entities/system';
import { openScreen, rowsOf } from '../../testing/screen';
import { NewCasePage } from './new-case.page';

/**
 * The uuid doubles as the text, so a test can select 'Colour' and find the same word in the
 * options and in the stored case.
 */
const symptom = (uuid: string, level: number, parent_stdlist_item_uuid: string | null = null) => ({
  ...{ uuid, value: uuid, type: `SelectionCaseSymptomLevel${level}`, parent_stdlist_item_uuid },
});

/**
 * Two rows are there to be left out: Bo has no id yet, and the one address of the account is
 * deleted.
 */
const open = () =>
  openScreen(NewCasePage, {
    edition: 'crm',
    user: { uuid: 'ann' },
    inputs: { account: { id: 5, name: 'Verf & Co' } },
    rows: [
      rowsOf(
        Contact,
        { uuid: 'c1', id: 12, account_id: 5, full_name: 'Ann Li' },
        { uuid: 'new', account_id: 5, full_name: 'Bo' },
      ),
      rowsOf(Address, { uuid: 'a1', id: 3, account_id: 5, address: 'Old 1', deleted_at: '2026-01-01 00:00:00' }),
      rowsOf(
        StandardListItem,
        ...[symptom('Product', 1), symptom('Delivery', 1), symptom('Colour', 2, 'Product')],
        ...[symptom('Damage', 2, 'Delivery'), symptom('Wrong shade', 3, 'Colour')],
      ),
    ],
  });

test('a case is stored with what was entered; a new symptom clears those below it', async () => {
  const screen = await open();
  expect(screen.text()).toContain('No address available for the selected account.');
  await screen.fill('Summary', 'Paint peels');
  await screen.tap('Save');
  // The description is still empty here, so the save has to store nothing and name the needed
  // fields.
  expect([await screen.read(Case), screen.toasts]).toEqual([[], [expect.stringContaining('Summary and Description')]]);

  await screen.fill('Description', 'Off the wall');
  await screen.fill('Contact', 12);
  expect(screen.field('Symptom Level 2')).toMatchObject({ disabled: true });
  await screen.fill('Symptom Level 1', 'Product');
  await screen.fill('Symptom Level 2', 'Colour');
  await screen.fill('Symptom Level 3', 'Wrong shade');
  await screen.fill('Symptom Level 1', 'Delivery');
  // Level 2 now offers what lies below Delivery, and level 3 offers nothing because level 2 was
  // cleared. Bo is missing because a contact without an id cannot be referred to.
  expect(screen.texts('ion-select-option')).toEqual(['Ann Li', 'Product', 'Delivery', 'Damage']);
  // Both calls start before either has finished, which a check made after the first await would
  // let through twice.
  await Promise.all([screen.page.createCase(), screen.page.createCase()]);
  expect(await screen.read(Case)).toMatchObject([
    {
      ...{ account_id: 5, contact_id: 12, summary: 'Paint peels', reporter_uuid: 'ann', id: null, synced_at: null },
      ...{ internal_status_sid: CaseInternalStatus.OPEN, symptom_level_1_sid: 'Delivery', symptom_level_2_sid: null },
      symptom_level_3_sid: null,
    },
  ]);
  expect(screen.answers).toHaveLength(1);
});

// Contact 12 belongs to account 5, so it must not be stored with account 6.
test('another account brings its own people', async () => {
  const screen = await open();
  await screen.fill('Contact', 12);
  await screen.tap('Account Name');
  await screen.overlay().dismiss({ id: 6, name: 'Bouwmarkt' });
  await screen.settle();
  expect(screen.text()).toContain('No contact available for the selected account.');
  await screen.fill('Summary', 'Late');
  await screen.fill('Description', 'Two weeks');
  await screen.tap('Save');
  expect(await screen.read(Case)).toMatchObject([{ account_id: 6, contact_id: null }]);
});
