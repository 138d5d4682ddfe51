import { readFileSync } from 'node:fs';
import { ErrorHandler, type Provider, type Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, convertToParamMap, NavigationStart, provideRouter, Router } from '@angular/router';
import { provideIonicAngular } from '@ionic/angular';
import { provideTranslateLoader, provideTranslateService, TranslateLoader } from '@ngx-translate/core';
import { of } from 'rxjs';
import type { FindOptionsWhere } from 'typeorm';
import { NgxTranslator } from '../app/ngx-translator';
import { SyncService } from '../background/sync.service';
import { environment } from '../core/environment';
import { Feedback } from '../core/feedback';
import { USER_KEY } from '../core/signed-in-user';
import { Translator } from '../core/translator';
import { DatabaseService } from '../data/database.service';
import type { User } from '../data/entities/accounts';
import { QueueJob } from '../data/entities/system';
import type { ModelClass } from '../data/models';
import { EmailComposer } from '../platform/email-composer';
import { KeyboardControl } from '../platform/keyboard-control';
import { KeyValueStorage } from '../platform/key-value-storage';
import { LinkOpener } from '../platform/link-opener';
import { NavigationLauncher } from '../platform/navigation-launcher';
import { PhoneDialler } from '../platform/phone-dialler';
import { provideTestPlatform } from '../platform/testing';
import { AppStateService } from '../services/users/app-state.service';
import { CurrentUser } from '../services/users/current-user';
import { UtilityService } from '../ui/feedback/utility.service';
import { uiKitConfig } from '../ui/ui-kit.config';
import { TestOverlays } from './overlays';
import { storeRows } from './rows';
import { ScreenReader } from './screen-reader';

const english = JSON.parse(readFileSync('src/assets/i18n/en.json', 'utf8'));

export interface Rows {
  type: ModelClass;
  rows: object[];
}

/** Rows of one table; columns that need a value and have none get an empty one. */
export const rowsOf = <T extends object>(type: ModelClass<T>, ...rows: Partial<T>[]): Rows => ({ type, rows });

export interface ScreenOptions {
  /** The signed-in user; without it Ann, who may do nothing special. */
  user?: Partial<Omit<User, 'permissions' | 'roles'>>;
  permissions?: string[];
  roles?: string[];
  edition?: 'sfa' | 'crm';
  rows?: Rows[];
  inputs?: Record<string, unknown>;
  /** Parts of the page's address. */
  params?: Record<string, string>;
  queryParams?: Record<string, string>;
  /** A link from outside the app leads to the page. */
  isLinked?: boolean;
  /** Take the place of what the screen would use, such as the position of the device. */
  providers?: Provider[];
}

interface LifeCycle {
  ionViewWillEnter?(): void;
  ionViewDidEnter?(): void;
  ionViewWillLeave?(): void;
  ionViewDidLeave?(): void;
}

/** Draws a screen in English on a database of its own, as the user sees it after entering. */
export async function openScreen<T>(page: Type<T>, options: ScreenOptions = {}) {
  const { permissions = [], roles = [], edition = 'sfa', rows = [], inputs = {}, providers = [] } = options;
  const { params = {}, queryParams = {} } = options;
  const overlays = new TestOverlays();
  const errors: unknown[] = [];
  const links: string[] = [];
  const visited: string[] = [];
  const snapshot = {
    ...{ params, queryParams, data: {} },
    ...{ paramMap: convertToParamMap(params), queryParamMap: convertToParamMap(queryParams) },
  };
  const route = Object.fromEntries(Object.entries(snapshot).map(([name, value]) => [name, of(value)]));
  environment.apploggw.enabled = false;
  TestBed.configureTestingModule({
    providers: [
      provideTestPlatform({ version: edition === 'sfa' ? 'sfa-1.0.0' : '1.0.0' }),
      [EmailComposer, KeyboardControl, NavigationLauncher, PhoneDialler],
      { provide: LinkOpener, useValue: { open: async (url: string) => void links.push(url) } },
      { provide: ErrorHandler, useValue: { handleError: (error: unknown) => errors.push(error) } },
      provideIonicAngular(uiKitConfig),
      provideRouter([{ path: '**', children: [] }]),
      provideTranslateService({ lang: 'en' }),
      provideTranslateLoader(EnglishTexts),
      { provide: Translator, useClass: NgxTranslator },
      { provide: Feedback, useExisting: UtilityService },
      { provide: ActivatedRoute, useValue: { ...route, snapshot } },
      overlays.providers,
      providers,
    ],
  });
  const get = TestBed.inject.bind(TestBed);
  const user = { username: 'ann', id: 7, fullname: 'Ann Lee', country_id: 1, ...options.user };
  const held = { permissions: { data: permissions }, roles: { data: roles } };
  await get(KeyValueStorage).set(USER_KEY, { ...user, ...held });
  const database = await get(DatabaseService).openDatabase(user.username);
  for (const { type, rows: records } of rows) await storeRows({ get }, type, records);
  await get(SyncService).setLatestSyncDateP(user);
  const state = get(AppStateService);
  await Promise.all([state.setAuthenticatedUser(), state.setAppAndDeviceInfo(), get(CurrentUser).loaded]);
  if (!options.isLinked) await get(Router).navigateByUrl('/');
  get(Router).events.subscribe(event => event instanceof NavigationStart && visited.push(event.url));

  const fixture = TestBed.createComponent(page);
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  const cycle = fixture.componentInstance as LifeCycle;
  const reader = new ScreenReader(fixture);
  const enter = async () => {
    cycle.ionViewWillEnter?.();
    cycle.ionViewDidEnter?.();
    await reader.settle();
  };
  await reader.settle();
  await enter();
  // Unless the test took them out, errors that only the log would hold are faults.
  onTestFinished(() => expect(errors).toEqual([]));

  return Object.assign(reader, {
    page: fixture.componentInstance,
    get,
    errors,
    enter,
    leave: async () => {
      cycle.ionViewWillLeave?.();
      cycle.ionViewDidLeave?.();
      await reader.settle();
    },
    /** The page is taken off the stack. */
    destroy: () => fixture.destroy(),
    /** The dialog that was opened last. */
    overlay: () => {
      const overlay = overlays.opened.at(-1);
      if (!overlay) throw new Error('No dialog was opened');
      return overlay;
    },
    overlays: overlays.opened,
    toasts: overlays.toasts,
    /** What the screen answered when it is a dialog itself. */
    answers: overlays.answers,
    /** Addresses of the pages that the screen led to, and what it handed to other apps. */
    visited,
    links,
    jobs: async () => (await database.getRepository(QueueJob).find()).map(({ payload_value }) => payload_value),
    store: <R extends object>(type: ModelClass<R>, ...records: Partial<R>[]) => storeRows({ get }, type, records),
    read: <R extends object>(type: ModelClass<R>, where: FindOptionsWhere<R> = {}) =>
      database.getRepository(type).findBy(where),
  });
}

class EnglishTexts extends TranslateLoader {
  getTranslation = () => of(english);
}
