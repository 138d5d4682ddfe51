/*
 * Drives the detail page of one opportunity as a user would and compares what shows with what is
 * stored. The tests share one record, which each opens with its own changes. They cover entering
 * phases, closing and reopening, edits that meet changes made elsewhere, and the rules of the
 * form. Overlays are answered by dismissing them with the object that the user would have chosen.
 */
import { Account } from '../../data/entities/accounts';
import { AccountOpportunityPhase, Competitor, Opportunity, OpportunityStatus } from '../../data/entities/links';
import { StandardListItem } from '../../data/entities/system';
import { among } from '../../data/sql/rules';
import { OpportunityService } from '../../services/crm/opportunity.service';
import { openScreen, rowsOf } from '../../testing/screen';
import { OpportunityDetailPage } from './opportunity-detail.page';

/**
 * Worth 20,000, this lies above the limit of 10,000 from which an opportunity is classified. It
 * names competitor 3 only, although two are stored.
 */
const stairs: Partial<Opportunity> = {
  ...{ uuid: 'o1', id: 312, name: 'Steel stairs', type_id: 7220001, account_id: 5, currency_id: 1 },
  ...{ phase_id: 7210001, status_id: OpportunityStatus.OPEN, opportunity_classification_id: 7240001 },
  ...{ planned_closing_date: '2024-12-30', ibp_demand_plan_id: 8910001, competitors_ids: '[3]' },
  ...{ technical_probability_percentage: 33, commercial_probability_percentage: 35, estimated_yearly_value: 20_000 },
  ...{ created_at: '2024-03-05 14:07:00', updated_at: '2024-03-05 14:07:00', synced_at: '2024-03-06 00:00:00' },
};

const open = async (changes: Partial<Opportunity> = {}) =>
  openScreen(OpportunityDetailPage, {
    edition: 'crm',
    params: { opportunity_uuid: 'o1' },
    rows: [
      rowsOf(Opportunity, { ...stairs, ...changes }),
      rowsOf(Account, { uuid: 'a5', id: 5, name: 'Verf & Co' }),
      rowsOf(Competitor, { uuid: 'c3', id: 3, name: 'Lumera' }, { uuid: 'c4', id: 4, name: 'Coloria' }),
      rowsOf(
        StandardListItem,
        { uuid: '7210004', id: 7210004, value: 'Proposal' },
        { uuid: '7230003', id: 7230003, value: 'Lost' },
        { uuid: '8920001', id: 8920001, value: 'Packaging', type: 'SelectionOpportunitySubBuOwner' },
      ),
    ],
  });

test('a phase that is entered is stored at once, with its probability and its time', async () => {
  const screen = await open();
  // The number is shown with nine digits, so 312 gets six leading zeros.
  expect(screen.text()).toContain('Steel stairs (000000312)');
  expect(screen.text()).toContain('N/A, 2024-03-05 14:07');
  await screen.tap('Proposal');
  // The proposal phase raises the commercial chance from 35 to 50. With the technical 33 this
  // makes 33 × 50 / 100 = 16.5 percent, and 16.5 percent of 20,000 is 3300.
  expect(screen.text()).toContain('Probability Percentage 16.5 Probability Adjusted Yearly Value 3300');
  expect(await screen.read(Opportunity)).toMatchObject([
    { phase_id: 7210004, commercial_probability_percentage: 50, status_id: OpportunityStatus.OPEN },
  ]);
  expect(await screen.read(AccountOpportunityPhase)).toMatchObject([
    { account_opportunity_id: 312, phase_id: 7210004 },
  ]);
  // The new phase shows in the history without the page being loaded again.
  expect(screen.texts('app-record-card ion-item')).toEqual([expect.stringMatching(/Proposal.*\d{4}-/)]);
});

test('before the server has numbered it, an opportunity changes its phase without a stored history', async () => {
  // A stored phase refers to the opportunity by id, so without one nothing may be written to the
  // history table. The page still shows the step from memory.
  const screen = await open({ id: null });
  await screen.tap('Proposal');
  expect(await screen.read(Opportunity)).toMatchObject([{ phase_id: 7210004 }]);
  expect(await screen.read(AccountOpportunityPhase)).toEqual([]);
  expect(screen.texts('app-record-card ion-item')).toHaveLength(1);
});

