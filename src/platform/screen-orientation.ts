import type { Observable } from 'rxjs';

export abstract class ScreenOrientation {
  /** The new orientation, such as "landscape-primary", after each turn of the device. */
  abstract readonly changes: Observable<string>;
}
