import { inject, Injectable, type InputSignal, type Type } from '@angular/core';
import { AlertController, type AlertInput, ModalController, PopoverController, ToastController } from '@ionic/angular';
import { Translator } from '../../core/translator';
import { UnsavedInput } from '../unsaved/unsaved-input';
import { ANSWERED, type Reply } from './reply';

type Inputs<C> = { [K in keyof C as C[K] extends InputSignal<infer _> ? K : never]?: InputValue<C[K]> };
type InputValue<S> = S extends InputSignal<infer V> ? V : never;
type Answer<C> = C extends { reply: Reply<infer A> } ? A : never;

export interface Choice<V> {
  value: V;
  text: string;
}

interface Presentable extends Pick<EventTarget, 'addEventListener'> {
  cssClass?: string | string[];
  present(): Promise<void>;
  dismiss(data?: unknown, role?: string, ...more: unknown[]): Promise<boolean>;
}

/** Opens dialogs and waits for their answers. A second tap while one opens does nothing. */
@Injectable({ providedIn: 'root' })
export class Overlays {
  private readonly modals = inject(ModalController);
  private readonly popovers = inject(PopoverController);
  private readonly alerts = inject(AlertController);
  private readonly toasts = inject(ToastController);
  private readonly translator = inject(Translator);
  private readonly unsavedInput = inject(UnsavedInput);
  private isOpening = false;

  /** The dialog's answer; nothing when it was closed without one. */
  async open<C extends { reply: Reply<never> }>(
    component: Type<C>,
    inputs: Inputs<C> = {},
    cssClass?: string,
  ): Promise<Answer<C> | undefined> {
    const modal = await this.present(() =>
      this.modals.create({ component, componentProps: inputs, ...(cssClass ? { cssClass } : {}) }),
    );
    return (await modal?.onDidDismiss<Answer<C>>())?.data;
  }

  /** The same in a small window, beside what was tapped when the tap's event is given. */
  async openPopover<C extends { reply: Reply<never> }>(
    component: Type<C>,
    inputs: Inputs<C> = {},
    event?: Event,
  ): Promise<Answer<C> | undefined> {
    const popover = await this.present(() =>
      this.popovers.create({ component, componentProps: inputs, ...(event ? { event } : { cssClass: 'form' }) }),
    );
    return (await popover?.onDidDismiss<Answer<C>>())?.data;
  }

  /** One of a list, asked in an alert; `title` is a translation key, the texts of the choices are shown as they are. */
  async choose<V>(title: string, choices: Choice<V>[], current?: V): Promise<V | undefined> {
    return this.ask<V>(
      title,
      choices.map(({ text, value }) => ({ type: 'radio', label: text, value, checked: value === current })),
    );
  }

  /** A short text, asked in an alert; both parameters are translation keys. */
  async enterText(title: string, placeholder: string): Promise<string | undefined> {
    const input = { type: 'text' as const, name: 'text', placeholder: await this.translator.translate(placeholder) };
    return (await this.ask<{ text: string }>(title, [input]))?.text;
  }

  private async ask<V>(title: string, inputs: AlertInput[]): Promise<V | undefined> {
    const [header, cancel, ok] = await Promise.all(
      [title, 'common.buttons.cancel', 'common.buttons.ok'].map(key => this.translator.translate(key)),
    );
    const alert = await this.present(() =>
      this.alerts.create({
        header,
        inputs,
        // A tap beside it must not take a text away.
        backdropDismiss: inputs.every(({ type }) => type === 'radio'),
        buttons: [
          { text: cancel, role: 'cancel' },
          { text: ok, role: 'confirm' },
        ],
      }),
    );
    const { role, data } = (await alert?.onDidDismiss<{ values: V }>()) ?? {};
    return role === 'confirm' ? data?.values : undefined;
  }

  private async present<O extends Presentable>(create: () => Promise<O>): Promise<O | undefined> {
    if (this.isOpening) return undefined;
    this.isOpening = true;
    try {
      const overlay = await create();
      this.askBeforeClosing(overlay);
      await this.closeMessage(overlay);
      // It covers what was tapped while it still moves in, and a tap inside may open the next one.
      const isCovering = new Promise(resolve => overlay.addEventListener('willPresent', resolve, { once: true }));
      await Promise.race([isCovering, overlay.present()]);
      return overlay;
    } finally {
      this.isOpening = false;
    }
  }

  /** Whoever closes it, a tap beside it or the device's Back, comes through here. */
  private askBeforeClosing(overlay: Presentable): void {
    const dismiss = overlay.dismiss.bind(overlay);
    let isAnswered = false;
    overlay.dismiss = async (data, role, ...more) => {
      // The second of two quick taps on its button falls beside a dialog that is already moving away.
      isAnswered ||= data !== undefined || role === ANSWERED;
      return (isAnswered || (await this.unsavedInput.mayClose(overlay))) && dismiss(data, role, ...more);
    };
  }

  /** One that waits for "OK" would cover the dialog's first fields, any other the buttons of a dialog at the bottom. */
  private async closeMessage({ cssClass }: Presentable): Promise<void> {
    const message = await this.toasts.getTop();
    if (message && (!message.duration || cssClass === 'bottom-popup')) await message.dismiss();
  }
}
