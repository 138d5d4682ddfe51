/*
 * Fills a local database with two campaigns, four targets and three visits, then follows the list
 * from its first reading through planning a visit to opening a record. Target ids double as
 * account ids, so target 2 belongs to Shop 2.
 */
import { Account } from '../../data/entities/accounts';
import { Campaign, CampaignStatus, CampaignTarget, CampaignTargetStatus } from '../../data/entities/surveys';
import { CalendarEvent, Visit, VisitStatus } from '../../data/entities/visits';
import { openScreen, rowsOf } from '../../testing/screen';
import { CampaignActivitiesComponent } from './campaign-activities.component';

const visit = (at: number, account_id: number, status_id = VisitStatus.PLANNED) => ({
  ...{ uuid: `v${at}`, id: at, account_id, status_id, primary_campaign_id: 1 },
});
const target = (id: number, status_id: CampaignTargetStatus, campaign_id = 1) => ({
  ...{ uuid: `t${id}`, id, targetable_id: id, status_id, campaign_id },
});

test('targets of active campaigns are listed with their visits, and visits planned for the open ones', async () => {
  // Amsterdam is an hour ahead of UTC in early March, so the event stored as 23:30 on the 4th
  // starts at 00:30 on the 5th. The days in the expected text rest on this zone.
  vi.stubEnv('TZ', 'Europe/Amsterdam');
  const screen = await openScreen(CampaignActivitiesComponent, {
    edition: 'crm',
    inputs: { at: new Date() },
    rows: [
      rowsOf(
        Campaign,
        { uuid: 'c1', id: 1, name: 'Spring', status_id: CampaignStatus.ACTIVE },
        { uuid: 'c2', id: 2, name: 'Autumn', status_id: CampaignStatus.PLANNED },
      ),
      rowsOf(Account, ...[1, 2, 3, 4].map(id => ({ uuid: `a${id}`, id, name: `Shop ${id}` }))),
      rowsOf(
        CampaignTarget,
        target(1, CampaignTargetStatus.OPEN),
        target(2, CampaignTargetStatus.PLANNED),
        target(3, CampaignTargetStatus.COMPLETED),
        target(4, CampaignTargetStatus.OPEN, 2),
      ),
      rowsOf(Visit, visit(5, 2), visit(6, 2), visit(7, 2, VisitStatus.COMPLETED)),
      rowsOf(CalendarEvent, {
        uuid: 'e',
        eventable_uuid: 'v5',
        subject: 'Facades',
        start: '2024-03-04 23:30:00',
        end: '2024-03-05 00:30:00',
      }),
    ],
  });
  // Target 1 has no visit and keeps one line; target 2 has one for v5 and one for v6. The
  // completed visit v7, the completed target 3 and target 4 of a campaign that is not active are
  // left out.
  expect(screen.texts('.account')).toEqual(['Shop 1', 'Shop 2', 'Shop 2']);
  expect(screen.text('.link .time')).toBe('(2024-03-05 - 2024-03-05)');
  await screen.tap('(Plan Visit)');
  // The dialog's code is imported on the tap, so the overlay may not be there at once.
  await vi.waitFor(() => screen.overlay());
  expect(screen.overlay().inputs).toEqual({ accountId: 1, campaignId: 1 });
  await screen.overlay().dismiss({ createSucceed: true });
  await screen.settle();
  expect(await screen.read(CampaignTarget, { id: 1 })).toMatchObject([{ status_id: CampaignTargetStatus.PLANNED }]);
  await screen.page.navigateToVisit('v5');
  await screen.page.navigateToAccount(99);
  // There is no account 99, so that call leaves no trace in the visited routes.
  expect(screen.visited).toEqual(['/activities/visit-detail/v5']);
});
