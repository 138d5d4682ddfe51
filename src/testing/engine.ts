import {
  createEnvironmentInjector,
  ElementRef,
  type EnvironmentInjector,
  type EnvironmentProviders,
  ErrorHandler,
  type Provider,
  runInInjectionContext,
  ɵINJECTOR_SCOPE as INJECTOR_SCOPE,
} from '@angular/core';
import { AlertController, ModalController, PopoverController, ToastController } from '@ionic/angular';
import { Feedback } from '../core/feedback';
import { Translator } from '../core/translator';
import { DatabaseService } from '../data/database.service';
import { provideTestPlatform, type TestPlatformOptions } from '../platform/testing';
import { TestFeedback } from './feedback';

/** The data layer and everything above it without a screen, in plain Node. */
export async function createEngine(
  options: TestPlatformOptions = {},
  providers: (Provider | EnvironmentProviders)[] = [],
) {
  const errors: unknown[] = [];
  const injector = createEnvironmentInjector(
    [
      { provide: INJECTOR_SCOPE, useValue: 'root' },
      provideTestPlatform(options),
      { provide: ErrorHandler, useValue: { handleError: (error: unknown) => errors.push(error) } },
      { provide: Translator, useValue: { translate: async (key: string) => key } },
      { provide: Feedback, useValue: new TestFeedback() },
      // Without a screen no dialog opens, unless the test brings some.
      ...[AlertController, ModalController, PopoverController].map(provide => ({ provide, useValue: {} })),
      { provide: ToastController, useValue: { getTop: async () => undefined } },
      { provide: ElementRef, useValue: { nativeElement: { closest: () => null, addEventListener: () => undefined } } },
      ...providers,
    ],
    null as unknown as EnvironmentInjector,
  );
  return {
    errors,
    injector,
    get: injector.get.bind(injector),
    run: <T>(work: () => T) => runInInjectionContext(injector, work),
    openDatabase: (username: string) => injector.get(DatabaseService).openDatabase(username),
  };
}
