import { Injectable, inject } from '@angular/core';
import { parseJson } from '../../core/json';
import { readUserName, userKey } from '../../core/signed-in-user';
import { KeyValueStorage } from '../../platform/key-value-storage';

/** The orders that the signed-in user wants to have handled, by uuid, until the server was told. */
@Injectable({ providedIn: 'root' })
export class DirectOrderHandlingList {
  private readonly storage = inject(KeyValueStorage);
  private lastChange: Promise<void> = Promise.resolve();

  async read(): Promise<string[]> {
    return parseJson<string[]>(await this.storage.get(await this.key()), []);
  }

  async write(text: string): Promise<void> {
    await this.storage.set(await this.key(), text);
  }

  add(uuid: string): Promise<void> {
    return this.change(list => (list.includes(uuid) ? list : [...list, uuid]));
  }

  remove(uuid: string): Promise<void> {
    return this.change(list => list.filter(other => other !== uuid));
  }

  /** Changes wait for each other, else one could write back what another has taken out. */
  private change(edit: (list: string[]) => string[]): Promise<void> {
    const next = async () => {
      const list = await this.read();
      const changed = edit(list);
      if (changed.length !== list.length) await this.write(JSON.stringify(changed));
    };
    return (this.lastChange = this.lastChange.then(next, next));
  }

  private async key(): Promise<string> {
    return userKey(await readUserName(this.storage), 'direct-order-handling-list');
  }
}
