import { Injectable, inject } from '@angular/core';
import { readUserName, userKey } from '../../../core/signed-in-user';
import { HttpFailure, NO_ANSWER, TIMED_OUT } from '../../../platform/http-client';
import { KeyValueStorage } from '../../../platform/key-value-storage';

interface Order {
  id: string;
  /** Documents of the same title that there were before, if that could be read. */
  known: string[] | null;
  at: number;
}

/** Seconds that a document may take. */
export const DOCUMENT_LIMIT = 120;
/** Milliseconds between two looks for a document whose answer nobody waits for any more. */
const INTERVAL = 2000;

const isUnanswered = (error: unknown) => error instanceof HttpFailure && [NO_ANSWER, TIMED_OUT].includes(error.status);

/**
 * Sees to it that one order gives one document. Making it takes a minute or more: the connection can be lost meanwhile,
 * or the app end and its job begin anew.
 */
@Injectable({ providedIn: 'root' })
export class OrderedDocument {
  private readonly storage = inject(KeyValueStorage);

  /** The answer to `order`, or null when the document turned out to be there without one. */
  async make<T>(id: string, find: () => Promise<string[]>, order: () => Promise<T>): Promise<T | null> {
    const key = userKey(await readUserName(this.storage), 'report.ordered.tmp');
    const before = await this.storage.get<Order>(key);
    try {
      if (before?.id === id && (await this.arrives(before, find, before.at + DOCUMENT_LIMIT * 1000))) return null;
      const asked = { id, known: await find().catch(() => null), at: Date.now() };
      await this.storage.set(key, asked);
      return await this.orderOnce(asked, find, order);
    } finally {
      await this.storage.remove(key);
    }
  }

  private async orderOnce<T>(asked: Order, find: () => Promise<string[]>, order: () => Promise<T>): Promise<T | null> {
    try {
      return await order();
    } catch (error) {
      if (isUnanswered(error) && (await this.arrives(asked, find).catch(() => false))) return null;
      throw error;
    }
  }

  private async arrives({ known }: Order, find: () => Promise<string[]>, until = 0): Promise<boolean> {
    while (known) {
      if ((await find()).some(uuid => !known.includes(uuid))) return true;
      if (Date.now() > until) return false;
      await new Promise(resolve => setTimeout(resolve, INTERVAL));
    }
    return false;
  }
}
