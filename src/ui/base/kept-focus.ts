import { afterRenderEffect, signal } from '@angular/core';
import { screenOf } from '../form/show-missing';

interface Tap {
  button: HTMLElement;
  /** Of a list, where the button stands in one. */
  row?: HTMLElement;
  /** Whoever works with keys sees where the focus is, and no keyboard opens on his screen. */
  isByKey: boolean;
  wasEdited: boolean;
}

interface Page {
  isBusy(): boolean;
  editableMode(): boolean;
}

/**
 * A button that goes with its tap, or is disabled during the work, loses the focus, and screen readers would begin the page
 * anew: they go on at the button if it is still there, after "Edit" at the first field, else at the heading.
 */
export function keepFocus(element: HTMLElement, page: Page): void {
  const latest = signal<Tap | undefined>(undefined);
  let wasBusy = false;
  element.addEventListener('click', event => latest.set(tapOf(event, page.editableMode())), { capture: true });
  afterRenderEffect(() => {
    const [tap, isBusy, isEdited] = [latest(), page.isBusy(), page.editableMode()];
    if (tap && !isBusy && (wasBusy || !tap.button.isConnected)) {
      void regainFocus(tap, screenOf(element), isEdited && !tap.wasEdited);
    }
    wasBusy = isBusy;
  });
}

function tapOf(event: Event, wasEdited: boolean): Tap | undefined {
  const path = event.composedPath().filter(node => node instanceof HTMLElement);
  const button = path.find(element => element.matches('button'));
  const row = path.find(element => element.matches('li, [role=listitem]'));
  return button && { button, row, isByKey: button.matches(':focus-visible'), wasEdited };
}

async function regainFocus({ button, row, isByKey }: Tap, screen: Element, startsEditing: boolean): Promise<void> {
  // Ionic draws what is inside its elements one frame later.
  await new Promise(requestAnimationFrame);
  // After a removed row browsers go on at its place.
  if (row?.isConnected === false) return;
  const field = startsEditing ? screen.querySelector<HTMLElement>('ion-content ion-item') : null;
  const heading = screen.querySelector<HTMLElement>('h1, [role=heading][aria-level="1"]');
  heading?.setAttribute('tabindex', '-1');
  for (const target of [button, isByKey && field && controlIn(field), field, heading]) {
    if (document.activeElement !== document.body) return;
    if (field && target === field) letHaveFocus(field);
    if (target) target.focus({ preventScroll: !isByKey });
  }
}

/** For this one time, and not by "-1": with that the Tab key would pass over all that is inside the field. */
function letHaveFocus(field: HTMLElement): void {
  field.tabIndex = 0;
  field.addEventListener('blur', () => field.removeAttribute('tabindex'), { once: true });
}

/** What the user types into or presses; Ionic keeps it in the shadow of some fields. */
function controlIn(element: Element): HTMLElement | undefined {
  const inside = [element.shadowRoot, element].flatMap(root => [...(root?.querySelectorAll<HTMLElement>('*') ?? [])]);
  for (const inner of inside) {
    const control = inner.tabIndex >= 0 ? inner : inner.shadowRoot && controlIn(inner);
    if (control) return control;
  }
  return undefined;
}
