/** Paths are whole. A directory's path ends in "/", so directory + name is the path of a file. */
export abstract class DeviceFiles {
  abstract dataDirectory(): Promise<string>;
  abstract exists(path: string): Promise<boolean>;
  abstract copy(from: string, to: string): Promise<void>;
  abstract move(from: string, to: string): Promise<void>;
  /** Replaces a file of that name. */
  abstract write(path: string, content: Blob): Promise<void>;
  abstract read(path: string): Promise<Blob>;
  /** False when there was no such file. */
  abstract remove(path: string): Promise<boolean>;
  /** An address that the page can show, in an image for instance. */
  abstract toWebUrl(path: string): Promise<string>;
}
