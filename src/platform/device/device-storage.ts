import { Injectable } from '@angular/core';
import { BrowserStorage, isSecret } from '../browser-storage';

const load = () => import('@aparajita/capacitor-secure-storage');

/** On a device the token lies in Keychain or Keystore, out of reach of a copy of the app's files. */
@Injectable()
export class DeviceStorage extends BrowserStorage {
  override async get<T>(key: string): Promise<T | null> {
    if (!isSecret(key)) return super.get(key);
    // An entry that the system can no longer read counts as absent: the user signs in again.
    return (await load()).SecureStorage.get(key, false).catch(() => null) as Promise<T | null>;
  }

  override async set<T>(key: string, value: T): Promise<T> {
    if (!isSecret(key)) return super.set(key, value);
    await (await load()).SecureStorage.set(key, value as Record<string, unknown>, false);
    return value;
  }

  override async remove(key: string): Promise<void> {
    if (isSecret(key)) await (await load()).SecureStorage.remove(key);
    else await super.remove(key);
  }
}
