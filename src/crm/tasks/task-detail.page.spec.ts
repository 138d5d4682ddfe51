import { throwError } from 'rxjs';
import { Events } from '../../core/events';
import { Account } from '../../data/entities/accounts';
import { StandardListItem } from '../../data/entities/system';
import { Task, TaskStatus } from '../../data/entities/tasks';
import { ModelClassName } from '../../services/common/model-classes';
import { TaskService } from '../../services/crm/task.service';
import { openScreen, rowsOf } from '../../testing/screen';
import { TaskDetailPage } from './task-detail.page';

const samples: Partial<Task> = {
  ...{ uuid: 't1', id: 31, subject: 'Bring samples', taskable_id: 5, taskable_type: ModelClassName.ACCOUNT },
  ...{
    owner_id: 7,
    category_id: 1,
    priority_id: 1,
    due_datetime: '2024-03-05 14:30:00',
    status_id: TaskStatus.PLANNED,
  },
};

const statuses = Object.entries({ Planned: 350001, 'In progress': 350002, Completed: 350003 });

const open = (changes: Partial<Task> = {}) =>
  openScreen(TaskDetailPage, {
    edition: 'crm',
    queryParams: { task: JSON.stringify({ uuid: 't1', id: 31 }) },
    rows: [
      rowsOf(Task, { ...samples, ...changes }),
      rowsOf(Account, { uuid: 'a5', id: 5, name: 'Verf & Co' }),
      rowsOf(StandardListItem, ...statuses.map(([value, id]) => ({ uuid: value, id, value }))),
    ],
  });

test('a task is started and finished with notes; closing the question leaves it open', async () => {
  const screen = await open({ notes: 'Ring twice' });
  expect(screen.text()).toContain('Bring samples (000000031)');
  expect(screen.text()).toContain('Verf & Co');
  await screen.tap('Start Task');
  expect(screen.text()).toContain('In progress');
  await screen.tap('Finish Task');
  await screen.overlay().dismiss();
  await screen.settle();
  expect(await screen.read(Task)).toMatchObject([{ status_id: TaskStatus.IN_PROGRESS }]);
  await screen.get(TaskService).updateLocal('t1', { description: 'Red ones' });
  await screen.tap('Finish Task');
  await screen.overlay().dismiss({ notes: 'All there' });
  await screen.settle();
  expect(screen.text()).toContain('All there');
  expect(await screen.read(Task)).toMatchObject([
    {
      status_id: TaskStatus.COMPLETED,
      notes: 'Ring twice\nAll there',
      description: 'Red ones',
      subject: 'Bring samples',
    },
  ]);
});

test('an edit is saved; the time stays when it was not touched', async () => {
  const screen = await open({ due_datetime: null });
  await screen.tap('Edit');
  await screen.fill('Subject', 'Bring colour cards');
  await screen.tap('Save');
  expect(screen.toasts).toEqual([expect.stringContaining('fields are required')]);
  await screen.fill('Due date and time', '2026-03-05T14:30:00');
  await screen.tap('Save');
  expect(screen.toasts).toHaveLength(2);
  expect(await screen.read(Task)).toMatchObject([{ subject: 'Bring colour cards', due_datetime: '2026-03-05 14:30' }]);
});

test('notes can be emptied', async () => {
  const screen = await open({ notes: 'Call first' });
  await screen.tap('Edit');
  await screen.fill('Notes', '');
  expect(screen.field('Notes')).toBeTruthy();
  await screen.tap('Save');
  expect(await screen.read(Task)).toMatchObject([{ notes: '' }]);
});

test('a task that cannot be finished says so and keeps the notes for another try', async () => {
  const screen = await open({ status_id: TaskStatus.IN_PROGRESS });
  vi.spyOn(screen.get(TaskService), 'finishTask').mockReturnValueOnce(throwError(() => new Error('disk full')));
  await screen.tap('Finish Task');
  await screen.overlay().dismiss({ notes: 'All there' });
  await screen.settle();
  expect(screen.toasts).toEqual([expect.stringContaining('Something went wrong')]);
  await screen.tap('Finish Task');
  await screen.overlay().dismiss({ notes: '' });
  await screen.settle();
  expect(await screen.read(Task)).toMatchObject([{ status_id: TaskStatus.COMPLETED, notes: 'All there' }]);
});

test('a status that a sync brings shows while the task is edited, and a step from the old one writes nothing', async () => {
  const screen = await open();
  const service = screen.get(TaskService);
  await screen.tap('Edit');
  await screen.fill('Subject', 'Bring colour cards');
  await service.updateLocal('t1', { status_id: TaskStatus.IN_PROGRESS });
  await screen.tap('Start Task');
  expect(screen.toasts).toEqual([expect.stringContaining('changed in the meantime')]);
  expect(await screen.read(Task)).toMatchObject([{ subject: 'Bring samples', start_datetime: null }]);
  await service.updateLocal('t1', { status_id: TaskStatus.COMPLETED });
  screen.get(Events).publish('view:update');
  await screen.settle();
  expect(screen.text()).not.toContain('Finish Task');
  await screen.tap('Save');
  expect(await screen.read(Task)).toMatchObject([{ subject: 'Bring colour cards', status_id: TaskStatus.COMPLETED }]);
});

test('a status that was chosen by hand does not replace the one that a colleague has set', async () => {
  const screen = await open();
  await screen.tap('Edit');
  await screen.tap('Status');
  await screen.overlay().dismiss({ id: TaskStatus.IN_PROGRESS, value: 'In progress' });
  await screen.settle();
  await screen.get(TaskService).updateLocal('t1', { status_id: TaskStatus.COMPLETED });
  await screen.tap('Save');
  expect(screen.toasts).toEqual([expect.stringContaining('changed in the meantime')]);
  expect(screen.text()).toContain('Completed');
  expect(await screen.read(Task)).toMatchObject([{ status_id: TaskStatus.COMPLETED }]);
});

test('notes for a task that a colleague has finished meanwhile stay beside his, to be saved', async () => {
  const screen = await open({ status_id: TaskStatus.IN_PROGRESS });
  await screen.tap('Finish Task');
  await screen.get(TaskService).updateLocal('t1', { status_id: TaskStatus.COMPLETED, notes: 'Done' });
  await screen.overlay().dismiss({ notes: 'All there' });
  await screen.settle();
  await screen.enter();
  await screen.tap('Save');
  expect(await screen.read(Task)).toMatchObject([{ notes: 'Done\nAll there', completion_datetime: null }]);
});

test('notes bring back a task that was deleted meanwhile', async () => {
  const screen = await open({ status_id: TaskStatus.IN_PROGRESS });
  await screen.tap('Finish Task');
  await screen.get(TaskService).updateLocal('t1', { deleted_at: '2026-03-02 08:00:00' });
  await screen.overlay().dismiss({ notes: 'All there' });
  await screen.settle();
  expect(await screen.read(Task)).toMatchObject([
    { notes: 'All there', status_id: TaskStatus.COMPLETED, deleted_at: null },
  ]);
});

test.each([
  ['hidden', (service: TaskService) => service.updateLocal('t1', { deleted_at: '2026-03-02 08:00:00' })],
  ['removed', (service: TaskService) => service.deleteLocalP({ uuid: 't1' })],
])('a task that a sync has %s is not started any more', async (_, remove) => {
  const screen = await open();
  await remove(screen.get(TaskService));
  await screen.tap('Start Task');
  expect(await screen.read(Task, { status_id: TaskStatus.IN_PROGRESS })).toEqual([]);
  expect(screen.text()).toContain('not on the device');
});
