import type { PictureSize } from './device-camera';

export interface PickerOptions extends PictureSize {
  maximum: number;
}

export abstract class PicturePicker {
  /** Paths of the pictures' files; none when the user cancels. */
  abstract pickPictures(options: PickerOptions): Promise<string[]>;
}
