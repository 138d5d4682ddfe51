import { inject, Injectable, signal } from '@angular/core';
import { Events } from '../../core/events';
import type { User } from '../../data/entities/accounts';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { readStoredUser } from './stored-user';

/** The signed-in user for screens: read once, then kept up to date by the events that tell of him. */
@Injectable({ providedIn: 'root' })
export class CurrentUser {
  private readonly latest = signal<User | null>(null);
  readonly user = this.latest.asReadonly();
  /** Until then there is no user yet, whoever is signed in. */
  readonly loaded: Promise<void>;

  constructor() {
    const events = inject(Events);
    for (const name of ['user:logged', 'user:updated'] as const) events.subscribe(name, user => this.latest.set(user));
    events.subscribe('logout:finished', () => this.latest.set(null));
    this.loaded = readStoredUser(inject(KeyValueStorage)).then(user => this.latest.update(known => known ?? user));
  }
}
