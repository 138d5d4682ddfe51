import { ModalController, ToastController } from '@ionic/angular';
import { createEngine } from '../../testing/engine';
import { UtilityService } from '../feedback/utility.service';
import { Overlays } from './overlays.service';

test.each([
  ['waits for "OK" goes', undefined, '', 1],
  ['closes by itself stays', 5000, '', 0],
  ['closes by itself goes where it would cover the buttons', 5000, 'bottom-popup', 1],
])('a message that %s when a dialog opens', async (_what, duration, cssClass, times) => {
  const dismiss = vi.fn();
  const modal = Object.assign(new EventTarget(), {
    cssClass,
    present: async () => undefined,
    dismiss: async () => true,
    onDidDismiss: async () => ({}),
  });
  const { get } = await createEngine({}, [
    { provide: ModalController, useValue: { create: async () => modal } },
    { provide: ToastController, useValue: { getTop: async () => ({ duration, dismiss }) } },
    { provide: UtilityService, useValue: {} },
  ]);
  await get(Overlays).open(class {} as never, {}, cssClass);
  expect(dismiss).toHaveBeenCalledTimes(times);
});

test('a tap in a dialog that still moves in opens the next one, a second tap behind it does not', async () => {
  const modals: EventTarget[] = [];
  const create = async () => {
    const modal = Object.assign(new EventTarget(), {
      // On a slow phone it moves for a long time.
      present: () => new Promise<void>(() => undefined),
      onDidDismiss: () => new Promise<void>(() => undefined),
    });
    modals.push(Object.assign(modal, { dismiss: async () => true }));
    return modal;
  };
  const { get } = await createEngine({}, [
    { provide: ModalController, useValue: { create } },
    { provide: ToastController, useValue: { getTop: async () => undefined } },
    { provide: UtilityService, useValue: {} },
  ]);
  const settled = () => new Promise(resolve => setTimeout(resolve));
  const tap = async () => {
    void get(Overlays).open(class {} as never);
    await settled();
  };
  await tap();
  await tap();
  expect(modals).toHaveLength(1);
  modals[0]!.dispatchEvent(new Event('willPresent'));
  await settled();
  await tap();
  expect(modals).toHaveLength(2);
});
