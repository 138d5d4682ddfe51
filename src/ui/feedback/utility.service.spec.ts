import { AlertController, LoadingController, ToastController, type ToastOptions } from '@ionic/angular';
import { LoggerService } from '../../core/logger.service';
import { Translator } from '../../core/translator';
import { createEngine } from '../../testing/engine';
import { UtilityService } from './utility.service';

/** Takes its time for everything, as animations do. */
class Toasts {
  showing: ToastOptions[] = [];
  shown: ToastOptions[] = [];

  async create(options: ToastOptions) {
    await Promise.resolve();
    const dismiss = async () => void (this.showing = this.showing.filter(toast => toast !== options));
    const present = async () => void [this.showing, this.shown].forEach(list => list.push(options));
    return { ...options, present, dismiss };
  }

  async getTop() {
    const top = this.showing.at(-1);
    return top && { dismiss: async () => void this.showing.pop() };
  }
}

async function setUp() {
  const toasts = new Toasts();
  const translate = async (key: string) => key;
  const { get } = await createEngine({}, [
    { provide: ToastController, useValue: toasts },
    { provide: Translator, useValue: { translate } },
    ...[AlertController, LoadingController].map(provide => ({ provide, useValue: {} })),
  ]);
  return { toasts, utility: get(UtilityService), logger: get(LoggerService) };
}

test('of several toasts the last one stays', async () => {
  const { toasts, utility } = await setUp();
  ['one', 'two', 'three'].forEach(key => utility.presentI18nToast(key));
  await vi.waitUntil(() => toasts.showing[0]?.message === 'three');
  expect(toasts.showing).toHaveLength(1);
});

test('what several screens report at once is shown once', async () => {
  const { toasts, utility } = await setUp();
  ['offline', 'offline', 'offline'].forEach(key => utility.presentI18nToast(key, undefined, false));
  await vi.waitUntil(() => toasts.shown.length);
  await utility.presentToast({ message: 'offline' });
  expect(toasts.shown).toHaveLength(1);
});

test('what happens again right after its message was taken back is told again', async () => {
  const { toasts, utility } = await setUp();
  await utility.presentToast({ message: 'wrong password' });
  await (await toasts.getTop())!.dismiss();
  await utility.presentToast({ message: 'wrong password' });
  expect(toasts.showing).toHaveLength(1);
});

test('an unexpected error is logged, and its toast names the entry', async () => {
  const { toasts, utility, logger } = await setUp();
  const logged = vi.spyOn(logger, 'error').mockResolvedValue('1a2b3c4d');
  const error = new Error('boom');
  expect(await utility.handleError(error, 'orders')).toBe(error);
  await vi.waitUntil(() => toasts.shown.length);
  expect(logged.mock.calls[0][0]).toMatchObject({ section: 'orders' });
  expect(toasts.shown[0]).toMatchObject({ color: 'danger', message: expect.stringContaining('<b>1a2b3c4d</b>') });
});

test('a missing database is a warning without a toast', async () => {
  const { toasts, utility, logger } = await setUp();
  const [warn, error] = [vi.spyOn(logger, 'warn'), vi.spyOn(logger, 'error')];
  await utility.handleError(new Error('ConnectionNotFoundError: Connection "default" was not found'));
  expect([warn.mock.calls.length, error.mock.calls.length, toasts.shown.length]).toEqual([1, 0, 0]);
});

test('times are told in the zone of the user', async () => {
  const { utility } = await setUp();
  const zoned = utility.convertFromUTCToTimezone({ utcDate: '2024-01-15 12:00:00', timeZone: 'Europe/Amsterdam' });
  expect(zoned).toBe('2024-01-15 13:00:00');
});
