import { Injectable, inject } from '@angular/core';
import { ToastController, type ToastButton, type ToastOptions } from '@ionic/angular';
import { LatestLoad } from '../base/latest-load';

export interface ToastRequest extends ToastOptions {
  showCloseButton?: boolean;
  closeButtonText?: string;
}

type Toast = HTMLIonToastElement;

/** Several screens report the same happening at once; the user is told once. */
const SAME_HAPPENING_MS = 1000;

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
      if (isRepeated || !isLatest()) return showing;
      const top = await this.toastController.getTop();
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
      position: 'top',
      buttons: showCloseButton ? [close] : options.buttons,
    });
    await toast.present();
    return toast;
  }
}
