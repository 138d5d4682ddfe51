import dayjs from 'dayjs';
import { DATE_FORMAT } from '../../core/dates';
import { User } from '../../data/entities/accounts';
import { CalendarEvent, Visit, VisitPlan, VisitPlanApprovalStatus } from '../../data/entities/visits';
import { openScreen, rowsOf } from '../../testing/screen';
import { SfaNewVisitPlanPopover } from './sfa-new-visit-plan.popover';
import { SfaVisitPlanningFilterComponent } from './sfa-visit-planning-filter.modal';
import { SfaVisitPlanningPage } from './sfa-visit-planning.page';

const { DRAFT, IN_APPROVAL, APPROVED } = VisitPlanApprovalStatus;
const inDays = (days: number) => dayjs().add(days, 'day').format(DATE_FORMAT);

const open = (permission: string, ...more: { name: string }[]) =>
  openScreen(SfaVisitPlanningPage, {
    edition: 'crm',
    permissions: [permission],
    rows: [
      rowsOf(User, { uuid: 'u8', id: 8, fullname: 'Joris' }),
      rowsOf(
        VisitPlan,
        ...[
          { name: 'North', approval_status_id: DRAFT, end_date: inDays(0), start_date: inDays(-3) },
          { name: 'South', approval_status_id: DRAFT, request_approval: 1, end_date: inDays(9), start_date: inDays(2) },
          { name: 'City', approval_status_id: APPROVED, end_date: inDays(30), start_date: inDays(1) },
          { name: 'Past', approval_status_id: APPROVED, end_date: inDays(-1), start_date: inDays(-9) },
          { name: 'Asked', approval_status_id: IN_APPROVAL, end_date: inDays(3), start_date: inDays(3) },
          ...more,
        ].map((plan, at) => ({ uuid: plan.name, id: at + 1, owner_id: 8, synced_at: '2024-01-01 00:00:00', ...plan })),
      ),
      rowsOf(Visit, { uuid: 'v', visit_plan_uuid: 'North', synced_at: null }),
      rowsOf(CalendarEvent, { uuid: 'e', eventable_uuid: 'v', synced_at: null }),
    ],
  });

const names = (screen: { texts(selector: string): string[] }) => screen.texts('app-plan-row strong').join(' ');

test('a representative sorts, filters and deletes his plans', async () => {
  const screen = await open('visit_planning_brisco_app');
  expect(names(screen)).toBe('Asked City North South');
  await screen.tap('Sort By');
  await screen.overlay().press('OK', 'Start date (first - last)');
  await screen.settle();
  expect(names(screen)).toBe('North City South Asked');

  await screen.tap('Filters (2)');
  expect(screen.overlay()).toMatchObject({ component: SfaVisitPlanningFilterComponent });
  await screen.overlay().dismiss({ status: [APPROVED], endsAfter: null, endsBefore: null });
  await screen.settle();
  expect(names(screen)).toBe('Past City');
  await screen.tap('Filters (1)');
  await screen.overlay().dismiss({ status: [], endsAfter: null, endsBefore: null });
  await screen.settle();

  // Only a draft that nobody was asked to approve can go.
  expect(screen.texts('ion-button[color="danger"]')).toHaveLength(1);
  await screen.tap('Delete: North');
  await screen.overlay().press('OK');
  await screen.settle();
  expect(names(screen)).toBe('Past City South Asked');
  expect(await screen.read(VisitPlan, { uuid: 'North' })).toMatchObject([{ deleted_at: expect.any(String) }]);
  expect([await screen.read(Visit), await screen.read(CalendarEvent)]).toEqual([[], []]);
});

test('who approves sees whose plans they are, but no drafts other than his own', async () => {
  const own = { name: 'Own', approval_status_id: DRAFT, end_date: inDays(4), owner_id: 7 };
  const screen = await open('visit_plan_approval_brisco_app', own);
  expect(names(screen)).toBe('Asked City Own');
  expect(screen.text()).toContain('Joris');
  expect(screen.text()).not.toContain('New Visit Plan');
  await screen.tap('City');
  expect(screen.visited).toEqual(['/sfa/visit-planning/visit-plan-detail/City']);
});

test('a new plan is a draft of the user, and opens', async () => {
  const screen = await openScreen(SfaNewVisitPlanPopover, { edition: 'crm' });
  await screen.fill('Plan name', 'March');
  await screen.fill('End date', inDays(2));
  expect(screen.page.canCreate()).toBe(false);
  await screen.fill('Start date', inDays(4));
  await screen.tap('OK');
  const [plan] = await screen.read(VisitPlan);
  expect(plan).toMatchObject({ name: 'March', approval_status_id: DRAFT, owner_id: 7, request_approval: 0 });
  expect([plan.start_date, plan.end_date]).toEqual([inDays(4), inDays(4)]);
  expect(screen.visited).toEqual([`/sfa/visit-planning/visit-plan-detail/${plan.uuid}`]);
});

test('who neither plans nor approves sees no plans', async () => {
  const screen = await open('read_tasks');
  expect(names(screen)).toBe('');
});
