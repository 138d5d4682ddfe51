import { ModalController } from '@ionic/angular';
import { USER_KEY } from '../../core/signed-in-user';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { TaskService } from '../../services/crm/task.service';
import { createEngine } from '../../testing/engine';
import { UtilityService } from '../feedback/utility.service';
import { NewTaskPage } from './new-task.page';

async function setUp() {
  const dismiss = vi.fn();
  const presentI18nToast = vi.fn();
  const { get, run, openDatabase } = await createEngine({}, [
    { provide: ModalController, useValue: { dismiss } },
    { provide: UtilityService, useValue: { presentI18nToast } },
  ]);
  await openDatabase('ann');
  await get(KeyValueStorage).set(USER_KEY, { username: 'ann', id: 7, fullname: 'Ann', business_area: 'COATINGS' });
  const page = run(() => new NewTaskPage());
  await page.ngOnInit();
  Object.assign(page.task, { taskable_id: 5, taskable_type: 'Account' });
  return { page, dismiss, presentI18nToast, tasks: get(TaskService) };
}

const filled = { subject: 'Bring samples', category_id: 1, priority_id: 2, category_value: 'Sales' };

test('a task is kept with its picked moment in UTC', async () => {
  const { page, dismiss, tasks } = await setUp();
  Object.assign(page.task, filled, { owner_id: 8 });
  page.task.due_datetime_iso = '2026-03-05T14:30:00+07:00';
  await page.createTask();
  expect(await tasks.findLocalP()).toMatchObject([
    { subject: 'Bring samples', due_datetime: '2026-03-05 07:30:00', owner_id: 8, created_by_id: 7, status_id: 350001 },
  ]);
  expect(dismiss.mock.calls[0][0]).toMatchObject({ subject: 'Bring samples', category_value: 'Sales' });
});

test('an unfinished form writes nothing and stays open', async () => {
  const { page, dismiss, presentI18nToast, tasks } = await setUp();
  await page.createTask();
  expect([await tasks.findLocalP(), dismiss.mock.calls]).toEqual([[], []]);
  expect(presentI18nToast).toHaveBeenCalledWith('tasks.message.info.validate', 'danger');
});
