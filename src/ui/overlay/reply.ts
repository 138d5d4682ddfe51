import { ElementRef, inject } from '@angular/core';
import { ModalController } from '@ionic/angular';
import { askBeforeLosing } from '../unsaved/unsaved-input';

/** How a modal or popover ends: with an answer of its type, or without one. */
export interface Reply<A> {
  /** The work is done: it closes without a question. */
  answer(value: A): Promise<void>;
  /** The work is given up: the user is asked when there is input to lose. */
  close(): Promise<void>;
}

export const ANSWERED = 'answered';

type Overlay = HTMLElement & { dismiss(data?: unknown, role?: string): Promise<boolean> };

/**
 * In a modal or popover that is opened with `Overlays`:
 *
 *     readonly reply = reply<{ notes: string }>(() => this.notes());
 *     readonly notes = signal('');
 *
 * **Every dialog in which something is entered names it here**, as one value or a list of them. Once it differs from what
 * it was when the user first touched the dialog, he is asked before a tap beside it, ×, "Cancel" or Back throws it away.
 * So × and "Cancel" call `reply.close()`, and what was saved or confirmed ends with `reply.answer(…)`. Filters and lists
 * from which one row is picked name nothing. It closes its own overlay, not the topmost.
 */
export function reply<A = void>(entered?: () => unknown): Reply<A> {
  const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
  const modals = inject(ModalController);
  if (entered) askBeforeLosing(entered);
  const dismiss = async (value?: A, role?: string) => {
    const own = nativeElement.closest<Overlay>('ion-modal, ion-popover');
    await (own ?? modals).dismiss(value, role);
  };
  return { answer: value => dismiss(value, ANSWERED), close: () => dismiss() };
}
