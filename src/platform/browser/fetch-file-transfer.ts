import { inject, Injectable } from '@angular/core';
import { DeviceFiles } from '../device-files';
import { downloadBytes } from '../download';
import { type FileDownload, FileTransfer, type FileUpload, PATIENCE } from '../file-transfer';
import { exchange } from '../http-client';

/** Bytes a second on the slowest network that is worth waiting for. */
const SLOWEST = 4000;

@Injectable()
export class FetchFileTransfer extends FileTransfer {
  private readonly files = inject(DeviceFiles);

  async upload({
    filePath,
    url,
    fieldName = 'file',
    fileName,
    mimeType,
    params,
    headers,
  }: FileUpload): Promise<string> {
    const content = await this.files.read(filePath);
    const body = new FormData();
    for (const [name, value] of Object.entries(params ?? {})) body.append(name, value);
    body.append(fieldName, content.slice(0, content.size, mimeType), fileName);
    // A browser does not tell how far it is, so a large file gets more time.
    const signal = AbortSignal.timeout((PATIENCE + Math.ceil(content.size / SLOWEST)) * 1000);
    return exchange(url, { method: 'POST', headers, body, signal }, response => response.text());
  }

  async download({ url, filePath, headers, onProgress }: FileDownload): Promise<void> {
    await this.files.write(filePath, new Blob([await downloadBytes(url, onProgress, headers)]));
  }
}
