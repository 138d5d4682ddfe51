import { Injectable } from '@angular/core';
import { type CameraOptions, DeviceCamera } from '../device-camera';
import { type PickerOptions, PicturePicker } from '../picture-picker';

const load = () => import('@capacitor/camera');

/** What the plugin reports as a failure when the user changes his mind. */
async function unlessCancelled<T>(work: Promise<T>): Promise<T | null> {
  const { CameraErrorCode } = await load();
  const cancelled: unknown[] = [
    CameraErrorCode.TakePhotoCancelled,
    CameraErrorCode.EditPhotoCancelled,
    CameraErrorCode.ChooseMediaCancelled,
  ];
  return work.catch(error => {
    if (cancelled.includes(error?.code)) return null;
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

@Injectable()
export class PluginPicturePicker extends PicturePicker {
  async pickPictures({ quality, width, height, maximum }: PickerOptions): Promise<(string | null)[]> {
    const { Camera, MediaTypeSelection } = await load();
    const chosen = await unlessCancelled(
      Camera.chooseFromGallery({
        mediaType: MediaTypeSelection.Photo,
        allowMultipleSelection: maximum > 1,
        limit: maximum,
        quality,
        targetWidth: width,
        targetHeight: height,
      }),
    );
    return chosen?.results.map(({ uri }) => uri ?? null) ?? [];
  }
}
