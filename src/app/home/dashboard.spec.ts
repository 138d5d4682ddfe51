/*
 * Drives the page class without rendering it, on a signed-in engine with demo data and an opened
 * database. Router, feedback, browser, conductor and version check are replaced, so navigation can
 * be read from mocks. The tests call ionViewWillEnter and ionViewWillLeave themselves, because
 * loadData does nothing while the page is not shown.
 */
import { Router } from '@angular/router';
import { demoData } from '../../../backend/testing';
import { SyncService } from '../../background/sync.service';
import { localToUtc, localToday } from '../../core/dates';
import { Events } from '../../core/events';
import { Feedback } from '../../core/feedback';
import { Account, User } from '../../data/entities/accounts';
import { CalendarEvent, Visit, VisitStatus } from '../../data/entities/visits';
import { InAppBrowser } from '../../platform/in-app-browser';
import { startSignedIn, storeRows } from '../../services/testing';
import { AppStateService } from '../../services/users/app-state.service';
import { Overlays } from '../../ui/overlay/overlays.service';
import { AppConductor } from '../app-conductor';
import { AppVersionService } from './app-version.service';
import { DashboardPage } from './dashboard.page';

const conductor = { hasOpened: vi.fn() };

/**
 * Order matters: the database is opened and the user set before the page is made, and app info is
 * awaited since the page ignores an incomplete state. Permissions come from the list given here,
 * whatever the user record holds.
 */
async function setUp(permissions: string[] = []) {
  const router = { navigateByUrl: vi.fn(), navigate: vi.fn() };
  const engine = await startSignedIn(demoData({}), { version: 'sfa-1.0.0' }, [
    { provide: Router, useValue: router },
    { provide: Feedback, useValue: {} },
    { provide: InAppBrowser, useValue: {} },
    { provide: AppConductor, useValue: conductor },
    { provide: AppVersionService, useValue: { checkForNewVersion: async () => null } },
  ]);
  await engine.openDatabase('ann');
  vi.spyOn(User.prototype, 'hasPermissions').mockImplementation(wanted =>
    wanted.every(key => permissions.includes(key)),
  );
  const appState = engine.get(AppStateService);
  await appState.setAuthenticatedUser();
  await vi.waitFor(() => expect(appState.state.appInfo).toBeTruthy());
  // The page calls inject() in its fields, so it has to be made within an injection context.
  return { ...engine, router, page: engine.run(() => new DashboardPage()), user: appState.state.authenticatedUser! };
}

test("today's visits are shown, also those made while another page was open", async () => {
  const { page, user, router, ...engine } = await setUp();
  const today = localToday();
  const addVisit = async (id: number, name: string | null, hour: string) => {
    const uuid = `visit-${id}`;
    // Without a name no account is stored, which makes account_name null in the agenda.
    if (name) await storeRows(engine, Account, [{ uuid: `account-${id}`, id, name }]);
    const plan = {
      owner_id: user.id,
      status_id: VisitStatus.PLANNED,
      visit_plan_uuid: null,
      rejection_reason_id: null,
    };
    await storeRows(engine, Visit, [{ uuid, id, account_id: id, ...plan }]);
    // Event times are stored in UTC, so today's local hours are converted first; the visit then
    // falls on today in the zone the test runs in.
    const [start, end] = [`${hour}:00:00`, `${hour}:30:00`].map(time => localToUtc(`${today} ${time}`));
    await storeRows(engine, CalendarEvent, [{ uuid: `event-${id}`, eventable_uuid: uuid, start, end }]);
  };
  await addVisit(1, 'Afternoon', '15');
  await addVisit(2, null, '09');
  page.ionViewWillEnter();
  const names = () => page.SFAQuentaAgenda()?.map(({ account_name }) => account_name);
  await vi.waitFor(() => expect(names()).toEqual([null, 'Afternoon']));
  // The visit at 9 comes first in the list but has no account, so the one at 15 is next.
  expect(page.day().next?.account_name).toBe('Afternoon');

  page.ionViewWillLeave();
  await addVisit(3, 'Morning', '08');
  page.ionViewWillEnter();
  await vi.waitFor(() => expect(names()).toEqual(['Morning', null, 'Afternoon']));

  for (const visit of page.SFAQuentaAgenda()!) await page.toQuentaVisitDetail(visit);
  // The nested pattern takes the second route segment of each call. visit-2 is absent because it
  // has no account name.
  expect(router.navigate.mock.calls.map(([[, uuid]]) => uuid)).toEqual(['visit-3', 'visit-1']);
});

test('warehouse users are sent on when their list has come, and only from the home page itself', async () => {
  const { page, router, get } = await setUp(['transfer_order_tarvik_sfa_app']);
  page.ionViewWillEnter();
  // False, not undefined, shows that a load has finished, so the check that nobody was redirected
  // is not made too early.
  await vi.waitFor(() => expect(page.hasSynced()).toBe(false));
  expect(router.navigateByUrl).not.toHaveBeenCalled();
  vi.spyOn(get(SyncService), 'getLatestSyncDateP').mockResolvedValue('2026-01-01 08:00:00');
  get(Events).publish('sync:finished');
  await vi.waitFor(() => expect(router.navigateByUrl).toHaveBeenCalledTimes(1));
  page.ionViewWillLeave();
  get(Events).publish('sync:finished');
  // The page has been left, so both the event and this direct call end at the guard in loadData.
  await page.loadData();
  expect(router.navigateByUrl).toHaveBeenCalledTimes(1);
});

test('"Create Order" tapped right after the start waits for the database', async () => {
  const { page, get } = await setUp();
  const open = vi.spyOn(get(Overlays), 'open').mockResolvedValue(undefined);
  // Resolved by hand, so the test can look at the moment between the tap and the database being
  // ready.
  const opening = Promise.withResolvers<boolean>();
  conductor.hasOpened.mockReturnValue(opening.promise);
  const tapped = page.newOrder();
  await vi.waitFor(() => expect(conductor.hasOpened).toHaveBeenCalled());
  expect(open).not.toHaveBeenCalled();
  opening.resolve(true);
  await tapped;
  expect(open).toHaveBeenCalledOnce();
});
