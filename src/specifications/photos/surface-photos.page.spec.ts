import { SpecificationSurface } from '../../data/entities/projects';
import { Attachment, SpecificationAttachmentType } from '../../data/entities/tasks';
import { DeviceCamera } from '../../platform/device-camera';
import { DeviceFiles } from '../../platform/device-files';
import { PicturePicker } from '../../platform/picture-picker';
import { openScreen, rowsOf } from '../../testing/screen';
import { metaOf } from './photo-order';
import { SurfacePhotosPage } from './surface-photos.page';

const PICKED = ['a', 'lost', 'b'].map(name => `file:///library/${name}.png`);
const photo = (uuid: string, caption: string, weight: number) => ({
  ...{ uuid, related_model_uuid: 'wall', type_id: SpecificationAttachmentType.SPECIFICATION_SURFACE_PHOTO },
  ...{ file_path: `${uuid}.png`, meta: metaOf(caption, weight) },
});

async function open(...photos: Partial<Attachment>[]) {
  const screen = await openScreen(SurfacePhotosPage, {
    edition: 'crm',
    params: { uuid: 'building', surfaceUuid: 'wall' },
    rows: [rowsOf(SpecificationSurface, { uuid: 'wall', name: 'Wall' }), rowsOf(Attachment, ...photos)],
    providers: [
      { provide: DeviceCamera, useValue: {} },
      { provide: PicturePicker, useValue: { pickPictures: async () => PICKED } },
    ],
  });
  const captions = () => screen.texts('figcaption');
  return Object.assign(screen, { captions });
}

test('photos are added behind the others, moved and deleted', async () => {
  const screen = await open(photo('two', 'Rot <b>here</b>', 4), photo('one', 'Door', 3));
  expect(screen.captions()).toEqual(['Door', 'Rot <b>here</b>']);
  await screen.tap('Move one place on');
  expect(screen.captions()).toEqual(['Rot <b>here</b>', 'Door']);

  for (const uri of [PICKED[0], PICKED[2]]) await screen.get(DeviceFiles).write(uri, new Blob(['x']));
  await screen.tap('Add photos');
  await screen.overlay().press('Select from library');
  await screen.settle();
  expect(screen.captions()).toHaveLength(4);
  const stored = await screen.read(Attachment);
  expect(stored.map(({ meta }) => JSON.parse(meta!)[1].weight).sort()).toEqual([3, 4, 5, 7]);
  expect(screen.toasts).toEqual(['Error copying the image to the library.']);

  await screen.tap('Delete');
  expect(screen.overlay().text).toContain('&lt;b&gt;here');
  await screen.overlay().press('Yes');
  await screen.settle();
  expect(screen.captions()[0]).toBe('Door');
  expect(await screen.read(Attachment, { uuid: 'two' })).toEqual([]);
});

test('photos that came without an order keep the one that they are given', async () => {
  const screen = await open(...['a', 'b', 'c'].map(name => photo(name, name, 100)));
  await screen.tap('Move one place back');
  expect(screen.captions()).toEqual(['b', 'a', 'c']);
});
