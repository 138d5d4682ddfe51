import { provideHttpClient } from '@angular/common/http';
import {
  type ApplicationConfig,
  ErrorHandler,
  inject,
  provideBrowserGlobalErrorListeners,
  provideEnvironmentInitializer,
} from '@angular/core';
import {
  provideRouter,
  RouteReuseStrategy,
  type RouterConfigOptions,
  withPreloading,
  withRouterConfig,
} from '@angular/router';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { provideIonicAngular } from '@ionic/angular/provide';
import { MissingTranslationHandler, provideTranslateService, TranslateService } from '@ngx-translate/core';
import { provideTranslateHttpLoader } from '@ngx-translate/http-loader';
import { SyncProgress } from '../background/sync-progress';
import { Feedback } from '../core/feedback';
import { Translator } from '../core/translator';
import { providePlatform } from '../platform/platform.providers';
import { UtilityService } from '../ui/feedback/utility.service';
import { SyncProgressModal } from '../ui/sync-progress/sync-progress-modal';
import { uiKitConfig } from '../ui/ui-kit.config';
import { routes } from './app.routes';
import { GlobalErrorHandler } from './global-error-handler';
import { ItemTexts } from './item-texts';
import { localeConfig } from './locales';
import { NgxTranslator } from './ngx-translator';
import { PreloadBehindStart } from './preload-behind-start';

/** A page that the user keeps open keeps its place in the history of the browser. */
const whereLeft: RouterConfigOptions = { canceledNavigationResolution: 'computed' };

export const appConfig: ApplicationConfig = {
  providers: [
    provideBrowserGlobalErrorListeners(),
    { provide: ErrorHandler, useClass: GlobalErrorHandler },
    provideIonicAngular(uiKitConfig),
    { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
    provideRouter(routes, withPreloading(PreloadBehindStart), withRouterConfig(whereLeft)),
    provideHttpClient(),
    provideTranslateService({
      fallbackLang: 'en',
      langs: Object.keys(localeConfig),
      missingTranslationHandler: { provide: MissingTranslationHandler, useExisting: ItemTexts },
    }),
    // The texts load beside the code, not after it.
    provideEnvironmentInitializer(() => void inject(TranslateService)),
    provideTranslateHttpLoader({ prefix: './assets/i18n/', suffix: '.json', failOnError: true }),
    { provide: Translator, useClass: NgxTranslator },
    { provide: Feedback, useExisting: UtilityService },
    { provide: SyncProgress, useExisting: SyncProgressModal },
    providePlatform(),
  ],
};
