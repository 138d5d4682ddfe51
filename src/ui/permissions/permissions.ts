import { computed, inject, type Signal } from '@angular/core';
import { CurrentUser } from '../../services/users/current-user';

/** What the signed-in user may do: `readonly may = permissions('read_tasks')`, then `may().read_tasks`. */
export function permissions<K extends string>(...keys: K[]): Signal<Record<K, boolean>> {
  const { user } = inject(CurrentUser);
  return computed(() => {
    const held = keys.map(key => [key, !!user()?.hasPermissions([key])]);
    return Object.fromEntries(held) as Record<K, boolean>;
  });
}
