import { type Provider, type Type } from '@angular/core';
import {
  ActionSheetController,
  AlertController,
  LoadingController,
  ModalController,
  PopoverController,
  ToastController,
} from '@ionic/angular';

interface Button {
  text?: string;
  role?: string;
  handler?: (value?: unknown) => unknown;
}

interface OverlayOptions {
  component?: Type<unknown>;
  componentProps?: Record<string, unknown>;
  header?: string;
  message?: string;
  buttons?: (string | Button)[];
  inputs?: { label?: string; value?: unknown }[];
}

interface Answer {
  data?: unknown;
  role?: string;
}

/** A dialog that a screen has opened, and the user's answer to it. */
export class OpenedOverlay {
  readonly component = this.options.component;
  readonly inputs = this.options.componentProps ?? {};
  /** What an alert asks and offers. */
  readonly text = [this.options.header, this.options.message].filter(text => text).join(' ');
  readonly choices = (this.options.inputs ?? []).map(({ label }) => label);
  readonly buttons = (this.options.buttons ?? []).map(button => (typeof button === 'string' ? button : button.text));
  isOpen = false;
  private readonly answered = Promise.withResolvers<Answer>();

  constructor(private readonly options: OverlayOptions) {}

  present = async (): Promise<void> => void (this.isOpen = true);
  onDidDismiss = (): Promise<Answer> => this.answered.promise;
  onWillDismiss = (): Promise<Answer> => this.answered.promise;
  addEventListener = (): void => undefined;

  dismiss = async (data?: unknown, role?: string): Promise<boolean> => {
    this.isOpen = false;
    this.answered.resolve({ data, role });
    return true;
  };

  /** Presses a button of an alert, after choosing the named entry where it offers some. */
  async press(text: string, choice?: string): Promise<void> {
    const button = this.options.buttons?.find(button => (typeof button === 'string' ? button : button.text) === text);
    if (!button) throw new Error(`No button "${text}" among ${this.buttons.join(', ')}`);
    const { role, handler } = typeof button === 'string' ? ({} as Button) : button;
    const values = this.options.inputs?.find(({ label }) => label === choice)?.value;
    if ((await handler?.(values)) !== false) await this.dismiss({ values }, role);
  }
}

/** Takes the place of Ionic's dialogs: they are noted, not drawn. */
export class TestOverlays {
  readonly opened: OpenedOverlay[] = [];
  readonly toasts: string[] = [];
  private readonly shownToasts: OpenedOverlay[] = [];
  /** What the drawn screen itself has answered when it is a dialog. */
  readonly answers: unknown[] = [];

  readonly providers: Provider[] = [
    ...[ModalController, PopoverController, AlertController, ActionSheetController].map(provide => ({
      provide,
      useValue: this.controller(overlay => this.opened.push(overlay)),
    })),
    {
      provide: ToastController,
      useValue: this.controller(toast => {
        this.toasts.push(toast.text);
        this.shownToasts.push(toast);
      }, this.shownToasts),
    },
    { provide: LoadingController, useValue: this.controller(() => undefined) },
  ];

  private controller(note: (overlay: OpenedOverlay) => void, shown = this.opened) {
    return {
      create: async (options: OverlayOptions) => {
        const overlay = new OpenedOverlay(options);
        note(overlay);
        return overlay;
      },
      getTop: async () => shown.findLast(({ isOpen }) => isOpen),
      dismiss: async (data?: unknown) => {
        this.answers.push(data);
        return true;
      },
    };
  }
}
