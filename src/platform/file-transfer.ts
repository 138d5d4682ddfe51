import type { HttpHeaders } from './http-client';
import type { TransferProgress } from './sqlite/sql-store';

/** Seconds without a sign of the server before a transfer fails. */
export const PATIENCE = 120;

export interface FileUpload {
  filePath: string;
  url: string;
  /** Name of the form's file part; "file" unless given. */
  fieldName?: string;
  fileName: string;
  mimeType: string;
  params?: Record<string, string>;
  headers?: HttpHeaders;
}

export interface FileDownload {
  url: string;
  /** The file appears here only when it is complete. */
  filePath: string;
  headers?: HttpHeaders;
  onProgress?: TransferProgress;
}

/** Failures are `HttpFailure`s. */
export abstract class FileTransfer {
  /** Sends a multipart form and answers the response's text. */
  abstract upload(upload: FileUpload): Promise<string>;
  abstract download(download: FileDownload): Promise<void>;
}
