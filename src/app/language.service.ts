import { Injectable, inject, signal } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { LoggerService } from '../core/logger.service';
import { serializeError } from '../core/serialize-error';
import { userKey } from '../core/signed-in-user';
import type { User } from '../data/entities/accounts';
import { KeyValueStorage } from '../platform/key-value-storage';
import { useLocale } from './locales';

type Named = Pick<User, 'username'>;

/** The language of the screens, and with it how dates and numbers are written. */
@Injectable({ providedIn: 'root' })
export class LanguageService {
  private readonly storage = inject(KeyValueStorage);
  private readonly translateService = inject(TranslateService);
  private readonly logger = inject(LoggerService);

  readonly appLanguageCode = signal('en-US');

  getStoredLanguage({ username }: Named): Promise<string | null> {
    return this.storage.get<string>(userKey(username, 'settings.language'));
  }

  async setLanguage({ username }: Named, code: string): Promise<void> {
    await firstValueFrom(this.translateService.use(code));
    await this.storage.set(userKey(username, 'settings.language'), code);
  }

  async loadLanguage(user: Named): Promise<void> {
    const code = await this.getStoredLanguage(user);
    // Earlier versions stored Chinese under another code.
    if (code) await this.tryLanguage(user, code === 'cn' ? 'zh-cn' : code);
  }

  /** The language stays as it is when its texts cannot be loaded. */
  async tryLanguage(user: Named, code: string): Promise<void> {
    try {
      await this.setLanguage(user, code);
    } catch (error) {
      void this.logger.error({ error: serializeError(error) }, 'Error loading language');
    }
  }

  async loadCalendarLanguage(user: Named): Promise<void> {
    await this.setLocaleData((await this.getStoredLanguage(user)) ?? 'en');
  }

  async setLocaleData(code: string): Promise<void> {
    this.appLanguageCode.set(await useLocale(code));
  }
}
