import { Injectable } from '@angular/core';

@Injectable()
export class KeyboardControl {
  /** The keyboard goes with the focus of the field it serves. */
  async hide(): Promise<void> {
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
  }
}
