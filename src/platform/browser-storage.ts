import { Injectable } from '@angular/core';
import { createStore, del, get, keys, set, type UseStore } from 'idb-keyval';
import { KeyValueStorage } from './key-value-storage';

interface Encrypted {
  iv: Uint8Array<ArrayBuffer>;
  data: ArrayBuffer;
}

const SECRET = 'secret';

/** What is said about a connection that the system has closed. */
const CLOSED = ['InvalidStateError', 'UnknownError'];

/** iPhones close the connection of an app in the background, and do not always tell: a new one takes its place. */
function openStore(name: string): UseStore {
  let store = createStore(name, 'entries');
  return (mode, work) =>
    store(mode, work).catch(error => {
      if (!CLOSED.includes(error?.name)) throw error;
      store = createStore(name, 'entries');
      return store(mode, work);
    });
}

/** Entries that are worth stealing. */
export const isSecret = (key: string): boolean => key === 'authentication.token';

/**
 * IndexedDB. The token is encrypted with a key that the browser never hands out, yet stores beside it: whoever copies
 * the whole profile can use both. A browser offers nothing better.
 */
@Injectable()
export class BrowserStorage extends KeyValueStorage {
  private readonly store = openStore('localstorage');
  private readonly secrets = openStore('localstorage-secrets');
  private secret?: Promise<CryptoKey>;
  /** As stored. While a page is drawn the browser takes frames to answer, and every page asks who is signed in. */
  private readonly known = new Map<string, unknown>();

  async get<T>(key: string): Promise<T | null> {
    if (!this.known.has(key)) {
      const stored = await get(key, this.store);
      // Something newer may have been stored meanwhile.
      if (!this.known.has(key)) this.known.set(key, stored);
    }
    const value = this.known.get(key);
    if (isSecret(key)) return value ? this.decrypt<T>(value as Encrypted) : null;
    return structuredClone((value as T | undefined) ?? null);
  }

  async set<T>(key: string, value: T): Promise<T> {
    const stored = isSecret(key) ? await this.encrypt(value) : structuredClone(value);
    await set(key, stored, this.store);
    this.known.set(key, stored);
    return value;
  }

  async remove(key: string): Promise<void> {
    await del(key, this.store);
    this.known.set(key, undefined);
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
