import dayjs from 'dayjs';
import { formatUtc } from '../../core/dates';
import { User } from '../../data/entities/accounts';
import { VisitPlan, VisitPlanApprovalStatus } from '../../data/entities/visits';
import { openScreen, rowsOf } from '../../testing/screen';
import { FilterTodoListComponent } from './filter-todo-list.modal';
import { TodoListPage } from './todo-list.page';

const { DRAFT, IN_APPROVAL, APPROVED, REJECTED } = VisitPlanApprovalStatus;
const ago = (days: number) => formatUtc(dayjs().subtract(days, 'day'));

const open = (...permissions: string[]) =>
  openScreen(TodoListPage, {
    edition: 'crm',
    permissions,
    rows: [
      rowsOf(User, { uuid: 'u8', id: 8, fullname: 'Joris', manager_id: 7 }),
      rowsOf(
        VisitPlan,
        ...[
          { name: 'New', approval_status_id: DRAFT, updated_at: ago(0) },
          { name: 'Older', approval_status_id: DRAFT, updated_at: ago(9), owner_id: 8 },
          { name: 'Asked', approval_status_id: IN_APPROVAL, updated_at: ago(1), owner_id: 8 },
          { name: 'Own', approval_status_id: IN_APPROVAL, updated_at: ago(2) },
          { name: 'Good', approval_status_id: APPROVED, updated_at: ago(3) },
          { name: 'Bad', approval_status_id: REJECTED, updated_at: ago(400) },
        ].map(plan => ({ uuid: plan.name, owner_id: 7, ...plan })),
      ),
    ],
  });

const names = (screen: { texts(selector: string): string[] }) => screen.texts('app-plan-row strong').join(' ');

test('a representative has his drafts to finish, the one changed longest ago first', async () => {
  const screen = await open();
  expect(screen.texts('[role=tab]')).toEqual(['My Application', 'To Do Items', 'Completed Items']);
  expect(names(screen)).toBe('Older New');
  await screen.tap('Completed Items');
  expect(names(screen)).toBe('Good');
  await screen.tap('Good');
  expect(screen.visited).toEqual(['/sfa/visit-planning/visit-plan-detail/Good']);
});

test('a plan that arrives the day after the list was opened is in it', async () => {
  const screen = await open();
  await screen.store(VisitPlan, { uuid: 'Next', name: 'Next', approval_status_id: DRAFT, updated_at: ago(-1) });
  await screen.enter();
  expect(names(screen)).toContain('Next');
});

test('an approver has the plans that wait, and looks at those of one of his people', async () => {
  const screen = await open('visit_plan_approval_brisco_app');
  expect([names(screen), screen.texts('[role=tab]').length]).toEqual(['Own Asked', 2]);
  await screen.tap('Filters (1)');
  const { component, inputs } = screen.overlay();
  expect(component).toBe(FilterTodoListComponent);
  await screen.overlay().dismiss({ ...inputs, users: [8] });
  await screen.settle();
  expect(names(screen)).toBe('Asked');
});
