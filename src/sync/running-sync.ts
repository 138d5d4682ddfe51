import { Injectable } from '@angular/core';

/**
 * When the sync of several tables under way has begun. What a colleague adds to a record that was created after its own
 * table had its turn is not asked for yet; the next sync finds it only if it begins here.
 */
@Injectable({ providedIn: 'root' })
export class RunningSync {
  startedAt: string | null = null;
}
