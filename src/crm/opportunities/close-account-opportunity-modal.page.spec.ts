/*
 * Picks a reason twice and a competitor once, then confirms. The answer must hold the later
 * reason, with its id and text changed together, and the competitor.
 */
import type { Competitor } from '../../data/entities/links';
import { openScreen } from '../../testing/screen';
import { CloseAccountOpportunityModalPage } from './close-account-opportunity-modal.page';

test('it answers with the reason chosen last and the competitor', async () => {
  const competitors = [{ id: 3, name: 'Lumera' }] as Competitor[];
  const screen = await openScreen(CloseAccountOpportunityModalPage, { edition: 'crm', inputs: { competitors } });
  const pick = async (row: string, answer: object) => {
    await screen.tap(row);
    await screen.overlay().dismiss(answer);
    await screen.settle();
  };
  // A row is found by the text it shows: a dash before the first choice, then the reason chosen
  // last.
  await pick('–', { id: 1, value: 'Service' });
  await pick('Service', { id: 2, value: 'Price' });
  await screen.fill('Lost to Competitor', 3);
  await screen.tap('Close Opportunity');
  expect(screen.answers).toEqual([{ close_reason_id: 2, close_reason: 'Price', lost_to_competitor_id: 3 }]);
});
