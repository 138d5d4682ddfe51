/*
 * Carries out the steps in a visit's life on the device's own data. Each goes through takeFrom,
 * which reads the stored visit and runs the step only from the expected status: planned to check
 * in, in progress to check out, completed to reopen. The step then writes its columns through
 * store, and withStatus adds the texts of the new status, so the caller can show it without
 * reading again.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type Visit, VisitStatus } from '../../data/entities/visits';
import { GeolocationService } from '../../services/device/geolocation.service';
import { StdListService } from '../../services/standard-lists/std-list.service';
import { VisitService } from '../../services/visits/visit.service';
import type { RecordDraft } from '../../ui/base/record-draft';
import { UtilityService } from '../../ui/feedback/utility.service';
import { checkInColumns, checkOutColumns, locate, type Place } from '../../visits/visit/visit-steps';
import { VisitPermissions } from './visit-permissions';

/**
 * The two extra texts describe the status and are not among the columns written to the visit.
 */
export type StepChanges = Partial<Visit> & { status_value?: string; status_i18n_key?: string | null };

/**
 * Waits at most ten seconds for a position and is content with a rough one.
 */
const REQUEST = { geolocationOptions: { timeout: 10_000, enableHighAccuracy: false } };

/**
 * Check-in, check-out and reopening. Each is stored on the device; the answer is what it changed. A visit that somebody
 * has taken further since it was shown stays as it is: the answer is its state then, or nothing when it is gone.
 */
@Injectable({ providedIn: 'root' })
export class VisitStepsService {
  private readonly geolocation = inject(GeolocationService);
  private readonly permissions = inject(VisitPermissions);
  private readonly stdLists = inject(StdListService);
  private readonly utility = inject(UtilityService);
  private readonly visits = inject(VisitService);

  checkIn({ uuid }: Visit): Promise<StepChanges | undefined> {
    // The position is asked for inside the step, so nobody waits for it when the visit is no
    // longer planned.
    return this.takeFrom(VisitStatus.PLANNED, uuid, async () => this.store(uuid, checkInColumns(await this.locate())));
  }

  /** The notes are kept at once: the position may take its time, or not come at all, or a colleague was faster. */
  async checkOut(visit: RecordDraft<Visit>): Promise<StepChanges | undefined> {
    const { uuid } = visit.record;
    // Only a visit that is still there gets its notes saved, even if its status has moved on.
    if (await this.readLive(uuid)) await visit.save(this.visits, undefined, ['visit_notes']);
    const step = async () => this.store(uuid, checkOutColumns(await this.locate()));
    const changes = await this.takeFrom(VisitStatus.IN_PROGRESS, uuid, step);
    // The notes are read back, so the answer carries what is stored now, whether or not the step
    // itself ran.
    return changes && { ...changes, visit_notes: (await this.readLive(uuid))?.visit_notes ?? '' };
  }

  reopen({ uuid }: Visit): Promise<StepChanges | undefined> {
    // Back in progress, the visit can be checked out again, with fresh notes.
    const reopened = { visit_notes: '', status_id: VisitStatus.IN_PROGRESS };
    return this.takeFrom(VisitStatus.COMPLETED, uuid, () => this.store(uuid, reopened));
  }

  private readLive(uuid: string): Promise<Visit | null> {
    return this.visits.findOneLocalP({ uuid, deleted_at: null });
  }

  private async takeFrom(
    status_id: VisitStatus,
    uuid: string,
    step: () => Promise<StepChanges>,
  ): Promise<StepChanges | undefined> {
    const stored = await this.readLive(uuid);
    // Checking in a visit that is already in progress, for example, writes nothing: a warning
    // appears and the answer holds the status in progress.
    if (stored?.status_id === status_id) return step();
    this.utility.presentI18nToast('visitDetail.message.warning.changedMeanwhile', 'warning');
    return stored ? this.withStatus({ status_id: stored.status_id }) : undefined;
  }

  private async locate(): Promise<Place | null> {
    // Null stands for a position left out on purpose.
    return (await firstValueFrom(this.permissions.isUserFromFrance())) ? null : locate(this.geolocation, REQUEST);
  }

  private async store(uuid: string, changes: Partial<Visit>): Promise<StepChanges> {
    // An update that finds no visit must not pass for a success, so it ends as an error.
    if (!(await this.visits.updateLocal(uuid, changes))) throw new Error('The visit is not on the device any more.');
    return this.withStatus(changes);
  }

  private async withStatus(changes: Partial<Visit>): Promise<StepChanges> {
    const status = await this.stdLists.findStdListByIdP(changes.status_id);
    return { ...changes, status_value: status?.value, status_i18n_key: status?.i18n_key };
  }
}
