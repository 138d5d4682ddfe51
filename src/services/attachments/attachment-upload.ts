import { serializeError } from '../../core/serialize-error';
import type { Attachment } from '../../data/entities/tasks';
import type { FileUpload } from '../../platform/file-transfer';

/** Carries the status of its cause: the queue tries again by it. */
export class AttachmentUploadError extends Error {
  readonly status: unknown;

  constructor(override readonly cause: unknown) {
    super('Error uploading local attachment');
    this.name = 'AttachmentUploadError';
    this.status = (cause as { status?: unknown } | undefined)?.status;
  }

  toJSON(): object {
    return { name: this.name, message: this.message, status: this.status, cause: serializeError(this.cause) };
  }
}

/** The device has the record, but no longer its file. */
export class MissingFileError extends Error {}

/** The file went up, but the server does not list it. */
export class MissingServerCopyError extends AttachmentUploadError {}

/** Files that answer a question belong to the survey. */
export const uploadTarget = ({ survey_uuid, related_model_uuid }: Attachment): string =>
  survey_uuid || related_model_uuid || '';

export function uploadForm(row: Attachment, entity: string): Pick<FileUpload, 'fileName' | 'mimeType' | 'params'> {
  const fileName = row.file_path ?? '';
  return {
    fileName,
    mimeType: fileName.toLowerCase().endsWith('png') ? 'image/png' : 'image/jpg',
    params: {
      entity_uuid: uploadTarget(row),
      entity,
      attachment_type_id: String(row.type_id),
      created_at: row.created_at ?? '',
      updated_at: row.updated_at ?? '',
      attachment_meta: row.meta ?? '',
    },
  };
}
