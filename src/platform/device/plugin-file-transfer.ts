import { inject, Injectable } from '@angular/core';
import type { FileTransferError } from '@capacitor/file-transfer';
import { DeviceFiles } from '../device-files';
import { type FileDownload, FileTransfer, type FileUpload, PATIENCE } from '../file-transfer';
import { HttpFailure, NO_ANSWER } from '../http-client';
import { requestNatively } from './native-request';

type Refusal = Error & { data?: FileTransferError };

const toFailure = ({ message, data }: Refusal, url: string) =>
  new HttpFailure(data?.httpStatus ?? NO_ANSWER, data?.body ?? message, url);

@Injectable()
export class PluginFileTransfer extends FileTransfer {
  private readonly files = inject(DeviceFiles);

  /** The transfer plugin loses the form's fields on iOS, so the form goes up through the HTTP client. */
  async upload({
    filePath,
    url,
    fieldName = 'file',
    fileName,
    mimeType,
    params,
    headers,
  }: FileUpload): Promise<string> {
    const { Filesystem } = await import('@capacitor/filesystem');
    const { data: value } = await Filesystem.readFile({ path: filePath });
    const fields = Object.entries(params ?? {}).map(([key, text]) => ({ type: 'string', key, value: text }));
    const file = { type: 'base64File', key: fieldName, value, fileName, contentType: mimeType };
    const options = {
      url,
      method: 'POST',
      headers: { ...headers, 'Content-Type': 'multipart/form-data' },
      dataType: 'formData' as const,
      data: [...fields, file],
    };
    return (await requestNatively(options, PATIENCE)).data;
  }

  async download({ url, filePath, headers, onProgress }: FileDownload): Promise<void> {
    const { FileTransfer: transfer } = await import('@capacitor/file-transfer');
    const partial = `${filePath}.part`;
    const listener = await transfer.addListener('progress', ({ type, url: source, bytes, contentLength }) => {
      if (type === 'download' && source === url) onProgress?.(bytes, contentLength > 0 ? contentLength : null);
    });
    const limits = { connectTimeout: PATIENCE * 1000, readTimeout: PATIENCE * 1000 };
    try {
      await transfer.downloadFile({ url, path: partial, headers, progress: !!onProgress, ...limits });
      await this.files.move(partial, filePath);
    } catch (error) {
      await this.files.remove(partial);
      throw toFailure(error as Refusal, url);
    } finally {
      await listener.remove();
    }
  }
}
