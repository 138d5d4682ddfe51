export interface ErrorToastOptions {
  logId?: string;
  syncId?: string;
  params?: Record<string, unknown>;
}

/** A message as it stands, untranslated. */
export interface Notice {
  header?: string;
  message?: string;
  color?: string;
  /** Milliseconds; without it the notice stays until it is closed. */
  duration?: number;
  buttons?: { text: string; role: string }[];
}

export interface LoadingOverlay {
  message?: string | unknown;
  dismiss(): Promise<boolean>;
}

/** How work without a screen of its own speaks to the user. */
export abstract class Feedback {
  abstract presentToast(request: Notice): Promise<unknown>;
  abstract presentI18nToast(
    key: string,
    color?: string,
    closable?: boolean,
    closeText?: string,
    params?: Record<string, unknown>,
  ): void;
  abstract presentErrorToast(toast?: { key?: string; options?: ErrorToastOptions }): Promise<void>;
  abstract presentI18nLoadingP(key: string): Promise<LoadingOverlay>;
  abstract handleError<E>(error: E, section?: string, key?: string): Promise<E>;
}
