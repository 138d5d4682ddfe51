import { Injectable } from '@angular/core';
import { Account } from '../../data/entities/accounts';
import { Task, TaskStatus } from '../../data/entities/tasks';
import { Visit } from '../../data/entities/visits';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, changedSince, equal, isIn } from '../../sync/remote-queries';
import type { Row } from '../../sync/remote-resource';
import { liveValues } from '../live-values';

const ACCOUNT = 'TarvikPackages\\CrmModel\\Models\\Account';
const VISIT = 'TarvikPackages\\CrmModel\\Models\\Visit';

type Taskable = Pick<Task, 'taskable_id' | 'taskable_type'>;

/** To-dos about an account or a visit. */
@Injectable({ providedIn: 'root' })
export class TaskService extends RemoteModelService<Task> {
  readonly modelType = Task;
  readonly tableAlias = 'task';
  readonly modelApiPath = 'tasks';
  override readonly modelStorageKey = 'tasks';
  override readonly apiIncludes = ['taskables'];

  override async getRemoteDataP(since: string): Promise<Row[]> {
    return [...(await this.getRemoteDataByAccounts(since)), ...(await this.getRemoteDataByVisits(since))];
  }

  async getRemoteDataByAccounts(since: string): Promise<Row[]> {
    return this.findOpenTasks(ACCOUNT, await liveValues(this.databaseService, Account, 'id'), since);
  }

  async getRemoteDataByVisits(since: string): Promise<Row[]> {
    return this.findOpenTasks(VISIT, await liveValues(this.databaseService, Visit, 'id'), since);
  }

  validate({ owner_id, subject, category_id, priority_id, due_datetime }: Partial<Task>): boolean {
    return [owner_id, subject, category_id, priority_id, due_datetime].every(value => (value ?? null) !== null);
  }

  private async findOpenTasks(type: string, ids: number[], since: string): Promise<Row[]> {
    const rows = await this.findRemoteP({
      include: this.apiIncludes,
      query: all(
        isIn('taskables.taskable_id', 'integer', ids),
        equal('taskables.taskable_type', 'string', type),
        isIn('status_id', 'integer', [TaskStatus.PLANNED, TaskStatus.IN_PROGRESS]),
        changedSince(since),
      ),
    });
    return rows.map(row => {
      const [link] = (row['taskables'] as { data?: Taskable[] } | undefined)?.data ?? [];
      return link ? { ...row, taskable_id: link.taskable_id, taskable_type: link.taskable_type } : row;
    });
  }
}
