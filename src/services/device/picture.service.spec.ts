/*
 * Runs the picture service against a replaced camera, picker, action sheet and alert, while
 * storage and files come from the test engine. `setUp` records each sheet that is presented and
 * each toast, and takes the user's answers to alerts from a queue. The tests press buttons by
 * calling the handlers of the last sheet, then look at what reached the callback, the toasts or
 * the files.
 */
import { ActionSheetController, AlertController, type ActionSheetOptions } from '@ionic/angular';
import { Feedback } from '../../core/feedback';
import { USER_KEY } from '../../core/signed-in-user';
import { DeviceCamera } from '../../platform/device-camera';
import { DeviceFiles } from '../../platform/device-files';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { PicturePicker, type PickerOptions } from '../../platform/picture-picker';
import { createEngine } from '../../testing/engine';
import { TestFeedback } from '../../testing/feedback';
import { splitPicturePath } from './picture-path';
import { PictureService } from './picture.service';
import { RestoredPictures } from './restored-pictures.service';

const RESTORED = 'file:///data/restored.jpg';
const LIBRARY = ['file:///gallery/a.PNG', 'file:///gallery/b.jpg'];

async function setUp({
  country_id = 1,
  library = LIBRARY as (string | null)[],
  takePicture = async (): Promise<string | null> => 'file:///tmp/a.png',
} = {}) {
  const sheets: ActionSheetOptions[] = [];
  const feedback = new TestFeedback();
  const create = async (options: ActionSheetOptions) => ({ present: async () => void sheets.push(options) });
  // Roles with which the coming alerts close, first in, first out. An alert without a queued
  // answer closes with an undefined role.
  const answers: string[] = [];
  const ask = async () => ({ present: async () => undefined, onDidDismiss: async () => ({ role: answers.shift() }) });
  // Cutting the list at `maximum` makes visible whether the service hands its limit on to the
  // picker.
  const pickPictures = async ({ maximum }: PickerOptions) => library.slice(0, maximum);
  // Reports a restored picture as soon as someone listens and returns the promise of `keep`, so
  // `listen()` resolves only after the path is stored.
  const onRestored = (keep: (path: string) => unknown) => keep(RESTORED);
  const { get } = await createEngine({}, [
    { provide: ActionSheetController, useValue: { create } },
    { provide: AlertController, useValue: { create: ask } },
    { provide: DeviceCamera, useValue: { takePicture, onRestored } },
    { provide: PicturePicker, useValue: { pickPictures } },
    { provide: Feedback, useValue: feedback },
  ]);
  // The service reads the user from storage: the country decides on the buttons, the name under
  // which key a restored picture lies.
  await get(KeyValueStorage).set(USER_KEY, { username: 'ann', country_id });
  const choices = () => sheets.at(-1)!.buttons as { text: string; handler?: () => void }[];
  return { answers, choices, feedback, files: get(DeviceFiles), get, service: get(PictureService), sheets };
}

test('offers camera and library, in one country the camera only', async () => {
  const { service, choices } = await setUp();
  const picked = (limit?: number) =>
    new Promise<string[]>(resolve => {
      // The sheet exists only once `addPictures` has resolved. Button 1 is the library, and the
      // promise resolves with what the callback receives.
      void service.addPictures(resolve, limit).then(() => choices()[1]!.handler!());
    });
  expect(await picked(1)).toEqual([LIBRARY[0]]);
  expect(await picked()).toEqual(LIBRARY);

  const limited = await setUp({ country_id: 44 });
  await limited.service.addPictures(() => undefined);
  expect(limited.choices().map(({ text }) => text)).toEqual(['pictures.takeAPicture', 'common.cancel']);
});

test('two quick taps open one choice', async () => {
  const { service, sheets } = await setUp();
  // Both calls start before either has shown its sheet, which is the moment when a second one
  // could slip in.
  await Promise.all([service.addPictures(() => undefined), service.addPictures(() => undefined)]);
  expect(sheets).toHaveLength(1);
});

test('one unreadable picture is told and leaves the others', async () => {
  // The picker reports a picture that it could not read as null in its place; the two around it
  // must arrive in their order.
  const { service, feedback } = await setUp({ library: [LIBRARY[0]!, null, LIBRARY[1]!] });
  const callback = vi.fn();
  await service.selectPictures(callback);
  expect(callback).toHaveBeenCalledWith(LIBRARY);
  expect(feedback.shown).toEqual(['pictures.message.unreadable']);
});

