/*
 * Drives the plan dialog in both its uses. A new plan is refused until a product segment is picked
 * and then takes the account and the current year; a given plan is written over the row it came
 * from.
 */
import { AssortmentPlan } from '../../data/entities/tasks';
import { openScreen, rowsOf } from '../../testing/screen';
import { AssortmentPlanModalPage } from './assortment-plan-modal.page';

test('a plan needs its product segment, and is stored for this year', async () => {
  const screen = await openScreen(AssortmentPlanModalPage, { inputs: { accountId: 5 } });
  // Nothing is picked yet, so this save must leave the table empty and only show a toast.
  await screen.tap('Save');
  expect([await screen.read(AssortmentPlan), screen.toasts]).toEqual([[], [expect.stringContaining('Unit Type')]]);
  await screen.tap('Product Segment');
  await screen.overlay().dismiss({ id: 8, name: 'Primers' });
  await screen.settle();
  await screen.tap('Month');
  await screen.overlay().dismiss({ id: 3500003, value: 'March' });
  await screen.settle();
  await screen.tap('Save');
  const stored = { account_id: 5, unit_type_id: 8, month: 3500003, year: new Date().getFullYear(), total_volume: null };
  expect(await screen.read(AssortmentPlan)).toMatchObject([stored]);
  expect(screen.answers).toMatchObject([{ unit_type_name: 'Primers', month_value: 'March' }]);
});

test('a change that was left unsaved before is stored when the plan is saved later, without undoing what a sync brought', async () => {
  const row = { uuid: 'p1', id: 9, account_id: 5, unit_type_id: 8, year: 2024, total_volume: 10 };
  // The given plan already differs from its row, 25 against 10, as an earlier dialog could have
  // left it.
  const assortmentPlan = Object.assign(new AssortmentPlan(), row, { total_volume: 25 });
  const screen = await openScreen(AssortmentPlanModalPage, {
    inputs: { assortmentPlan },
    rows: [rowsOf(AssortmentPlan, row)],
  });
  // The calls overlap as in a double tap, and must still leave one row, with its own year 2024 and
  // not the current one.
  await Promise.all([screen.page.createAssortmentPlan(), screen.page.createAssortmentPlan()]);
  expect(await screen.read(AssortmentPlan)).toMatchObject([{ uuid: 'p1', total_volume: 25, year: 2024 }]);
});
