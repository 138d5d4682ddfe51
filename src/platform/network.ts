import type { Observable } from 'rxjs';

export abstract class Network {
  abstract readonly online: boolean;
  /** Every connect (true) and disconnect (false). */
  abstract readonly changes: Observable<boolean>;
}
