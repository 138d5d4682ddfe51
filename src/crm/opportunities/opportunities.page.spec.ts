/*
 * Checks the list of opportunities with rows in a test database: order, joined names, search, the
 * way to the detail page and the text of an empty list.
 */
import { Account } from '../../data/entities/accounts';
import { Opportunity } from '../../data/entities/links';
import { StandardListItem } from '../../data/entities/system';
import { openScreen, rowsOf } from '../../testing/screen';
import { OpportunitiesPage } from './opportunities.page';

/**
 * The account and the phase item are there so that account_id 5 and phase_id 7210002 find a name
 * to show.
 */
const open = (...opportunities: Partial<Opportunity>[]) =>
  openScreen(OpportunitiesPage, {
    edition: 'crm',
    rows: [
      rowsOf(Opportunity, ...opportunities),
      rowsOf(Account, { uuid: 'a5', id: 5, name: 'Verf & Co' }),
      rowsOf(StandardListItem, { uuid: '7210002', id: 7210002, value: 'Validation' }),
    ],
  });

test('opportunities are listed by name with what they are worth, found and opened', async () => {
  const screen = await open(
    {
      ...{ uuid: 'o2', id: 312, name: 'Steel stairs', account_id: 5, phase_id: 7210002 },
      ...{ planned_closing_date: '2024-12-30', commercial_probability_percentage: 0 },
    },
    { uuid: 'o1', id: null, name: 'Bridge' },
    { uuid: 'o3', id: 12, name: 'Gone', deleted_at: '2024-01-01 00:00:00' },
  );
  // Stored as Steel stairs, then Bridge, the rows must come back sorted by name. A chance of 0 has
  // to show as "0 %" and not as empty.
  expect(screen.texts('ion-item')).toEqual([
    expect.stringMatching(/Bridge.*Planned Closing Date Estimated/),
    expect.stringMatching(/Steel stairs.*Verf & Co.*Validation.*2024-12-30.* 0 %/),
  ]);
  // The deleted row has exactly the id 12 and must still not turn up. The one hit has the id 312.
  await screen.fill('Search..', '12');
  expect(screen.texts('ion-item')).toHaveLength(1);
  await screen.tap('Steel stairs');
  expect(screen.visited).toEqual(['/opportunities/detail;opportunity_uuid=o2']);
});

test('without opportunities it says so', async () => {
  expect((await open()).text()).toContain('No opportunity available.');
});
