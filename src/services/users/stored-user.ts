import { USER_KEY } from '../../core/signed-in-user';
import { User } from '../../data/entities/accounts';
import { toEntity } from '../../data/entity-copy';
import type { KeyValueStorage } from '../../platform/key-value-storage';

export async function readStoredUser(storage: KeyValueStorage): Promise<User | null> {
  const stored = await storage.get<object>(USER_KEY);
  return stored && toEntity(User, stored);
}
