import { Injectable } from '@angular/core';
import { type CameraOptions, DeviceCamera } from '../device-camera';
import { type PickerOptions, PicturePicker } from '../picture-picker';

const load = () => import('@capacitor/camera');

/** What the plugin reports as a failure when the user changes his mind; its older calls have no codes. */
export async function unlessCancelled<T>(work: Promise<T>): Promise<T | null> {
  const { CameraErrorCode } = await load();
  const cancelled: unknown[] = [CameraErrorCode.TakePhotoCancelled, CameraErrorCode.EditPhotoCancelled];
  return work.catch(error => {
    if (cancelled.includes(error?.code) || error?.message === 'User cancelled photos app') return null;
    throw error;
  });
}

@Injectable()
export class PluginCamera extends DeviceCamera {
  async takePicture({ quality, width, height, allowEdit, saveToAlbum }: CameraOptions): Promise<string | null> {
    const { Camera, EncodingType } = await load();
    const picture = await unlessCancelled(
      Camera.takePhoto({
        quality,
        targetWidth: width,
        targetHeight: height,
        encodingType: EncodingType.PNG,
        editable: allowEdit ? 'in-app' : 'no',
        saveToGallery: saveToAlbum,
      }),
    );
    return picture?.uri ?? null;
  }
}

/** Uses the plugin's older call: the newer one leaves pictures as large as they are. */
@Injectable()
export class PluginPicturePicker extends PicturePicker {
  async pickPictures({ quality, width, height, maximum }: PickerOptions): Promise<(string | null)[]> {
    const { Camera } = await load();
    const chosen = await unlessCancelled(Camera.pickImages({ quality, width, height, limit: maximum }));
    // Android takes a limit of one for none.
    return chosen?.photos.slice(0, maximum).map(({ path }) => path ?? null) ?? [];
  }
}
