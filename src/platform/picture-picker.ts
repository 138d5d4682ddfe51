import type { PictureSize } from './device-camera';

export interface PickerOptions extends PictureSize {
  maximum: number;
}

export abstract class PicturePicker {
  /** Paths of the pictures' files, null for one that can't be read; none when the user cancels. */
  abstract pickPictures(options: PickerOptions): Promise<(string | null)[]>;
}
