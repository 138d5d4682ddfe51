import { Injectable, Injector, inject, signal } from '@angular/core';
import { USER_KEY } from '../core/signed-in-user';
import { KeyValueStorage } from '../platform/key-value-storage';
import { SqlStore } from '../platform/sqlite/sql-store';
import type { AppConductor } from './app-conductor';

/** Time for the sign-in screen to appear before everything behind it is fetched. */
const BEHIND_SIGN_IN = 1500;

/**
 * The data layer is most of the app's code. It loads at once for a signed-in user, and behind the sign-in screen for
 * everybody else.
 */
@Injectable({ providedIn: 'root' })
export class AppStarter {
  private readonly storage = inject(KeyValueStorage);
  private readonly sqlStore = inject(SqlStore);
  private readonly injector = inject(Injector);
  private readonly whenStarted = Promise.withResolvers<void>();
  private running?: Promise<void>;

  readonly isStarted = signal(false);
  readonly started = this.whenStarted.promise;

  async startWhenNeeded(): Promise<void> {
    if (await this.storage.get(USER_KEY)) {
      // The database starts beside the code that uses it, not after it. Opening it reports a failure.
      this.sqlStore.takeOver().catch(() => undefined);
      await this.start();
    } else {
      setTimeout(() => void this.start(), BEHIND_SIGN_IN);
    }
  }

  start(): Promise<void> {
    return (this.running ??= this.initialize());
  }

  private async initialize(): Promise<void> {
    const conductor = await this.loadConductor();
    this.isStarted.set(true);
    await conductor.initializeApp();
    this.whenStarted.resolve();
  }

  /** What could not be fetched without a network is fetched at the next sign-in. */
  private async loadConductor(): Promise<AppConductor> {
    try {
      return this.injector.get((await import('./app-conductor')).AppConductor);
    } catch (error) {
      this.running = undefined;
      throw error;
    }
  }
}
