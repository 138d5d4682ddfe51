import { utcNow } from '../../core/dates';
import { environment } from '../../core/environment';
import { isNetworkFailure } from '../../sync/job-queue/job-failure';
import { uploadChange } from '../../sync/two-way-sync';
import { AttachmentUploadError, MissingServerCopyError } from './attachment-upload';
import type { AttachmentService } from './attachment.service';

/** New files come down first, then local changes go up. Records that the device has are never replaced. */
export async function synchroniseAttachments(
  service: AttachmentService,
  { upload, logSection }: { upload: boolean; logSection: string },
): Promise<void> {
  const started = utcNow();
  const since = (await service.getLatestSyncDateP()) ?? environment.synchronisation.initialDate;
  await service.publishProgress('fetchLocal');
  // After the clock was set back, changes carry times before the last sync.
  const changesSince = since > started ? environment.synchronisation.initialDate : since;
  const changed = upload ? await service.getLocalDataP(changesSince) : [];

  await service.publishProgress('fetchRemote');
  const remoteAttachments = await service.getRemoteDataP(since);

  await service.publishProgress('downloading');
  await service.findLostCopies();
  const localAttachments = await service.findAllOfType();
  let complete = await service.insertRemoteAttachments({ remoteAttachments, localAttachments, logSection });

  if (upload) {
    await service.publishProgress('updateRemote');
    const uuids = changed.map(({ uuid }) => uuid);
    complete = (await uploadAll(service, uuids)) && complete;
  }

  await service.publishProgress('done');
  // What failed is found again only by the old dates.
  if (!complete) return;
  await service.storeSyncDate('quick_sync_date', started);
  await service.storeSyncDate('date', started);
}

/** One bad file does not keep the others from the server; without a network there is no use in going on. */
async function uploadAll(service: AttachmentService, uuids: string[]): Promise<boolean> {
  const failures: unknown[] = [];
  for (const uuid of uuids) {
    try {
      await uploadChange(service, uuid);
    } catch (error) {
      if (isNetworkFailure(error)) throw error;
      failures.push(error);
    }
  }
  const refused = failures.find(
    error => error instanceof AttachmentUploadError && !(error instanceof MissingServerCopyError),
  );
  if (refused) throw refused;
  return !failures.length;
}
