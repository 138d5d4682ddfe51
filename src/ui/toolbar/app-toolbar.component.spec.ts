import { Contact } from '../../data/entities/accounts';
import { AccountContactService } from '../../services/accounts/account-contact.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { openScreen, rowsOf } from '../../testing/screen';
import { AppToolbarComponent } from './app-toolbar.component';

test('an edit that waits for the next full sync is to be sent, not synced', async () => {
  const synced = '2024-01-01 00:00:00';
  const screen = await openScreen(AppToolbarComponent, {
    edition: 'crm',
    user: { business_area: 'COATINGS' },
    permissions: [
      ...['visit_planning_management_brisco_app', 'visit_plan_approval_brisco_app'],
      'ordering_tarvik_brisco_app',
    ],
    rows: [rowsOf(Contact, { uuid: 'c1', id: 12, synced_at: synced, updated_at: synced })],
  });
  const shows = (text: string) =>
    vi.waitFor(async () => {
      await screen.settle();
      expect(screen.text('ion-buttons')).toBe(text);
    }, 3000);
  await screen.get(JobQueueService).boot({ processAppHooks: async () => undefined });
  await shows('Synced');
  const contacts = screen.get(AccountContactService);
  const { updated_at } = (await contacts.updateLocal('c1', { phone: '555 010' }))!;
  await shows('1 To send');
  await contacts.upsertLocalP({ uuid: 'c1', synced_at: updated_at, updated_at, noRefreshUpdateAt: true });
  await shows('Synced');
});
