/*
 * Drives the modal through its buttons with a camera stub that hands back the same path for each
 * photo, then compares the stored attachments, the queued jobs, the toasts and the answers. `open`
 * seeds the attachment rows and writes the file behind that path.
 */
import { Attachment, AttachmentType } from '../../../data/entities/tasks';
import { DeviceCamera } from '../../../platform/device-camera';
import { DeviceFiles } from '../../../platform/device-files';
import { PicturePicker } from '../../../platform/picture-picker';
import { openScreen, rowsOf } from '../../../testing/screen';
import { CheckPictureModal } from './check-picture.modal';

const TAKEN = 'file:///camera/new.png';
const OLD = { uuid: 'old', related_model_uuid: 'row', file_path: 'old.png', synced_at: '2024-01-01 00:00:00' };

async function open(...photos: Partial<Attachment>[]) {
  const screen = await openScreen(CheckPictureModal, {
    inputs: { accountProductClusterUuid: 'row', accountProductClusterName: 'Wall Putty' },
    rows: [rowsOf(Attachment, ...photos)],
    providers: [
      { provide: DeviceCamera, useValue: { takePicture: async () => TAKEN } },
      { provide: PicturePicker, useValue: {} },
    ],
  });
  // The stub returns a path only, so the file has to exist before a save can copy it; the second
  // test removes it to make the copy fail.
  await screen.get(DeviceFiles).write(TAKEN, new Blob(['x']));
  return screen;
}

test('a new photo takes the place of the old one when it is saved', async () => {
  const screen = await open(OLD);
  await screen.tap('Take picture');
  await screen.tap('Delete');
  // Delete has dropped the unsaved photo alone, so the old one has no job yet and Save has nothing
  // to work on.
  expect(await screen.jobs()).toEqual([]);
  await expect(screen.tap('Save')).rejects.toThrow('disabled');
  await screen.tap('Take picture');
  await screen.tap('Save');
  const [old, fresh] = await screen.read(Attachment);
  expect(old.deleted_at).toBeTruthy();
  expect(fresh).toMatchObject({ related_model_uuid: 'row', type_id: AttachmentType.ACCOUNT_PRODUCT_CLUSTER });
  expect(fresh.file_path).toMatch(/^row_\w+\.png$/);
  // The job of the new photo comes ahead of the one that removes the old.
  expect((await screen.jobs()).map(({ eventParams }) => eventParams!['uuid'])).toEqual([fresh.uuid, 'old']);
  expect(screen.answers).toHaveLength(1);
});

test('a picture that cannot be copied leaves the stored one', async () => {
  const screen = await open(OLD);
  await screen.get(DeviceFiles).remove(TAKEN);
  await screen.tap('Take picture');
  await screen.tap('Save');
  expect(screen.toasts).toEqual(['Error copying the image to the library.']);
  expect(await screen.read(Attachment)).toMatchObject([{ uuid: 'old', deleted_at: null }]);
  expect(screen.answers).toEqual([]);
});
