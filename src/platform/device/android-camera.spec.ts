import { AndroidCamera } from './android-camera';

const PICTURES = 'file:///storage/emulated/0/Android/data/app/files/Pictures';
const OPTIONS = { quality: 70, width: 800, height: 800, allowEdit: false, saveToAlbum: true };

const device = vi.hoisted(() => ({
  files: new Set<string>(),
  getPhoto: async (): Promise<{ path: string }> => Promise.reject(new Error('User cancelled photos app')),
  /** What came before anybody listened. */
  retained: [] as object[],
}));

vi.mock('@capacitor/camera', () => ({
  Camera: { getPhoto: () => device.getPhoto() },
  CameraErrorCode: { TakePhotoCancelled: 'OS-PLUG-CAMR-0006', EditPhotoCancelled: 'OS-PLUG-CAMR-0013' },
  CameraResultType: {},
  CameraSource: {},
}));
vi.mock('@capacitor/app', () => ({
  App: {
    addListener: async (name: string, listener: (event: object) => void) => {
      if (name === 'appRestoredResult') device.retained.forEach(listener);
    },
  },
}));
vi.mock('@capacitor/filesystem', () => ({
  Directory: { Cache: 'cache', Data: 'data', External: 'external' },
  Filesystem: {
    copy: async ({ from, directory, to, toDirectory }: Record<string, string>) => {
      if (!device.files.has(`${directory}/${from}`)) throw new Error(`There is no file ${from}`);
      device.files.add(`${toDirectory}/${to}`);
      return { uri: `file:///${toDirectory}/${to}` };
    },
    deleteFile: async ({ path, directory }: Record<string, string>) => device.files.delete(`${directory}/${path}`),
  },
}));

test('a picture leaves the folder that nobody clears up; a cancelled one is none', async () => {
  const camera = new AndroidCamera();
  expect(await camera.takePicture(OPTIONS)).toBeNull();
  device.files = new Set(['external/Pictures/a.jpg']);
  device.getPhoto = async () => ({ path: `${PICTURES}/a.jpg` });
  expect(await camera.takePicture(OPTIONS)).toBe('file:///cache/a.jpg');
  expect([...device.files]).toEqual(['cache/a.jpg']);
  device.getPhoto = () => Promise.reject(new Error('User denied access to camera'));
  await expect(camera.takePicture(OPTIONS)).rejects.toThrow('denied');
});

test('a picture for which the app was ended comes among its data, a cancelled one does not', async () => {
  device.files = new Set(['external/Pictures/b.jpg']);
  device.retained = [
    { pluginId: 'Camera', methodName: 'getPhoto', success: false, error: { message: 'User cancelled photos app' } },
    { pluginId: 'Camera', methodName: 'getPhoto', success: true, data: { path: `${PICTURES}/b.jpg`, format: 'jpeg' } },
  ];
  const kept = await new Promise(resolve => void new AndroidCamera().onRestored(resolve));
  expect([kept, ...device.files]).toEqual(['file:///data/b.jpg', 'data/b.jpg']);
});
