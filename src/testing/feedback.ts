import { Feedback, type LoadingOverlay, type Notice } from '../core/feedback';

/** Notes what the user is told: the keys of the texts, errors with a mark. */
export class TestFeedback extends Feedback {
  readonly shown: string[] = [];

  async presentToast({ header, message = '' }: Notice): Promise<void> {
    this.shown.push([header, message].filter(text => text).join(' '));
  }

  presentI18nToast(key: string): void {
    this.shown.push(key);
  }

  async presentErrorToast({ key = 'message.error.general' }: { key?: string } = {}): Promise<void> {
    this.shown.push(`error: ${key}`);
  }

  async presentI18nLoadingP(): Promise<LoadingOverlay> {
    return { dismiss: async () => true };
  }

  async handleError<E>(error: E): Promise<E> {
    this.shown.push(`error: ${error}`);
    return error;
  }
}
