import { Injectable, inject } from '@angular/core';
import { AlertController, LoadingController, ToastController } from '@ionic/angular';
import { from, type Observable } from 'rxjs';
import { parseUtc, utcNow } from '../../core/dates';
import { environment } from '../../core/environment';
import { isStorageFull, STORAGE_FULL } from '../../core/failure';
import { type ErrorToastOptions, Feedback } from '../../core/feedback';
import { LoggerService } from '../../core/logger.service';
import { oneAtATime } from '../../core/one-at-a-time';
import { serializeError } from '../../core/serialize-error';
import { Translator } from '../../core/translator';
import { isAppReachable, isCodeMissing } from '../../platform/missing-code';
import { asMessage, type Markup, markup } from './markup';
import { frontHeader, ToastPresenter, type ToastRequest } from './toast-presenter';

export interface DialogTranslations {
  title: string;
  message: string | Markup;
  buttons: { no: string; yes: string };
  /** Yes takes something away. */
  isDangerous?: boolean;
  /** A tap beside the question is no answer. */
  mustAnswer?: boolean;
}

const NO_DATABASE = 'Connection "default" was not found';
const CLOSES_BY_ITSELF_MS = 5000;

@Injectable({ providedIn: 'root' })
export class UtilityService extends Feedback {
  private readonly translator = inject(Translator);
  private readonly logger = inject(LoggerService);
  private readonly toasts = inject(ToastPresenter);
  private readonly toastController = inject(ToastController);
  private readonly loadingController = inject(LoadingController);
  private readonly alertController = inject(AlertController);
  private isAsking = false;

  async presentLoading(message: string): Promise<HTMLIonLoadingElement> {
    return this.showLoading({ message });
  }

  async presentI18nLoadingP(key: string): Promise<HTMLIonLoadingElement> {
    return this.showLoading({ message: await this.translator.translate(key), animated: false, showBackdrop: false });
  }

  presentI18nLoading(key: string): Observable<HTMLIonLoadingElement> {
    return from(this.translator.translate(key).then(text => this.presentLoading(text)));
  }

  presentToast(request: ToastRequest): Promise<HTMLIonToastElement | undefined> {
    return this.toasts.present(request);
  }

  presentI18nToast(key: string, color = 'dark', closable = true, closeText = 'OK', params = {}): void {
    const closesByItself = !closable || color === 'success';
    void this.translator.translate(key, params).then(message =>
      this.toasts.present({
        message,
        color,
        duration: closesByItself ? CLOSES_BY_ITSELF_MS : undefined,
        showCloseButton: closable,
        closeButtonText: closeText,
      }),
    );
  }

  async presentErrorToast({ key = 'message.error.general', options = {} }: ErrorToast = {}): Promise<void> {
    const [errorId, syncId, timestamp] = await Promise.all(
      ['errorId', 'syncId', 'timestamp'].map(name => this.translator.translate(`message.error.${name}`)),
    );
    const sync = options.syncId ? markup`${syncId}: <b>${options.syncId}</b><br />` : '';
    const message = markup`${errorId}: <b>${options.logId}</b><br />${sync}${timestamp}: ${new Date().toISOString()}`;
    const toast = await this.toastController.create({
      header: await this.translator.translate(key, options.params),
      ...asMessage(markup`<small>${message}</small>`),
      position: 'top',
      positionAnchor: frontHeader(),
      color: 'danger',
      buttons: [{ text: 'OK', role: 'cancel' }],
    });
    await toast.present();
  }

  async handleError<E>(error: E, section = 'app-error', key = 'message.error.general'): Promise<E> {
    const { name, message, stack } = (error ?? {}) as Partial<Error>;
    if (typeof message === 'string' && message.includes(NO_DATABASE)) {
      const details = { error_name: name, error_message: message, error_stack: stack };
      const about = { section: 'app-error', ...details, error_object_stringified: String(error) };
      await this.logger.warn(about, NO_DATABASE);
      return error;
    }
    const details = { section, stack, error_object_stringified: JSON.stringify(serializeError(error)) };
    const logId = await this.logger.error(details, 'Something went wrong.');
    if (isCodeMissing(error)) void this.offerReload();
    else void this.presentErrorToast({ key: isStorageFull(error) ? STORAGE_FULL : key, options: { logId } });
    return error;
  }

  async getDialogTranslations(
    prefix: string,
    parts = ['title', 'message', 'buttons'],
    params = {},
  ): Promise<DialogTranslations> {
    const text = (...path: string[]) => this.translator.translate([prefix, ...path].join('.'), params);
    const texts: Record<string, unknown> = {};
    for (const part of parts) {
      texts[part] =
        part === 'buttons' ? { no: await text('buttons', 'no'), yes: await text('buttons', 'yes') } : await text(part);
    }
    return texts as unknown as DialogTranslations;
  }

  /** Asks with the dialog texts of `prefix`; `subject` names in bold what the question is about. */
  async confirm(prefix: string, subject?: string | null, isDangerous = false): Promise<boolean> {
    return this.ask({ ...(await this.getDialogTranslations(prefix)), isDangerous }, subject);
  }

  /** Asks before something is taken away; the buttons are "Cancel" and the text of `yes`. */
  async confirmRemoval(prefix: string, yes: string, params = {}): Promise<boolean> {
    const texts = await this.getDialogTranslations(prefix, ['title', 'message'], params);
    const buttons = {
      no: await this.translator.translate('buttons.cancel'),
      yes: await this.translator.translate(yes),
    };
    return this.ask({ ...texts, buttons, isDangerous: true });
  }

  /** A second tap while the question opens is no answer. */
  async ask(
    { title, message, buttons, isDangerous, mustAnswer }: DialogTranslations,
    subject?: string | null,
  ): Promise<boolean> {
    if (this.isAsking) return false;
    let alert: HTMLIonAlertElement;
    this.isAsking = true;
    try {
      alert = await this.alertController.create({
        header: title,
        backdropDismiss: !mustAnswer,
        ...asMessage(subject ? markup`${message}<br /><br /><b>${subject}</b>` : message),
        buttons: [
          { text: buttons.no, role: 'cancel' },
          { text: buttons.yes, role: 'confirm', cssClass: isDangerous ? 'dangerous' : '' },
        ],
      });
      await alert.present();
    } finally {
      this.isAsking = false;
    }
    return (await alert.onDidDismiss()).role === 'confirm';
  }

  convertFromUTCToTimezone({ utcDate, timeZone }: { utcDate?: string | null; timeZone: string }): string {
    return parseUtc(utcDate || utcNow())
      .tz(timeZone)
      .format(environment.datetime.defaultFormat);
  }

  /** Without a network the page would not come back. */
  private readonly offerReload = oneAtATime(async () => {
    if (!(await isAppReachable())) this.presentI18nToast('message.info.internet.needed', 'danger');
    else if (await this.confirm('message.dialog.newVersion')) location.reload();
  });

  private async showLoading(options: Parameters<LoadingController['create']>[0]): Promise<HTMLIonLoadingElement> {
    const loading = await this.loadingController.create(options);
    await loading.present();
    return loading;
  }
}

interface ErrorToast {
  key?: string;
  options?: ErrorToastOptions;
}
