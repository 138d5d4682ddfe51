/*
 * Checks that a group of changes made through `JobQueueService.together` holds as a whole. Linked
 * rows and a photo file are put on the device, then the same four changes run twice: once with an
 * error at the end, which must leave rows, file and queue as they were, and once to completion,
 * which must also take along what belonged to the removed records.
 */
import { demoData } from '../../../backend/testing';
import { Account } from '../../data/entities/accounts';
import { SpecificationSurface } from '../../data/entities/projects';
import { AttachmentType } from '../../data/entities/tasks';
import { CalendarEvent, Visit, VisitPlan } from '../../data/entities/visits';
import { DeviceFiles } from '../../platform/device-files';
import type { MemoryFiles } from '../../platform/testing';
import { AccountService } from '../../services/accounts/account.service';
import { SpecificationSurfacePhotoService } from '../../services/attachments/specification-surface-photo.service';
import { SpecificationSurfaceService } from '../../services/specifications/surfaces/specification-surface.service';
import { startSignedIn, storeRows } from '../../services/testing';
import { VisitAttendeeService } from '../../services/visits/visit-attendee.service';
import { VisitPlanService } from '../../services/visits/visit-plan.service';
import { VisitService } from '../../services/visits/visit.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import type { UploadStep } from '../../sync/job-queue/upload-step';

/**
 * The row of the photo holds just `wall.png`, yet its removal must delete this file.
 */
const PHOTO = 'file:///data/wall.png';
/**
 * Equal times: the row has not changed since it was last synchronised, so it starts with nothing
 * to upload.
 */
const SYNCED = { synced_at: '2024-01-01 00:00:00', updated_at: '2024-01-01 00:00:00' };

test('records of several services are stored with all that belongs to them, or not at all', async () => {
  const engine = await startSignedIn(demoData({}));
  try {
    const { get } = engine;
    await engine.openDatabase('ann');
    await storeRows(engine, VisitPlan, [{ uuid: 'plan', ...SYNCED }]);
    await storeRows(engine, Visit, [{ uuid: 'visit', visit_plan_uuid: 'plan', ...SYNCED }]);
    await storeRows(engine, CalendarEvent, [{ uuid: 'event', eventable_uuid: 'visit', ...SYNCED }]);
    await storeRows(engine, Account, [{ uuid: 'account', id: 1, name: 'Old' }]);
    await storeRows(engine, SpecificationSurface, [{ uuid: 'surface' }]);
    const files = get(DeviceFiles) as MemoryFiles;
    await files.write(PHOTO, new Blob(['a wall']));
    const photos = get(SpecificationSurfacePhotoService);
    const related = { related_model_uuid: 'surface', type_id: photos.attachmentType ?? AttachmentType.PHOTO };
    await photos.upsertLocalP({ uuid: 'photo', file_path: 'wall.png', ...related });
    const [plans, surfaces] = [get(VisitPlanService), get(SpecificationSurfaceService)];
    const [plan, surface] = [(await plans.findOneLocalP())!, (await surfaces.findOneLocalP())!];
    const queue = get(JobQueueService);

    // Updates, creates and removes across four services. The visit and the photo are not named, as
    // they have to follow `plan` and `surface`.
    const change = async (step: UploadStep) => {
      await step.update(get(AccountService), 'account', { name: 'New' });
      await step.create(get(VisitAttendeeService), { uuid: 'guest', targetable_uuid: 'visit', attendable_id: 7 });
      await step.remove(plans, plan);
      await step.remove(surfaces, surface);
    };
    // Covers the rows, the file and the waiting jobs, so one comparison shows a leftover in any of
    // the three.
    const stored = async () => ({
      account: (await get(AccountService).findOneLocalP())?.name,
      guests: await get(VisitAttendeeService).countWhereP(),
      visits: (await get(VisitService).findLocalP()).length,
      surfaces: await surfaces.countWhereP(),
      photos: [await photos.countWhereP(), await files.exists(PHOTO)],
      jobs: (await queue.findLocalP({})).map(({ payload_value }) => payload_value.eventParams?.['uuid']),
    });

    const before = await stored();
    const failing = queue.together(async step => {
      await change(step);
      // Thrown after the four changes, so there is something of each kind to undo, including the
      // file, which a database rollback alone could not bring back.
      throw new Error('The last record was refused');
    });
    await expect(failing).rejects.toThrow('refused');
    expect(await stored()).toEqual(before);
    expect(before).toEqual({ account: 'Old', guests: 0, visits: 1, surfaces: 1, photos: [1, true], jobs: [] });

    // Three jobs for four changes: the one on the account adds none, and the visit and the photo
    // leave with their owners without jobs of their own.
    await queue.together(change);
    expect(await stored()).toEqual({
      ...{ account: 'New', guests: 1, visits: 0, surfaces: 0, photos: [0, false] },
      jobs: ['guest', 'plan', 'surface'],
    });
  } finally {
    await engine.backend.close();
  }
});
