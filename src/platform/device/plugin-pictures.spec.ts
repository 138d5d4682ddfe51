import { PluginPicturePicker } from './plugin-pictures';

const OPTIONS = { quality: 70, width: 800, height: 800, maximum: 1 };

const chosen = vi.hoisted(() => ({ names: ['a', 'b'] }));

vi.mock('@capacitor/camera', () => ({
  CameraErrorCode: { TakePhotoCancelled: 'OS-PLUG-CAMR-0006', EditPhotoCancelled: 'OS-PLUG-CAMR-0013' },
  /** Its newer call for this has no size. */
  Camera: {
    pickImages: async ({ width }: { width: number }) => {
      if (!chosen.names.length) throw new Error('User cancelled photos app');
      return { photos: chosen.names.map(name => ({ path: `file:///cache/${name}-${width}.jpeg` })) };
    },
  },
}));

test('chosen pictures are no larger and no more than asked for; a cancelled choice is none', async () => {
  const picker = new PluginPicturePicker();
  expect(await picker.pickPictures(OPTIONS)).toEqual(['file:///cache/a-800.jpeg']);
  chosen.names = [];
  expect(await picker.pickPictures(OPTIONS)).toEqual([]);
});
