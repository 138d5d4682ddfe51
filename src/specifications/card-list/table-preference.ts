import { inject, signal } from '@angular/core';
import { userKey } from '../../core/signed-in-user';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { CurrentUser } from '../../services/users/current-user';

/** Whether a user wants a list as a table rather than as cards. */
export class TablePreference {
  readonly isTable = signal(false);
  private readonly storage = inject(KeyValueStorage);
  private readonly currentUser = inject(CurrentUser);

  constructor(private readonly list: 'specifications' | 'projects') {
    void this.read();
  }

  async toggle(): Promise<void> {
    this.isTable.update(isTable => !isTable);
    await this.storage.set(await this.key(), this.isTable());
  }

  private async read(): Promise<void> {
    this.isTable.set((await this.storage.get<boolean>(await this.key())) ?? false);
  }

  private async key(): Promise<string> {
    await this.currentUser.loaded;
    return userKey(this.currentUser.user()?.username ?? '', `settings.${this.list}.showTable`);
  }
}
