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

  /**
   * Android may end the app while its camera is open. At the next start the picture's file comes to the callback, among
   * the app's own data.
   */
  onRestored(_keep: (path: string) => unknown): unknown {
    return undefined;
  }
}
