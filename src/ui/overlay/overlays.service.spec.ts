import { ModalController, ToastController } from '@ionic/angular';
import { createEngine } from '../../testing/engine';
import { UtilityService } from '../feedback/utility.service';
import { Overlays } from './overlays.service';

test.each([
  ['waits for "OK" goes', undefined, 1],
  ['closes by itself stays', 5000, 0],
])('a message that %s when a dialog opens', async (_what, duration, times) => {
  const dismiss = vi.fn();
  const modal = { present: async () => undefined, dismiss: async () => true, onDidDismiss: async () => ({}) };
  const { get } = await createEngine({}, [
    { provide: ModalController, useValue: { create: async () => modal } },
    { provide: ToastController, useValue: { getTop: async () => ({ duration, dismiss }) } },
    { provide: UtilityService, useValue: {} },
  ]);
  await get(Overlays).open(class {} as never);
  expect(dismiss).toHaveBeenCalledTimes(times);
});
