import { inject, Injectable } from '@angular/core';
import { type CameraOptions, DeviceCamera, type PictureSize } from '../device-camera';
import { DeviceFiles } from '../device-files';
import { type PickerOptions, PicturePicker } from '../picture-picker';

/**
 * The file dialogue; a phone's browser opens its camera instead when asked to capture. Neither opens long after a tap,
 * and no event tells so.
 */
function choosePictures(settings: { multiple?: boolean; capture?: string }): Promise<File[]> {
  return new Promise(resolve => {
    if (navigator.userActivation?.isActive === false) return resolve([]);
    const input = Object.assign(document.createElement('input'), { type: 'file', accept: 'image/*', ...settings });
    input.onchange = () => resolve([...(input.files ?? [])]);
    input.oncancel = () => resolve([]);
    input.click();
  });
}

async function fitPicture(picture: Blob, type: string, { width, height, quality }: PictureSize): Promise<Blob> {
  const bitmap = await createImageBitmap(picture);
  const scale = Math.min(1, width / bitmap.width, height / bitmap.height);
  const canvas = new OffscreenCanvas(Math.round(bitmap.width * scale), Math.round(bitmap.height * scale));
  canvas.getContext('2d')!.drawImage(bitmap, 0, 0, canvas.width, canvas.height);
  bitmap.close();
  return canvas.convertToBlob({ type, quality: quality / 100 });
}

async function storePicture(files: DeviceFiles, picture: Blob, extension: 'png' | 'jpeg'): Promise<string> {
  const path = `file:///temporary/${crypto.randomUUID()}.${extension}`;
  await files.write(path, picture);
  return path;
}

@Injectable()
export class BrowserCamera extends DeviceCamera {
  private readonly files = inject(DeviceFiles);

  async takePicture(options: CameraOptions): Promise<string | null> {
    const [picture] = await choosePictures({ capture: 'environment' });
    return picture ? storePicture(this.files, await fitPicture(picture, 'image/png', options), 'png') : null;
  }
}

@Injectable()
export class BrowserPicturePicker extends PicturePicker {
  private readonly files = inject(DeviceFiles);

  async pickPictures(options: PickerOptions): Promise<(string | null)[]> {
    const pictures = await choosePictures({ multiple: options.maximum > 1 });
    const taken = pictures.slice(0, options.maximum);
    return Promise.all(
      taken.map(async picture => {
        const fitted = await fitPicture(picture, 'image/jpeg', options).catch(() => null);
        return fitted && storePicture(this.files, fitted, 'jpeg');
      }),
    );
  }
}
