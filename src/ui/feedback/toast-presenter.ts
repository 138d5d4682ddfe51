import { Injectable, inject } from '@angular/core';
import type { ToastButton, ToastOptions } from '@ionic/angular';
import { ToastController } from '@ionic/angular/toast-controller';
import { LatestLoad } from '../base/latest-load';

export interface ToastRequest extends ToastOptions {
  showCloseButton?: boolean;
  closeButtonText?: string;
}

type Toast = HTMLIonToastElement;

/** Several screens report the same happening at once; the user is told once. */
const SAME_HAPPENING_MS = 1000;

const HEADERS = '.ion-page:not(.ion-page-hidden) ion-header';

/** The header of the dialog or page in front, below which a message hides no title and no button. */
export function frontHeader(): HTMLElement | undefined {
  const headers = [...(globalThis.document?.querySelectorAll<HTMLElement>(HEADERS) ?? [])].filter(
    // One that is still sliding in from below would take the message out of sight.
    header => header.offsetParent && header.getBoundingClientRect().bottom < innerHeight / 2,
  );
  return headers.findLast(header => header.closest('ion-modal, ion-popover')) ?? headers.at(-1);
}

const FOOTERS = '.ion-page:not(.ion-page-hidden) :is(ion-footer, main + nav)';

/** Below a page, above which a message covers none of its buttons. Tabs stand below the footers of their pages. */
function frontFooter(): HTMLElement | undefined {
  const footers = [...(globalThis.document?.querySelectorAll<HTMLElement>(FOOTERS) ?? [])].filter(
    footer => footer.offsetParent && !footer.closest('ion-popover'),
  );
  return footers.findLast(footer => footer.matches('ion-footer')) ?? footers.at(-1);
}

/** What the user reads in passing leaves the row in sight that he has just changed; what he must read stands on top. */
const placeOf = ({ duration }: ToastOptions): ToastOptions =>
  duration ? { position: 'bottom', positionAnchor: frontFooter() } : { position: 'top', positionAnchor: frontHeader() };

/** One toast at a time: the newest replaces the one that shows. */
@Injectable({ providedIn: 'root' })
export class ToastPresenter {
  private readonly toastController = inject(ToastController);
  private readonly requests = new LatestLoad();
  private turn: Promise<Toast | undefined> = Promise.resolve(undefined);
  private shown = { message: '', at: 0 };

  present(request: ToastRequest): Promise<Toast | undefined> {
    const isLatest = this.requests.begin();
    const next = async (showing?: Toast) => {
      const message = String(request.message);
      const isRepeated = this.shown.message === message && Date.now() - this.shown.at < SAME_HAPPENING_MS;
      const top = await this.toastController.getTop();
      // One that was taken back meanwhile would be missed.
      if ((isRepeated && top) || !isLatest()) return showing;
      await top?.dismiss();
      this.shown = { message, at: Date.now() };
      return this.show(request);
    };
    return (this.turn = this.turn.then(next, () => next()));
  }

  private async show({ showCloseButton, closeButtonText, ...options }: ToastRequest): Promise<Toast> {
    const close: ToastButton = { text: closeButtonText, role: 'close', side: 'end' };
    const toast = await this.toastController.create({
      ...options,
      ...placeOf(options),
      buttons: showCloseButton ? [close] : options.buttons,
    });
    await toast.present();
    return toast;
  }
}
