import { USER_KEY } from '../../core/signed-in-user';
import type { User } from '../../data/entities/accounts';
import type { KeyValueStorage } from '../../platform/key-value-storage';

/** The class of the user comes with the data layer, which the sign-in screen does without. */
export async function readStoredUser(storage: KeyValueStorage): Promise<User | null> {
  const stored = await storage.get<object>(USER_KEY);
  if (!stored) return null;
  const [{ User: UserClass }, { toEntity }] = await Promise.all([
    import('../../data/entities/accounts'),
    import('../../data/entity-copy'),
  ]);
  return toEntity(UserClass, stored);
}
