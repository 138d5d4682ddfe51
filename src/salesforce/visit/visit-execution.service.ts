import { inject, Injectable } from '@angular/core';
import { LoggerService } from '../../core/logger.service';
import { type Visit, VisitStatus } from '../../data/entities/visits';
import { GeolocationService } from '../../services/device/geolocation.service';
import { VisitService } from '../../services/visits/visit.service';
import type { HeldUploads } from '../../sync/job-queue/held-uploads';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { checkInColumns, checkOutColumns, checkOutPlace, locate, placeOf } from '../../visits/visit/visit-steps';

export interface CheckoutAnswer {
  activity_types: number[];
  /** Without it the notes stay. */
  visit_notes?: string;
}

/** The steps of a visit. Each is stored on the device and queued for the back end; the answer is what was stored. */
@Injectable({ providedIn: 'root' })
export class VisitExecutionService {
  private readonly visits = inject(VisitService);
  private readonly geolocation = inject(GeolocationService);
  private readonly jobQueue = inject(JobQueueService);
  private readonly logger = inject(LoggerService);

  async checkIn({ uuid, id }: Visit): Promise<Visit> {
    const coords = await locate(this.geolocation);
    void this.logger.info({ section: 'sfa-visit-checkin', coords, visitId: id }, 'SFA Visit Checkin');
    return this.store(uuid, checkInColumns(coords));
  }

  /** Whoever checked in here has left the stores he was in before. */
  async leaveOtherVisits({ id, checkin_datetime }: Visit): Promise<void> {
    await this.visits.completePreviousCheckedInVisits(checkin_datetime!, id, rows =>
      this.jobQueue.create(this.visits, rows),
    );
  }

  /** Time and place of the first check-out stay when the visit was opened again. */
  async checkOut(visit: Visit, { activity_types, ...notes }: CheckoutAnswer): Promise<Visit> {
    const answer = { ...notes, activity_type_ids: JSON.stringify(activity_types) };
    if (visit.is_checkout_done) {
      const { id: visitId, checkout_latitude, checkout_longitude } = visit;
      const about = { section: 'sfa-visit-checkout', coords: { checkout_latitude, checkout_longitude }, visitId };
      void this.logger.info(about, 'SFA Visit Checkout for reopen visit');
      return this.store(visit.uuid, { ...answer, status_id: VisitStatus.COMPLETED });
    }
    const upload = this.jobQueue.holdUploads();
    const stored = await upload.together(step =>
      step.update(this.visits, visit.uuid, { ...answer, ...checkOutColumns(null) }),
    );
    void this.addPlace(stored, upload);
    return stored;
  }

  reopen({ uuid }: Visit): Promise<Visit> {
    return this.store(uuid, { status_id: VisitStatus.IN_PROGRESS });
  }

  cancel({ uuid }: Visit, reasonId: number): Promise<Visit> {
    return this.store(uuid, { status_id: VisitStatus.CANCELED, rejection_reason_id: reasonId });
  }

  /** Nobody waits for the position, and a check-out without one is valid. Both go up together. */
  private async addPlace({ uuid, id }: Visit, upload: HeldUploads): Promise<void> {
    try {
      const coords = placeOf(await this.geolocation.getCurrentPosition());
      void this.logger.info({ section: 'sfa-visit-checkout', coords, visitId: id }, 'SFA Visit Checkout');
      if (coords) await upload.together(step => step.update(this.visits, uuid, checkOutPlace(coords)));
    } catch (error) {
      void this.logger.error({ section: 'sfa-visit-checkout', error: String(error) }, 'The position was not stored.');
    }
    await upload.send();
  }

  /** Only these columns: a sync may have changed the others since the visit was read. */
  private store(uuid: string, changes: Partial<Visit>): Promise<Visit> {
    return this.jobQueue.update(this.visits, uuid, changes);
  }
}
