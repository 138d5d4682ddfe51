import { SyncService } from '../../background/sync.service';
import { Account, AccountStatus, OcfAccountType3 } from '../../data/entities/accounts';
import { VisitPlanTemplate } from '../../data/entities/visits';
import { openScreen, rowsOf } from '../../testing/screen';
import { TemplateDetailPage } from './template-detail.page';
import { TemplateListPage } from './template-list.page';

const aTemplate = (name: string, ...days: [weekday: number, account_ids: number[]][]) => ({
  ...{ uuid: name, name, synced_at: '2024-01-01 08:00:00' },
  details: JSON.stringify(
    [1, 2, 3, 4, 5, 6, 7].map(weekday => ({
      weekday,
      account_ids: days.find(([day]) => day === weekday)?.[1] ?? [],
    })),
  ),
});

const templates = rowsOf(
  VisitPlanTemplate,
  aTemplate('South', [1, [1, 2]], [5, [2]]),
  aTemplate('North', [4, [5, 1, 9]]),
);
const stores = rowsOf(
  Account,
  ...['Alpha', 'Beta'].map((name, at) => ({
    ...{ uuid: name, id: at + 1, name, status_id: AccountStatus.ACTIVE },
    ocf_account_type_3_id: OcfAccountType3.SSO,
  })),
);

test('templates are filtered by weekday and deleted', async () => {
  const permissions = ['visit_planning_brisco_app'];
  const screen = await openScreen(TemplateListPage, { edition: 'crm', permissions, rows: [templates] });
  const rows = () => screen.texts('app-template-row');
  expect(rows()).toEqual(['North Days Thu Stores 3', 'South Days Mon Fri Stores 2']);
  await screen.tap('Filters (0)');
  await screen.overlay().dismiss({ filterDays: [2, 5] });
  await screen.settle();
  expect(rows()).toHaveLength(1);
  await screen.tap('Delete: South');
  await screen.overlay().press('OK');
  await screen.settle();
  expect(rows()).toEqual([]);
  expect(await screen.read(VisitPlanTemplate, { uuid: 'South' })).toMatchObject([{ deleted_at: expect.any(String) }]);
  await screen.tap('New template');
  expect(screen.visited).toEqual(['/sfa/template-list/template-detail']);
});

const open = (uuid?: string) =>
  openScreen(TemplateDetailPage, { edition: 'crm', params: uuid ? { uuid } : {}, rows: [templates, stores] });

test('a new template is stored when it is left with a name and a store, and asks before it is given up', async () => {
  const screen = await open();
  await screen.fill('Template Name', 'City');
  const leaving = screen.page.canLeavePage();
  await screen.settle();
  expect(screen.overlay().text).toContain('Are you sure you want to leave this page?');
  await screen.overlay().press('No');
  expect(await leaving).toBe(false);
  await screen.tap('Sun');
  await screen.tap('Add stores');
  await screen.overlay().dismiss([{ id: 2, name: 'Beta' }]);
  await screen.settle();
  expect(await screen.page.canLeavePage()).toBe(true);
  const [stored] = await screen.read(VisitPlanTemplate, { name: 'City' });
  expect([stored.working_days, stored.weekdays.length]).toEqual([[7], 7]);
});

test('a store is added to a weekday that the template does not name', async () => {
  const details = '[{"weekday":3,"account_ids":["1"]}]';
  const screen = await openScreen(TemplateDetailPage, {
    ...{ edition: 'crm', params: { uuid: 'Odd' } },
    rows: [rowsOf(VisitPlanTemplate, { uuid: 'Odd', name: 'Odd', details }), stores],
  });
  await screen.tap('Add stores');
  await screen.overlay().dismiss([{ id: 2, name: 'Beta' }]);
  await screen.settle();
  await screen.page.canLeavePage();
  const [{ weekdays }] = await screen.read(VisitPlanTemplate);
  expect(weekdays).toEqual([
    { weekday: 1, account_ids: [2] },
    { weekday: 3, account_ids: [1] },
  ]);
});

test('stores that are gone come first; what was changed when a sync begins is stored all the same', async () => {
  const screen = await open('North');
  await screen.tap('Thu');
  expect(screen.texts('app-store-row').map(text => text.split(' ')[0])).toEqual(['Invalid', 'Invalid', 'Alpha']);
  screen.page.deleteStore(screen.page.stores()![0]);
  vi.spyOn(screen.get(SyncService), 'isDbWritingEventsBlocked').mockReturnValue(true);
  await screen.page.canLeavePage();
  expect((await screen.read(VisitPlanTemplate, { uuid: 'North' }))[0].weekdays[3].account_ids).toEqual([5, 1]);
});

test('a new template is stored once when the app goes to the background, with the stores that were just being read', async () => {
  const screen = await open();
  await screen.fill('Template Name', 'City');
  await screen.tap('Add stores');
  await screen.overlay().dismiss([{ id: 2, name: 'Beta' }]);
  screen.page.selectWeekday(2);
  screen.page.selectWeekday(1);
  const adding = screen.page.addStore();
  await screen.settle();
  await screen.overlay().dismiss([{ id: 1, name: 'Alpha' }]);
  await adding;
  for (const _ of 'io') document.dispatchEvent(new Event('visibilitychange'));
  await screen.page.canLeavePage();
  const stored = await screen.read(VisitPlanTemplate, { name: 'City' });
  expect(stored.map(({ weekdays }) => weekdays[0].account_ids)).toEqual([[2, 1]]);
});
