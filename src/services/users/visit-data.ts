import type { KeyValueStorage } from '../../platform/key-value-storage';

const OWNER = 'sales-rep-data.user';

/** They tell which visits of his people a manager has on the device, and name no user. */
export const visitDataEntries = (keys: string[]): string[] => keys.filter(key => /^\d+\.sales-rep-data/.test(key));

/** What another user of the device has fetched is not in the new one's database. */
export async function forgetVisitDataOfOthers(storage: KeyValueStorage, username: string): Promise<void> {
  if ((await storage.get<string>(OWNER)) === username) return;
  for (const key of visitDataEntries(await storage.keys())) await storage.remove(key);
  await storage.set(OWNER, username);
}
