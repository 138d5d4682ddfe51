import { Injectable } from '@angular/core';

/** Small entries that live beside the database: who is signed in, sync dates, preferences. */
export abstract class KeyValueStorage {
  abstract get<T>(key: string): Promise<T | null>;
  abstract set<T>(key: string, value: T): Promise<T>;
  abstract remove(key: string): Promise<void>;
  abstract keys(): Promise<string[]>;
}

/** For tests; copies on both ways, as the real one does. */
@Injectable()
export class MemoryStorage extends KeyValueStorage {
  private readonly entries = new Map<string, unknown>();

  async get<T>(key: string): Promise<T | null> {
    return structuredClone((this.entries.get(key) ?? null) as T | null);
  }

  async set<T>(key: string, value: T): Promise<T> {
    this.entries.set(key, structuredClone(value));
    return value;
  }

  async remove(key: string): Promise<void> {
    this.entries.delete(key);
  }

  async keys(): Promise<string[]> {
    return [...this.entries.keys()];
  }
}
