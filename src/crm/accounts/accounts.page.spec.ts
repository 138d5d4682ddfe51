/*
 * Seeds four accounts out of name order, one of them deleted, and opens the list on them. The
 * first check then shows the sorting and the filtering at once, and the later ones follow a search
 * and a tap through to the address of the detail page.
 */
import { Account } from '../../data/entities/accounts';
import { StandardListItem } from '../../data/entities/system';
import { ApprovalStatus } from '../../data/entities/visits';
import { openScreen, rowsOf } from '../../testing/screen';
import { AccountsPage } from './accounts.page';

test('accounts are listed by name, found by name or number, and opened', async () => {
  const screen = await openScreen(AccountsPage, {
    edition: 'crm',
    rows: [
      rowsOf(
        Account,
        { uuid: 'a1', id: 21, name: 'Verf & Co', approval_status_id: ApprovalStatus.IN_APPROVAL },
        { uuid: 'a2', id: 3, name: 'Atelier 21', approval_status_id: ApprovalStatus.IN_CANCELATION },
        { uuid: 'a3', id: 4, name: 'Bouwmarkt' },
        { uuid: 'a4', id: 5, name: 'Gone', deleted_at: '2024-01-01 00:00:00' },
      ),
      rowsOf(
        StandardListItem,
        { uuid: 's2', id: ApprovalStatus.IN_APPROVAL, value: 'In approval' },
        { uuid: 's5', id: ApprovalStatus.IN_CANCELATION, value: 'In cancelation' },
      ),
    ],
  });
  const names = () => screen.texts('ion-item .cell:first-child').map(text => text.replace('Name ', ''));
  expect(names()).toEqual(['Atelier 21', 'Bouwmarkt', 'Verf & Co']);
  expect(screen.texts('ion-badge[color=warning]')).toEqual(['In approval']);
  // IN_CANCELATION has no entry in the page's color table, so its badge shows the fallback color.
  expect(screen.texts('ion-badge[color=secondary]')).toEqual(['In cancelation']);

  // "21" is the id of Verf & Co and a part of the name Atelier 21, so one search covers both ways
  // of finding.
  await screen.fill('Search..', '21');
  expect(names()).toEqual(['Atelier 21', 'Verf & Co']);
  await screen.tap('Verf & Co');
  const [page, query] = screen.visited[0].split('?');
  expect(page).toBe('/accounts/detail');
  // The record travels as JSON, together with the status text that came from the list items and
  // not from the account row.
  expect(JSON.parse(new URLSearchParams(query).get('account')!)).toMatchObject({
    uuid: 'a1',
    approval_status_value: 'In approval',
  });
});
