import { Injectable } from '@angular/core';
import { type CameraOptions, DeviceCamera } from '../device-camera';
import { unlessCancelled } from './plugin-pictures';

/** The plugin leaves pictures where nobody clears up. By their whole path they are read only with the user's leave. */
async function bringIn(picture: string, place: 'Cache' | 'Data'): Promise<string> {
  const { Directory, Filesystem } = await import('@capacitor/filesystem');
  const name = picture.split('/').at(-1)!;
  const [path, directory] = [`Pictures/${name}`, Directory.External];
  const { uri } = await Filesystem.copy({ from: path, directory, to: name, toDirectory: Directory[place] });
  await Filesystem.deleteFile({ path, directory });
  return uri;
}

/**
 * Uses the plugin's older call: the newer one hands nothing over when the app was ended meanwhile, and leaves pictures as
 * large as the camera makes them.
 */
@Injectable()
export class AndroidCamera extends DeviceCamera {
  async takePicture({ quality, width, height, saveToAlbum }: CameraOptions): Promise<string | null> {
    const { Camera, CameraResultType, CameraSource } = await import('@capacitor/camera');
    const picture = await unlessCancelled(
      Camera.getPhoto({
        source: CameraSource.Camera,
        resultType: CameraResultType.Uri,
        quality,
        width,
        height,
        saveToGallery: saveToAlbum,
      }),
    );
    return picture && bringIn(picture.path!, 'Cache');
  }

  override async onRestored(keep: (path: string) => unknown): Promise<void> {
    const { App } = await import('@capacitor/app');
    await App.addListener('appRestoredResult', async ({ pluginId, success, data }) => {
      if (pluginId === 'Camera' && success) await keep(await bringIn(data.path, 'Data'));
    });
  }
}
