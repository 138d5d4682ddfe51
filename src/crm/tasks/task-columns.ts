import dayjs from 'dayjs';
import type { Task } from '../../data/entities/tasks';
import type { ListColumn } from '../../ui/list/list-source';

export type ListedTask = Task & Partial<Record<'owner_fullname' | 'category_i18n_key' | 'status_i18n_key', string>>;

/** Day before month, in UTC, as the web CRM lists them. */
export const listedTime = (time?: string | null): string => (time ? dayjs(time).format('YYYY-DD-MM HH:mm') : 'N/A');

/** How the tasks of an account or a visit are listed. */
export const taskColumns: ListColumn<ListedTask>[] = [
  { title: 'tasks.form.subject', value: 'subject', width: 2 },
  { title: 'tasks.form.dueDate', value: ({ due_datetime }) => listedTime(due_datetime) },
  { title: 'tasks.form.owner', value: 'owner_fullname' },
  { title: 'tasks.form.category', value: 'category_i18n_key', isKey: true },
  { title: 'tasks.form.status', value: 'status_i18n_key', isKey: true },
];
