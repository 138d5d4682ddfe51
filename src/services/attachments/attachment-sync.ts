import { utcNow } from '../../core/dates';
import { environment } from '../../core/environment';
import { isMissing, isNetworkFailure } from '../../core/failure';
import type { Attachment } from '../../data/entities/tasks';
import { uploadOwn } from '../../sync/own-uploads';
import { uploadChange } from '../../sync/two-way-sync';
import { type NotTaken, throwFirst, uploadEach } from '../../sync/upload-all';
import { AttachmentUploadError, MissingFileError, MissingServerCopyError } from './attachment-upload';
import type { AttachmentService } from './attachment.service';

/** New files come down first, then local changes go up. Records that the device has are never replaced. */
export async function synchroniseAttachments(
  service: AttachmentService,
  { upload, logSection }: { upload: boolean; logSection: string },
): Promise<void> {
  const started = utcNow();
  const since = (await service.getLatestSyncDateP()) ?? environment.synchronisation.initialDate;
  await service.publishProgress('fetchLocal');
  // What the server has refused is due as long as it is there, however old.
  const changed = upload ? await service.getLocalDataP(environment.synchronisation.initialDate) : [];

  await service.publishProgress('fetchRemote');
  const remoteAttachments = await service.getRemoteDataP(since);

  await service.publishProgress('downloading');
  await service.findLostCopies();
  const localAttachments = await service.findAllOfType();
  const complete = await service.insertRemoteAttachments({ remoteAttachments, localAttachments, logSection });

  if (upload) {
    await service.publishProgress('updateRemote');
    await uploadAll(service, changed);
  }

  await service.publishProgress('done');
  // A file that did not arrive is found again only by the old dates.
  if (!complete) return;
  await service.storeSyncDate('quick_sync_date', started);
  await service.storeSyncDate('date', started);
}

/** One bad file does not keep the others from the server; without a network there is no use in going on. */
const holdsNothingUp = (error: unknown): boolean => !isNetworkFailure(error);

export const uploadFiles = (service: AttachmentService, changed: Attachment[]): Promise<NotTaken[]> =>
  uploadEach(changed, file => uploadFile(service, file), holdsNothingUp);

async function uploadAll(service: AttachmentService, changed: Attachment[]): Promise<void> {
  const failures = await uploadOwn(service, changed, file => uploadFile(service, file), holdsNothingUp);
  const isFailed = ({ error }: NotTaken) =>
    error instanceof AttachmentUploadError && !(error instanceof MissingServerCopyError);
  throwFirst(failures.filter(isFailed));
}

/** Its record may be gone from the server, or the file from the device: no reason to stop every later sync here. */
async function uploadFile(service: AttachmentService, file: Attachment): Promise<void> {
  try {
    await uploadChange(service, file.uuid);
  } catch (error) {
    const isLost = error instanceof MissingFileError || isMissing(error);
    if (!isLost) throw error;
    await service.refusedRecords.noteLost(file);
  }
}
