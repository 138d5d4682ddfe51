import type { Account } from '../../data/entities/accounts';
import type { ShownStore } from '../store-row/store-row.component';

export type TemplateStore = ShownStore & { id: number | null };

/** The stores in the order of the ids. Those that are not on the device come first, so that they are seen and removed. */
export function inOrderOf(ids: number[], found: Account[]): TemplateStore[] {
  const byId = new Map(found.map(store => [store.id, store]));
  const missing = ids.filter(id => !byId.has(id)).map(id => ({ id, account_id: id, account_uuid: null }));
  return [...missing.reverse(), ...ids.flatMap(id => byId.get(id) ?? [])];
}
