import { Injectable, inject } from '@angular/core';
import { secondsApart, utcNow } from '../core/dates';
import { LoggerService } from '../core/logger.service';
import { readUserName, userKey } from '../core/signed-in-user';
import { KeyValueStorage } from '../platform/key-value-storage';
import { FULL_SYNC } from './sync-runs';

const TWO_DAYS = 172_800;
const DATE_KEY = 'synchronisation.latestModelAccessCheckDate';

type AccessCheck = () => Promise<unknown>;

/** Every second day the full sync begins with the checks of what the user may still read. */
@Injectable({ providedIn: 'root' })
export class ModelAccessCheck {
  private readonly storage = inject(KeyValueStorage);
  private readonly logger = inject(LoggerService);
  private readonly checks: AccessCheck[] = [];

  async checkForRemoteModelsAccess(): Promise<void> {
    const fullSync = await this.read(FULL_SYNC.dateKey);
    const latest = await this.getLatestModelAccessCheckDate();
    const age = latest ? secondsApart(utcNow(), latest) : 0;
    if (!fullSync) return this.log('No need to run Model Access Check on first.');
    if (latest && age < TWO_DAYS) {
      return this.log('No need to run Model Access Check because it was already checked.');
    }
    this.log('Start Model Access Check.', { latest_check_date: latest, time_since_last_check_sec: age });
    for (const check of this.checks) await check();
    await this.setLatestModelAccessCheckDate();
    this.log('Model Access Check Done.');
  }

  /** The two days begin with the first full sync. */
  async getLatestModelAccessCheckDate(): Promise<string | null> {
    const latest = await this.read(DATE_KEY);
    const fullSync = latest ?? (await this.read(FULL_SYNC.dateKey));
    if (!latest && fullSync) await this.write(fullSync);
    return fullSync;
  }

  setLatestModelAccessCheckDate(): Promise<void> {
    return this.write(utcNow());
  }

  private async read(key: string): Promise<string | null> {
    return this.storage.get<string>(userKey(await readUserName(this.storage), key));
  }

  private async write(date: string): Promise<void> {
    await this.storage.set(userKey(await readUserName(this.storage), DATE_KEY), date);
  }

  private log(message: string, details: object = {}): void {
    void this.logger.debug({ ...details, section: 'model-access-check' }, message);
  }
}
