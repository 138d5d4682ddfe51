import type { DeviceFiles } from '../../platform/device-files';

const PLAIN_NAME = /^[\w-][\w.-]*$/;
const SUFFIX_LENGTH = 12;

/** Where a file of this name lies. Names reach the device in records too: none may lead out of the data directory. */
export async function dataFilePath(files: DeviceFiles, name: string | null): Promise<string> {
  if (!name || !PLAIN_NAME.test(name)) throw new Error(`"${name}" is not the name of a data file`);
  return (await files.dataDirectory()) + name;
}

/** A new name that tells to which record the file belongs. */
export function newFileName(recordUuid: string, extension = ''): string {
  const digits = [...crypto.getRandomValues(new Uint8Array(SUFFIX_LENGTH))].map(byte => (byte % 36).toString(36));
  const plain = (text: string) => text.replace(/[^\w-]/g, '');
  return `${plain(recordUuid)}_${digits.join('')}${extension && `.${plain(extension)}`}`;
}
