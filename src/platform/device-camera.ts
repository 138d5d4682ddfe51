export interface PictureSize {
  quality: number;
  width: number;
  height: number;
}

export interface CameraOptions extends PictureSize {
  allowEdit: boolean;
  saveToAlbum: boolean;
}

export abstract class DeviceCamera {
  /** Path of the picture's file; null when the user cancels. */
  abstract takePicture(options: CameraOptions): Promise<string | null>;
}