test('it is closed as lost for a reason only, and reopened', async () => {
  const screen = await open();
  // Opens the closing dialog and answers it; no answer means that the user dismissed it. The
  // dialog must be offered Lumera alone, since the opportunity does not name Coloria.
  const closeAs = async (answer?: object) => {
    await screen.tap('Close as Lost');
    expect(screen.overlay().inputs).toEqual({ competitors: [expect.objectContaining({ name: 'Lumera' })] });
    await screen.overlay().dismiss(answer);
    await screen.settle();
  };
  // Dismissing changes nothing and says nothing. An answer without a reason gives the one message
  // expected below.
  await closeAs();
  await closeAs({ lost_to_competitor_id: 3 });
  expect(screen.toasts).toEqual([expect.stringContaining('you must to inform the reason')]);
  await closeAs({ lost_to_competitor_id: 3, close_reason_id: 9, close_reason: 'Price' });
  expect(screen.text()).toContain('Close Reason Price');
  const lost = { status_id: OpportunityStatus.CLOSED_AS_LOST, close_reason_id: 9, lost_to_competitor_id: 3 };
  expect(await screen.read(Opportunity)).toMatchObject([lost]);
  // Reopening has to empty the reason and the competitor too, or an open opportunity would still
  // carry the marks of a lost one.
  await screen.tap('Reopen');
  expect(await screen.read(Opportunity)).toMatchObject([
    { status_id: OpportunityStatus.OPEN, close_reason_id: null, close_reason: null, lost_to_competitor_id: null },
  ]);
  // The first toast is the one about the missing reason, checked above.
  expect(screen.toasts.slice(1)).toEqual(['Opportunity closed.', 'Opportunity reopened']);
});

test('what a colleague has closed is not closed again, and what was typed stays', async () => {
  const screen = await open();
  await screen.tap('Edit');
  await screen.fill('Name', 'Stone stairs');
  await screen.tap('Close as Lost');
  const won = { status_id: OpportunityStatus.CLOSED_AS_WON, close_reason: 'Price' };
  // Written straight to the database while the dialog is open, so the page learns of it only when
  // it tries to close.
  await screen.get(OpportunityService).updateLocal('o1', won);
  await screen.overlay().dismiss({ close_reason_id: 9, close_reason: 'Quality' });
  await screen.settle();
  expect(screen.toasts).toEqual([expect.stringContaining('changed in the meantime')]);
  expect(screen.text()).toContain('Reopen');
  // The saved record joins both sides: the colleague's state and reason with the name typed here.
  // Nothing of the refused closing, such as reason 9, may be left in it.
  await screen.tap('Save');
  expect(await screen.read(Opportunity)).toMatchObject([{ ...won, close_reason_id: null, name: 'Stone stairs' }]);
});

test('a step that cannot be stored does not show as done', async () => {
  const screen = await open();
  vi.spyOn(screen.get(OpportunityService), 'updateLocal').mockRejectedValue(new Error('disk full'));
  await screen.tap('Proposal');
  // The chance is back at 35 after the failed step, not at the 50 of the proposal phase.
  expect(screen.text()).toContain('Commercial Probability (%) 35');
  expect(screen.toasts).toHaveLength(1);
});

test('a new owner of the classification empties what stands below it', async () => {
  // A chain that fits together: category 8930017 belongs to owner 8920004, and sub-category
  // 8940067 to that category.
  const screen = await open({
    sub_bu_owner_id: 8920004,
    product_category_id: 8930017,
    product_sub_category_id: 8940067,
  });
  await screen.tap('Edit');
  await screen.tap('Product Category');
  // What owner 8920004 allows: the range from 8930017 to 8930019 and the single 8930023.
  const offered = among('uuid', ['8930017', '8930018', '8930019', '8930023']);
  expect(screen.overlay().inputs['picker']).toMatchObject({ query: { rules: [{}, offered] } });
  await screen.overlay().dismiss();
  await screen.tap('Sub BU Onwer');
  // Owner 8920001 allows 8930001 to 8930009 only, so the category chosen before no longer fits,
  // and neither does its sub-category.
  await screen.overlay().dismiss({ id: 8920001, value: 'Packaging' });
  await screen.settle();
  await screen.tap('Competitor Brand');
  await screen.overlay().dismiss({ id: 4, name: 'Coloria' });
  await screen.settle();
  await screen.tap('Save');
  expect(await screen.read(Opportunity)).toMatchObject([
    { sub_bu_owner_id: 8920001, product_category_id: null, product_sub_category_id: null, competitor_brand_id: 4 },
  ]);
  expect(screen.toasts).toEqual(['The opportunity was successfully saved.']);
});

test('small sales are not classified, and nothing is stored while a required field is empty', async () => {
  // Exactly at the limit, which still counts as small.
  const screen = await open({ estimated_yearly_value: 10_000 });
  await screen.tap('Edit');
  await screen.fill('Name', 'Stairs');
  await screen.fill('Estimated Yearly Value', '');
  // The empty value blocks the whole save, so the valid new name is not stored either.
  await screen.tap('Save');
  expect(screen.toasts).toEqual([expect.stringContaining('fields are required')]);
  expect(await screen.read(Opportunity)).toMatchObject([{ name: 'Steel stairs', estimated_yearly_value: 10_000 }]);
  await screen.fill('Estimated Yearly Value', '9000');
  expect(screen.texts('ion-item[button]').join()).not.toContain('Chemistry');
});
