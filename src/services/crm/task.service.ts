import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { utcNow } from '../../core/dates';
import { streamOf } from '../../core/streams';
import { environment } from '../../core/environment';
import { Account } from '../../data/entities/accounts';
import { Task, TaskStatus } from '../../data/entities/tasks';
import { Visit } from '../../data/entities/visits';
import type { Writable } from '../../data/local-model.service';
import type { LeftJoinSpec } from '../../data/sql/rule-query';
import { allOf, among, is, live, where } from '../../data/sql/rules';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, equal, isIn, notIn } from '../../sync/remote-queries';
import type { Row } from '../../sync/remote-resource';
import { liveValues } from '../live-values';
import { included } from '../common/included';
import { related, stdList, user } from '../common/joins';
import { ModelClassName } from '../common/model-classes';

const REQUIRED = [
  'owner_id',
  'subject',
  'category_id',
  'priority_id',
  'due_datetime',
] as const satisfies (keyof Task)[];

export const OPEN_TASKS = [TaskStatus.PLANNED, TaskStatus.IN_PROGRESS];

const taskJoins: LeftJoinSpec[] = [
  user('owner', 'owner_id'),
  stdList('category', 'category_id'),
  stdList('status', 'status_id'),
  stdList('priority', 'priority_id'),
  stdList('duration', 'duration_id'),
  user('created_by', 'created_by_id'),
  user('modified_by', 'modified_by_id'),
];

const linkJoins: Record<string, LeftJoinSpec[]> = {
  [ModelClassName.ACCOUNT]: [
    {
      ...related('accounts', 'account_linked', 'taskable_id'),
      onExtraQuery: 'account_linked.deleted_at IS NULL',
    },
  ],
  [ModelClassName.VISIT]: [
    related('visits', 'visit', 'taskable_id'),
    { table: 'calendar_events', alias: 'calendar_event', property: 'eventable_id', joinProperty: 'visit.id' },
  ],
};

const linked = (alias: string, table: string, type: string, columns: string[]): LeftJoinSpec => ({
  ...related(table, alias, 'taskable_id'),
  onExtraQuery: 'task.taskable_type = :type',
  onExtraParams: { type },
  columns,
});

/** What one task is shown with, whatever it is about. */
export const taskDetailJoins: LeftJoinSpec[] = [
  ...taskJoins.map(join => ({ ...join, columns: [join.table === 'users' ? 'fullname' : 'value'] })),
  linked('account_linked', 'accounts', ModelClassName.ACCOUNT, ['name']),
  linked('visit', 'visits', ModelClassName.VISIT, []),
  {
    table: 'calendar_events',
    alias: 'calendar_event',
    property: 'eventable_id',
    joinProperty: 'visit.id',
    columns: ['subject'],
  },
  { ...related('tasks', 'parent_task', 'parent_id'), columns: ['subject'] },
];

/** To-dos about an account or a visit. */
@Injectable({ providedIn: 'root' })
export class TaskService extends RemoteModelService<Task> {
  readonly modelType = Task;
  readonly tableAlias = 'task';
  readonly modelApiPath = 'tasks';
  override readonly modelStorageKey = 'tasks';
  override readonly apiIncludes = ['taskables'];

  override readonly rowParams = { include: this.apiIncludes };
  override readonly stepColumns = ['status_id', 'start_datetime', 'completion_datetime'];

  override async *getRemotePages(since: string): AsyncGenerator<Row[]> {
    yield [...(await this.getRemoteTasks(since)), ...(await this.findEndedElsewhere())];
  }

  async getRemoteTasks(since = environment.synchronisation.initialDate): Promise<Row[]> {
    return [...(await this.getRemoteDataByAccounts(since)), ...(await this.getRemoteDataByVisits(since))];
  }

  async getRemoteDataByAccounts(since: string): Promise<Row[]> {
    return this.findOpenTasks(ModelClassName.ACCOUNT, await liveValues(this.databaseService, Account, 'id'), since);
  }

  async getRemoteDataByVisits(since: string): Promise<Row[]> {
    return this.findOpenTasks(ModelClassName.VISIT, await liveValues(this.databaseService, Visit, 'id'), since);
  }

  override adaptRemoteRows(rows: Row[]): Row[] {
    return this.handleTaskRelatedData(rows);
  }

  /** The server keeps a list of links; a task here has the first of them. */
  handleTaskRelatedData(tasks: Row[]): Row[] {
    return tasks.map(task => {
      const [link] = included<Pick<Task, 'taskable_id' | 'taskable_type'>>(task, 'taskables');
      return link ? { ...task, taskable_id: link.taskable_id, taskable_type: link.taskable_type } : task;
    });
  }

  /** Without a server id a record has no tasks. */
  findLocalTasks(taskable_id: number | null, taskable_type: string): Observable<Task[]> {
    return streamOf(
      this.findLocalWhereP(
        {
          ...allOf(live(), among('taskable_id', [taskable_id]), is('taskable_type', taskable_type)),
          orderBy: { sort: 'due_datetime' },
        },
        [...taskJoins, ...(linkJoins[taskable_type] ?? [])],
      ),
    );
  }

  validate(task: Partial<Task>): boolean {
    return REQUIRED.every(name => (task[name] ?? null) !== null);
  }

  startTask(task: Writable<Task>): Observable<Task> {
    return this.store({ ...task, status_id: TaskStatus.IN_PROGRESS, start_datetime: utcNow() });
  }

  finishTask(task: Writable<Task>): Observable<Task> {
    return this.store({ ...task, status_id: TaskStatus.COMPLETED, completion_datetime: utcNow() });
  }

  private store(task: Writable<Task>): Observable<Task> {
    return streamOf(this.storeAndLog(task));
  }

  /** What somebody else has finished or cancelled is in no list of open tasks, and would stay open here for ever. */
  private async findEndedElsewhere(): Promise<Row[]> {
    const open = await this.findLocalWhereP(allOf(live(), where('id', '!=', null), among('status_id', OPEN_TASKS)));
    if (!open.length) return [];
    const known = isIn(
      'id',
      'integer',
      open.map(({ id }) => id),
    );
    const query = all(known, notIn('status_id', 'integer', OPEN_TASKS));
    return this.handleTaskRelatedData(await this.findRemoteP({ include: this.apiIncludes, query }));
  }

  private async findOpenTasks(type: string, ids: number[], since: string): Promise<Row[]> {
    const tasks: Row[] = [];
    for (const { rules } of await this.changesBelow(
      'taskables.taskable_id',
      'integer',
      ids,
      since,
      `${type}.parents`,
    )) {
      const query = all(
        ...rules,
        equal('taskables.taskable_type', 'string', type),
        isIn('status_id', 'integer', OPEN_TASKS),
      );
      tasks.push(...(await this.findRemoteP({ include: this.apiIncludes, query })));
    }
    return this.handleTaskRelatedData(tasks);
  }
}
