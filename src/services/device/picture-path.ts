export interface PictureLocation {
  /** Address of the directory, with "/" at its end. */
  picturePath: string;
  pictureFileName: string;
}

/** Takes the address that a camera or picker gave apart, as `savePictureInLibrary` wants it. */
export function splitPicturePath(uri: string): PictureLocation {
  const directory = uri.slice(0, uri.lastIndexOf('/') + 1);
  return {
    picturePath: directory.startsWith('file://') ? directory : `file://${directory}`,
    pictureFileName: uri.split(/[\\/]/).at(-1)!,
  };
}