test('a failed camera is told, a cancelled one is not', async () => {
  const callback = vi.fn();
  const failed = await setUp({ takePicture: () => Promise.reject(new Error('broken')) });
  await failed.service.takePicture(callback);
  // Null from the camera means that the user took no picture, which is no error and shows nothing.
  const cancelled = await setUp({ takePicture: async () => null });
  await cancelled.service.takePicture(callback);
  expect([failed.feedback.shown, cancelled.feedback.shown]).toEqual([['pictures.message.takeError'], []]);
  expect(callback).not.toHaveBeenCalled();
});

test('a picture for which the app was ended is offered to its user until it or a new one is taken', async () => {
  const takePicture = vi.fn(async (): Promise<string | null> => 'file:///tmp/a.png');
  const { answers, get, service } = await setUp({ takePicture });
  // Signs the user in, takes a picture and gives the path that reached the callback, or undefined
  // if none did. The queue must be empty afterwards: a queued answer that was not used means that
  // the expected offer was not made.
  const take = async (username: string, answer?: string) => {
    await get(KeyValueStorage).set(USER_KEY, { username });
    if (answer) answers.push(answer);
    const taken: string[] = [];
    await service.takePicture(uris => taken.push(...uris));
    expect(answers).toEqual([]);
    return taken[0];
  };
  // The picture is stored for ann, who is signed in at this moment, so bob gets the camera at
  // once. For ann it survives a tap beside the alert and a refusal followed by a cancelled camera;
  // only the confirmed offer hands it over and ends it.
  await get(RestoredPictures).listen();
  expect(await take('bob')).toBe('file:///tmp/a.png');
  expect(await take('ann', 'backdrop')).toBeUndefined();
  takePicture.mockResolvedValueOnce(null);
  expect(await take('ann', 'cancel')).toBeUndefined();
  expect(await take('ann', 'confirm')).toBe(RESTORED);
  expect(await take('ann')).toBe('file:///tmp/a.png');

  // Another restored picture, this time refused: the new one from the camera reaches the callback,
  // and then the stored one is forgotten.
  await get(RestoredPictures).listen();
  expect(await take('ann', 'cancel')).toBe('file:///tmp/a.png');
  expect(await take('ann')).toBe('file:///tmp/a.png');
});

test('copies a picture under the name of its record', async () => {
  const { service, files, feedback } = await setUp();
  await files.write(LIBRARY[0]!, new Blob(['picture']));
  const copy = await service.savePictureInLibrary({ ...splitPicturePath(LIBRARY[0]!), relatedModelUuid: 'visit-1' });
  // The name consists of the record's uuid, a random part of 12 characters and the extension with
  // its capitals kept.
  expect(copy!.name).toMatch(/^visit-1_[0-9a-z]{10,}\.PNG$/);
  expect(await (await files.read(`file:///data/${copy!.name}`)).text()).toBe('picture');

  // Nothing was written at this address, so the copy fails with the general message. The mocked
  // error below names a full storage and must get the message for that instead.
  const gone = { ...splitPicturePath('/gallery/gone.png'), relatedModelUuid: 'visit-1' };
  expect(await service.savePictureInLibrary(gone)).toBeUndefined();
  vi.spyOn(files, 'copy').mockRejectedValue(new Error('write failed: ENOSPC (No space left on device)'));
  expect(await service.savePictureInLibrary(gone)).toBeUndefined();
  expect(feedback.shown).toEqual(['pictures.message.copyError', 'message.error.storageFull']);
});

test('writes a JPEG over the old one and rejects when it cannot', async () => {
  const { service, files } = await setUp();
  await files.write('file:///data/a.jpg', new Blob(['old']));
  // These two bytes are not valid UTF-8. Comparing as latin1 shows that each byte came through the
  // base64 text and the blob unchanged.
  await service.saveBase64JPGInLibrary(`data:image/jpeg;base64,${btoa('\xff\xd8new')}`, 'a.jpg');
  const written = await files.read('file:///data/a.jpg');
  expect([written.type, Buffer.from(await written.arrayBuffer()).toString('latin1')]).toEqual([
    'image/jpeg',
    '\xff\xd8new',
  ]);
  // The name leads out of the data directory, so `dataFilePath` refuses it, and the caller must
  // hear of it.
  await expect(service.saveBase64JPGInLibrary('data:image/jpeg;base64,AAAA', '../a.jpg')).rejects.toThrow();
});
