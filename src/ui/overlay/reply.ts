import { ElementRef, inject } from '@angular/core';
import { ModalController } from '@ionic/angular';

/** How a modal or popover ends: with an answer of its type, or without one. */
export interface Reply<A> {
  answer(value: A): Promise<void>;
  close(): Promise<void>;
}

type Overlay = HTMLElement & { dismiss(data?: unknown): Promise<boolean> };

/** In a modal or popover: `readonly reply = reply<{ notes: string }>();`. It closes its own overlay, not the topmost. */
export function reply<A = never>(): Reply<A> {
  const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
  const modals = inject(ModalController);
  const dismiss = async (value?: A) => {
    const own = nativeElement.closest<Overlay>('ion-modal, ion-popover');
    await (own ?? modals).dismiss(value);
  };
  return { answer: dismiss, close: () => dismiss() };
}
