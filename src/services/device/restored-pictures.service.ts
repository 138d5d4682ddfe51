/*
 * Stores one picture path for each user name, with the time at which it came back. `listen` has to
 * run for pictures to be recorded; `find` leaves the entry in place, so it lasts until `forget` or
 * a newer picture replaces it.
 */
import { Injectable, inject } from '@angular/core';
import { utcNow } from '../../core/dates';
import { readUserName, userKey } from '../../core/signed-in-user';
import { DeviceCamera } from '../../platform/device-camera';
import { KeyValueStorage } from '../../platform/key-value-storage';

export interface RestoredPicture {
  path: string;
  restored_at: string;
}

/** The picture for which the system has ended the app. It waits for its user to take the next one. */
@Injectable({ providedIn: 'root' })
export class RestoredPictures {
  private readonly camera = inject(DeviceCamera);
  private readonly storage = inject(KeyValueStorage);

  async listen(): Promise<void> {
    // The key is made when the picture arrives, for the user signed in then.
    await this.camera.onRestored(async path => this.storage.set(await this.key(), { path, restored_at: utcNow() }));
  }

  async find(): Promise<RestoredPicture | null> {
    return this.storage.get(await this.key());
  }

  async forget(): Promise<void> {
    await this.storage.remove(await this.key());
  }

  private async key(): Promise<string> {
    return userKey(await readUserName(this.storage), 'restored-picture');
  }
}
