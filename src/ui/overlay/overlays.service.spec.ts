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
  const modal = { cssClass, present: async () => undefined, dismiss: async () => true, onDidDismiss: async () => ({}) };
  const { get } = await createEngine({}, [
    { provide: ModalController, useValue: { create: async () => modal } },
    { provide: ToastController, useValue: { getTop: async () => ({ duration, dismiss }) } },
    { provide: UtilityService, useValue: {} },
  ]);
  await get(Overlays).open(class {} as never, {}, cssClass);
  expect(dismiss).toHaveBeenCalledTimes(times);
});
