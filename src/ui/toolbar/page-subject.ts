import { Injectable, signal } from '@angular/core';

/** What the pages inside a screen are about, for the line below their bars. The screen provides it, and sets the name. */
@Injectable()
export class PageSubject {
  readonly name = signal<string | null>(null);
}
