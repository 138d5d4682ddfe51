/*
 * Runs the new task page for account 5 through a complete form and an empty one, and checks the
 * stored tasks, the answer to the opener and the toasts.
 */
import { Task } from '../../data/entities/tasks';
import { openScreen } from '../../testing/screen';
import { NewTaskPage } from './new-task.page';

const open = () => openScreen(NewTaskPage, { inputs: { account_id: 5 } });

test('a task is kept with what was typed and picked', async () => {
  const screen = await open();
  await screen.fill('Subject', 'Bring samples');
  await screen.tap('Category');
  await screen.overlay().dismiss({ id: 1, value: 'Sales' });
  await screen.settle();
  expect(screen.text()).toContain('Sales');
  await screen.tap('Priority');
  await screen.overlay().dismiss({ id: 2, value: 'High' });
  await screen.fill('Due date and time', '2026-03-05T14:30:00');
  // Two calls at once stand for a double tap: the second has to stop at isBusy, so the list below
  // holds one task.
  await Promise.all([screen.page.createTask(), screen.page.createTask()]);
  expect(await screen.read(Task)).toMatchObject([
    { subject: 'Bring samples', category_id: 1, priority_id: 2, taskable_id: 5, owner_id: 7, created_by_id: 7 },
  ]);
  expect(screen.answers).toMatchObject([{ subject: 'Bring samples', category_value: 'Sales' }]);
});

test('an unfinished form writes nothing and stays open', async () => {
  const screen = await open();
  await screen.tap('Save');
  // A failed validation must neither store a task nor answer the opener.
  expect([await screen.read(Task), screen.answers]).toEqual([[], []]);
  expect(screen.toasts).toHaveLength(1);
});
