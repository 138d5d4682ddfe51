/*
 * Adds tasks to customer accounts and to visits, with states, dates and completion that agree with
 * each other. One inner function draws and stores a task for a given record; the loops at the end
 * only choose the records. Visits have to be in the world before this runs.
 */
import type { Customer } from './accounts.ts';
import { itemIds } from './std-lists.ts';
import { CANCELED, COMPLETED, IN_PROGRESS, PLANNED } from './visits.ts';
import { DAY, HOUR, modelType, stamp, type Stored, type World } from './world.ts';

const subjects = [
  'Send the new colour cards',
  'Call about the overdue invoice',
  'Prepare an offer for facade paint',
  'Bring samples of the wood stain',
  'Plan a product training',
  'Check the claim about colour difference',
  'Order a new display',
  'Introduce the new sales assistant',
];

export function addTasks(world: World, customers: Customer[], showcase: Customer): void {
  const random = world.random('tasks');
  const visits = world
    .rows('visits')
    .filter(visit => visit['status_id'] === PLANNED || visit['status_id'] === COMPLETED);
  const add = (model: string, record: Stored) => {
    // The weights add up to 100 and so read as percentages: half of the tasks are planned.
    const status_id = random.weighted([
      [50, PLANNED],
      [15, IN_PROGRESS],
      [30, COMPLETED],
      [5, CANCELED],
    ]);
    const created = world.atWork(random.int(2, 45), random);
    // Whatever is not planned counts as started a day after creation, canceled tasks included,
    // which therefore show 50 percent.
    const started = status_id === PLANNED ? null : stamp(created + DAY);
    const done = status_id === COMPLETED;
    // Completed tasks are due up to 20 days back, open ones from 3 days back to 25 ahead, so a few
    // are overdue.
    world.add('tasks', {
      parent_id: null,
      taskable_id: record.id,
      taskable_type: modelType(model),
      subject: random.pick(subjects),
      description: '',
      notes: '',
      start_datetime: started,
      due_datetime: stamp(world.day(done ? -random.int(0, 20) : random.int(-3, 25)).getTime() + 15 * HOUR),
      completion_datetime: done ? stamp(created + 1.5 * DAY) : null,
      completion_percentage: done ? 100 : started ? 50 : 0,
      status_id,
      category_id: random.pick(itemIds('SelectionTasksCategory')),
      priority_id: random.pick(itemIds('SelectionTasksPriority')),
      project_id: 0,
      account_id: 0,
      activity_type_id: random.pick(itemIds('SelectionTaskActivityType')),
      activity_reason_id: random.pick(itemIds('SelectionTaskActivityReason')),
      duration_id: random.pick(itemIds('SelectionTaskDuration')),
      owner_id: record.owner_id,
      created_at: stamp(created),
    });
  };
  // The showcase account gets five tasks of its own and may be drawn again in the sample that
  // follows.
  for (let count = 0; count < 5; count++) add('Account', showcase.account);
  for (const { account } of random.sample(customers, 90)) add('Account', account);
  for (const visit of random.sample(visits, 40)) add('Visit', visit);
}
