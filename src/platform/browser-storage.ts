import { Injectable } from '@angular/core';
import { createStore, del, get, keys, set } from 'idb-keyval';
import { KeyValueStorage } from './key-value-storage';

interface Encrypted {
  iv: Uint8Array<ArrayBuffer>;
  data: ArrayBuffer;
}

const SECRET = 'secret';

/** Entries that are worth stealing. */
export const isSecret = (key: string): boolean => key === 'authentication.token';

/**
 * IndexedDB. The token is encrypted with a key that the browser never hands out, yet stores beside it: whoever copies
 * the whole profile can use both. A browser offers nothing better.
 */
@Injectable()
export class BrowserStorage extends KeyValueStorage {
  private readonly store = createStore('localstorage', 'entries');
  private readonly secrets = createStore('localstorage-secrets', 'entries');
  private secret?: Promise<CryptoKey>;

  async get<T>(key: string): Promise<T | null> {
    if (!isSecret(key)) return (await get(key, this.store)) ?? null;
    const value = await get<Encrypted>(key, this.store);
    return value ? this.decrypt<T>(value) : null;
  }

  async set<T>(key: string, value: T): Promise<T> {
    await set(key, isSecret(key) ? await this.encrypt(value) : value, this.store);
    return value;
  }

  remove(key: string): Promise<void> {
    return del(key, this.store);
  }

  keys(): Promise<string[]> {
    return keys<string>(this.store);
  }

  private async encrypt(value: unknown): Promise<Encrypted> {
    const iv = crypto.getRandomValues(new Uint8Array(12));
    const text = new TextEncoder().encode(JSON.stringify(value));
    return { iv, data: await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, await this.getSecret(), text) };
  }

  /** An entry whose key was lost counts as absent: the user signs in again. */
  private async decrypt<T>({ iv, data }: Encrypted): Promise<T | null> {
    try {
      const text = await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, await this.getSecret(), data);
      return JSON.parse(new TextDecoder().decode(text));
    } catch {
      return null;
    }
  }

  private getSecret(): Promise<CryptoKey> {
    return (this.secret ??= this.readSecret());
  }

  private async readSecret(): Promise<CryptoKey> {
    const stored = await get<CryptoKey>(SECRET, this.secrets);
    if (stored) return stored;
    const made = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt']);
    await set(SECRET, made, this.secrets);
    return made;
  }
}
