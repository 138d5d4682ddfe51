import { Injectable, inject } from '@angular/core';
import { MenuController, NavController, ToastController } from '@ionic/angular';
import { firstValueFrom } from 'rxjs';
import { environment } from '../../core/environment';
import { Events } from '../../core/events';
import { isNetworkFailure, isRefusal, isSignedOut, isStorageFull } from '../../core/failure';
import { Feedback } from '../../core/feedback';
import { LoggerService } from '../../core/logger.service';
import { serializeError } from '../../core/serialize-error';
import { USER_KEY } from '../../core/signed-in-user';
import type { User } from '../../data/entities/accounts';
import { type BrowserWindow, InAppBrowser } from '../../platform/in-app-browser';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { AppName, AppStateService } from '../../services/users/app-state.service';
import { AuthService } from '../../services/users/auth.service';
import { LanguageList } from '../../services/users/language-list';
import { UserService } from '../../services/users/user.service';
import { forgetVisitDataOfOthers } from '../../services/users/visit-data';
import { LanguageService } from '../language.service';
import { readCookie } from './read-cookie';

const TOKEN_COOKIE = 'varnhold-jwt-public';
const LOGIN_PERMISSIONS = { [AppName.SFA]: 'login_tarvik_sfa_app', [AppName.BRC]: 'login_brisco_app' };

/** The two ways into the app. Both end at the same gate: the edition's own login permission. */
@Injectable({ providedIn: 'root' })
export class SignInService {
  private readonly authService = inject(AuthService);
  private readonly appStateService = inject(AppStateService);
  private readonly userService = inject(UserService);
  private readonly languageService = inject(LanguageService);
  private readonly storage = inject(KeyValueStorage);
  private readonly browser = inject(InAppBrowser);
  private readonly feedback = inject(Feedback);
  private readonly events = inject(Events);
  private readonly logger = inject(LoggerService);
  private readonly menu = inject(MenuController);
  private readonly navigation = inject(NavController);
  private readonly toasts = inject(ToastController);
  private isProcessingToken = false;

  async login(username: string, password: string): Promise<void> {
    await this.takeBackMessage();
    const overlay = await this.feedback.presentI18nLoadingP('authentication.message.info.loggingIn');
    try {
      await this.authService.login(username, password);
      await this.appStateService.setAuthenticatedUser();
      const user = await this.authService.getAuthenticatedUserP();
      if (user && (await this.admit(user))) await this.navigation.navigateRoot('/');
    } catch (error) {
      await this.authService.cleanUserStorage();
      await this.tellFailure(error);
    } finally {
      await overlay.dismiss();
    }
  }

  async azureADLogin(): Promise<void> {
    await this.takeBackMessage();
    this.debug('User has selected the Azure Login mode.');
    await this.browser.open(`${environment.auth.baseUrl}/auth/login/azure`, {
      clearCache: true,
      onLoadStop: window => this.onLoadStop(window),
    });
  }

  private async onLoadStop(window: BrowserWindow): Promise<void> {
    this.debug('Browser load stop.');
    const [cookies] = await window.readCookies();
    if (this.isProcessingToken || !cookies?.includes(TOKEN_COOKIE)) return;
    this.isProcessingToken = true;
    try {
      await this.processAzureLoginToken(cookies, window);
    } finally {
      this.isProcessingToken = false;
    }
  }

  private async processAzureLoginToken(cookies: string, window: BrowserWindow): Promise<void> {
    this.debug('Processing azure login token from SSO.');
    let user: User | null = null;
    try {
      await this.authService.storeToken(readCookie(cookies, TOKEN_COOKIE) ?? '');
      await this.storage.set(USER_KEY, await this.userService.remoteWhoAmIP());
      await this.appStateService.setAuthenticatedUser();
      user = await this.authService.getAuthenticatedUserP();
      const admitted = user && (await this.admit(user));
      await window.close();
      if (!admitted) return;
      this.debug('Azure login succed.', { user, user_object_stringified: JSON.stringify(user) });
      await this.navigation.navigateRoot('/');
    } catch (error) {
      await this.authService.cleanUserStorage();
      const details = { section: 'azure-login', user, user_object_stringified: JSON.stringify(user) };
      const failure = {
        error_message: (error as Error).message,
        error_object_stringified: JSON.stringify(serializeError(error)),
      };
      void this.logger.error({ ...details, ...failure }, 'Error at azure login.');
      await window.close();
      if (isStorageFull(error)) await this.feedback.handleError(error, 'azure-login');
    }
  }

  /** Only the server knows whether the credentials are wrong. */
  private async tellFailure(error: unknown): Promise<void> {
    if (isRefusal(error) || isSignedOut(error)) {
      this.feedback.presentI18nToast('authentication.message.error.unsucessfulLogin', 'danger');
    } else if (isNetworkFailure(error)) {
      this.feedback.presentI18nToast('message.info.internet.needed', 'danger');
    } else {
      await this.feedback.handleError(error, 'login', 'message.error.api');
    }
  }

  /** Announces the user to the app, or turns him away when he may not use this edition. */
  private async admit(user: User): Promise<boolean> {
    const { name } = await firstValueFrom(this.appStateService.appInfo$);
    if (!user.hasPermissions([LOGIN_PERMISSIONS[name]])) {
      await this.authService.cleanUserStorage();
      this.feedback.presentI18nToast('authentication.message.info.noAccess', 'warning');
      return false;
    }
    await forgetVisitDataOfOthers(this.storage, user.username);
    await this.defineUserLanguage(user);
    await this.menu.enable(true);
    this.events.publish('user:logged', user);
    return true;
  }

  /** On his first sign-in on a device the user gets the language of his record. */
  private async defineUserLanguage(user: User): Promise<void> {
    const stored = await this.languageService.getStoredLanguage(user);
    const language = LanguageList[user.language_id ?? 0];
    void this.logger.debug(
      language
        ? { section: 'login', language: language.i18nDescription, language_id: user.language_id }
        : { section: 'login' },
      language
        ? 'User language.'
        : 'User does not have a language or it is not defined on langauges.json, English (en) will be used.',
    );
    if (!stored) await this.languageService.tryLanguage(user, language?.code ?? 'en');
  }

  /** What went wrong before does not concern the next attempt. */
  private async takeBackMessage(): Promise<void> {
    await (await this.toasts.getTop())?.dismiss();
  }

  private debug(message: string, details: object = {}): void {
    void this.logger.debug({ section: 'azure-login', ...details }, message);
  }
}
