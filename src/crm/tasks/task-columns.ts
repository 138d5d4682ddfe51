import { shownTime } from '../../core/dates';
import type { Task } from '../../data/entities/tasks';
import type { ListColumn } from '../../ui/list/list-source';

export type ListedTask = Task & Partial<Record<'owner_fullname' | 'category_i18n_key' | 'status_i18n_key', string>>;

/** How the tasks of an account or a visit are listed. */
export const taskColumns: ListColumn<ListedTask>[] = [
  { title: 'tasks.form.subject', value: 'subject', width: 2 },
  { title: 'tasks.form.dueDate', value: ({ due_datetime }) => due_datetime && shownTime(due_datetime) },
  { title: 'tasks.form.owner', value: 'owner_fullname' },
  { title: 'tasks.form.category', value: 'category_i18n_key', isKey: true },
  { title: 'tasks.form.status', value: 'status_i18n_key', isKey: true },
];
