import { Injectable } from '@angular/core';
import { BehaviorSubject, type Observable } from 'rxjs';

export interface SyncState {
  /** Share of the sync's steps that are done, 0 to 1. */
  progress: number;
  totalProgressMessage: string;
  paginationText: string;
}

/** How far the running sync is; the progress modal watches it. */
@Injectable({ providedIn: 'root' })
export class SharedDataService {
  private readonly states = new BehaviorSubject<SyncState>({
    progress: 0,
    totalProgressMessage: '',
    paginationText: '',
  });

  /** Empty values leave a field as it was, so that no new step takes the bar back. */
  setSyncState(changes: Partial<SyncState>): void {
    const given = Object.entries(changes).filter(([, value]) => value);
    this.states.next({ ...this.states.value, ...Object.fromEntries(given) });
  }

  getSyncState(): SyncState {
    return this.states.value;
  }

  watchSyncState(): Observable<SyncState> {
    return this.states.asObservable();
  }
}
