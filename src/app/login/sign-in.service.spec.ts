import { MenuController, NavController, ToastController } from '@ionic/angular';
import { TranslateService } from '@ngx-translate/core';
import { type Observable, of, throwError } from 'rxjs';
import { startBackend, type RunningBackend } from '../../../backend/server';
import { demoData } from '../../../backend/testing';
import { environment, useBackEndsBelow } from '../../core/environment';
import { Events } from '../../core/events';
import { Feedback } from '../../core/feedback';
import { TOKEN_KEY, USER_KEY } from '../../core/signed-in-user';
import { type BrowserWindowOptions, InAppBrowser } from '../../platform/in-app-browser';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { createEngine } from '../../testing/engine';
import { SignInService } from './sign-in.service';

let backend: RunningBackend;
let token: string;

beforeAll(async () => {
  environment.apploggw.enabled = false;
  const user = (username: string, id: number, values: object) => {
    const name = { firstname: username, lastname: '', fullname: username, email: '', roles: [] };
    return { uuid: `user-${username}`, id, username, country_id: 1, ...name, ...values };
  };
  const users = [
    user('ann', 1, { permissions: ['login_brisco_app'], language_id: 80010 }),
    user('ben', 2, { permissions: ['login_tarvik_sfa_app'] }),
  ];
  backend = await startBackend({ data: demoData({ users }) });
  useBackEndsBelow(backend.url);
  const page = await fetch(`${backend.url}/auth/auth/login/azure?username=ann`);
  token = page.headers.get('set-cookie')!.split(/[=;]/)[1];
});

afterAll(() => backend.close());

/** The CRM edition, on whose login screen one of the two ways is taken. */
async function openLogin() {
  let window: BrowserWindowOptions = {};
  const feedback = {
    presentI18nToast: vi.fn(),
    presentI18nLoadingP: async () => ({ dismiss: async () => true }),
    handleError: vi.fn(),
  };
  const texts = { use: vi.fn((): Observable<object> => of({})) };
  const takenBack = vi.fn(async () => true);
  const navigation = { navigateRoot: vi.fn(async () => true) };
  const close = vi.fn(async () => undefined);
  const { get } = await createEngine({ version: '1.0.0' }, [
    { provide: Feedback, useValue: feedback },
    { provide: TranslateService, useValue: texts },
    { provide: MenuController, useValue: { enable: async () => undefined } },
    { provide: NavController, useValue: navigation },
    { provide: ToastController, useValue: { getTop: async () => ({ dismiss: takenBack }) } },
    { provide: InAppBrowser, useValue: { open: async (_url: string, options: typeof window) => (window = options) } },
  ]);
  const logged = vi.fn();
  get(Events).subscribe('user:logged', ({ username }) => logged(username));
  const loadPage = (cookies: string) => window.onLoadStop!({ readCookies: async () => [cookies], close });
  return {
    signIn: get(SignInService),
    storage: get(KeyValueStorage),
    feedback,
    navigation,
    logged,
    loadPage,
    close,
    takenBack,
    texts,
  };
}

test('a first sign-in opens the app in the language of the user', async () => {
  const { signIn, storage, navigation, logged } = await openLogin();
  await signIn.login('ann', 'demo1234');
  expect(logged).toHaveBeenCalledExactlyOnceWith('ann');
  expect(navigation.navigateRoot).toHaveBeenCalledWith('/');
  expect(await storage.get('ann.settings.language')).toBe('fr');
});

test('who may not use this edition leaves nothing behind', async () => {
  const { signIn, storage, feedback, logged } = await openLogin();
  await signIn.login('ben', 'demo1234');
  expect(feedback.presentI18nToast).toHaveBeenCalledWith('authentication.message.info.noAccess', 'warning');
  expect(logged).not.toHaveBeenCalled();
  expect([await storage.get(USER_KEY), await storage.get(TOKEN_KEY)]).toEqual([null, null]);
});

test('a wrong password is told, until the next attempt', async () => {
  const { signIn, feedback, navigation, takenBack } = await openLogin();
  await signIn.login('ann', 'wrong password');
  expect(feedback.presentI18nToast).toHaveBeenCalledWith('authentication.message.error.unsucessfulLogin', 'danger');
  expect(navigation.navigateRoot).not.toHaveBeenCalled();
  takenBack.mockClear();
  await signIn.login('ann', 'demo1234');
  expect(takenBack).toHaveBeenCalledOnce();
});

test('a server out of reach and a full disk are no wrong password', async () => {
  const { signIn, feedback, storage } = await openLogin();
  backend.switches.fault({ path: '/api/whoami', times: 1, status: 503 });
  await signIn.login('ann', 'demo1234');
  const full = new DOMException('The quota has been exceeded.', 'QuotaExceededError');
  vi.spyOn(storage, 'set').mockRejectedValueOnce(full);
  await signIn.login('ann', 'demo1234');
  expect(feedback.presentI18nToast.mock.calls).toEqual([['message.info.internet.needed', 'danger']]);
  expect(feedback.handleError).toHaveBeenCalledExactlyOnceWith(full, 'login', 'message.error.api');
});

test('a sign-in that fails half way leaves no token behind', async () => {
  const { signIn, storage, loadPage, close } = await openLogin();
  backend.switches.fault({ path: '/api/whoami', times: 2, status: 503 });
  await signIn.login('ann', 'demo1234');
  expect(await storage.get(TOKEN_KEY)).toBeNull();
  await signIn.azureADLogin();
  loadPage(`varnhold-jwt-public=${token}`);
  await vi.waitFor(() => expect(close).toHaveBeenCalledOnce());
  expect(await storage.get(TOKEN_KEY)).toBeNull();
});

test('a language whose texts cannot be loaded is not kept, and the user gets in', async () => {
  const { signIn, storage, logged, texts } = await openLogin();
  texts.use.mockReturnValue(throwError(() => new Error('offline')));
  await signIn.login('ann', 'demo1234');
  expect(logged).toHaveBeenCalledOnce();
  expect(await storage.get('ann.settings.language')).toBeNull();
});

test('single sign-on takes the token from its cookie, also after an attempt that failed', async () => {
  const { signIn, logged, loadPage, close } = await openLogin();
  await signIn.azureADLogin();
  loadPage('session=1');
  loadPage('session=1; varnhold-jwt-public=expired');
  await vi.waitFor(() => expect(close).toHaveBeenCalledOnce());
  expect(logged).not.toHaveBeenCalled();

  await signIn.azureADLogin();
  loadPage(`session=1; varnhold-jwt-public=${token}; theme=dark`);
  loadPage(`session=1; varnhold-jwt-public=${token}; theme=dark`);
  await vi.waitFor(() => expect(close).toHaveBeenCalledTimes(2));
  expect(logged).toHaveBeenCalledExactlyOnceWith('ann');
});
