import { Injectable, signal } from '@angular/core';
import { MissingTranslationHandler, type MissingTranslationHandlerParams } from '@ngx-translate/core';

/** The back office adds items to its lists that no translation knows yet: they show as it has named them. */
@Injectable({ providedIn: 'root' })
export class ItemTexts extends MissingTranslationHandler {
  /** By translation key. */
  readonly names = signal<ReadonlyMap<string, string>>(new Map());

  handle({ key }: MissingTranslationHandlerParams): string {
    return this.names().get(key) ?? key;
  }
}
