import { inject, Injectable } from '@angular/core';
import { utcNow } from '../../core/dates';
import { LoggerService } from '../../core/logger.service';
import { type Visit, VisitStatus } from '../../data/entities/visits';
import { GeolocationService } from '../../services/device/geolocation.service';
import { VisitService } from '../../services/visits/visit.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';

export class MissingPositionError extends Error {
  readonly code = -1;

  constructor() {
    super('Error trying to get geolocation.');
    this.name = 'MissingPositionError';
  }
}

export interface CheckoutAnswer {
  activity_types: number[];
  visit_notes: string;
}

/** The steps of a visit. Each is stored on the device and queued for the back end; the answer is what was stored. */
@Injectable({ providedIn: 'root' })
export class VisitExecutionService {
  private readonly visits = inject(VisitService);
  private readonly geolocation = inject(GeolocationService);
  private readonly jobQueue = inject(JobQueueService);
  private readonly logger = inject(LoggerService);

  async checkIn({ uuid, id }: Visit): Promise<Visit> {
    const { coords } = await this.geolocation.getCurrentPosition();
    void this.logger.info({ section: 'sfa-visit-checkin', coords, visitId: id }, 'SFA Visit Checkin');
    if (!coords) throw new MissingPositionError();
    return this.store(uuid, {
      checkin_latitude: String(coords.latitude),
      checkin_longitude: String(coords.longitude),
      checkin_datetime: utcNow(),
      status_id: VisitStatus.IN_PROGRESS,
    });
  }

  /** Whoever checked in here has left the stores he was in before. */
  async leaveOtherVisits({ id, checkin_datetime }: Visit): Promise<void> {
    await this.visits.completePreviousCheckedInVisits(checkin_datetime!, id, rows =>
      this.jobQueue.create(this.visits, rows),
    );
  }

  /** Time and place of the first check-out stay when the visit was opened again. */
  async checkOut(visit: Visit, { activity_types, visit_notes }: CheckoutAnswer): Promise<Visit> {
    return this.store(visit.uuid, {
      visit_notes,
      activity_type_ids: JSON.stringify(activity_types),
      ...(visit.is_checkout_done ? this.keepCheckout(visit) : await this.locateCheckout(visit)),
      status_id: VisitStatus.COMPLETED,
    });
  }

  reopen({ uuid }: Visit): Promise<Visit> {
    return this.store(uuid, { status_id: VisitStatus.IN_PROGRESS });
  }

  cancel({ uuid }: Visit, reasonId: number): Promise<Visit> {
    return this.store(uuid, { status_id: VisitStatus.CANCELED, rejection_reason_id: reasonId });
  }

  private keepCheckout({ id, checkout_latitude, checkout_longitude }: Visit): Partial<Visit> {
    const about = { section: 'sfa-visit-checkout', coords: { checkout_latitude, checkout_longitude }, visitId: id };
    void this.logger.info(about, 'SFA Visit Checkout for reopen visit');
    return {};
  }

  private async locateCheckout({ id }: Visit): Promise<Partial<Visit>> {
    const { coords } = await this.geolocation.getCurrentPosition();
    void this.logger.info({ section: 'sfa-visit-checkout', coords, visitId: id }, 'SFA Visit Checkout');
    return {
      checkout_latitude: coords ? String(coords.latitude) : null,
      checkout_longitude: coords ? String(coords.longitude) : null,
      checkout_datetime: utcNow(),
    };
  }

  /** Only these columns: a sync may have changed the others since the visit was read. */
  private store(uuid: string, changes: Partial<Visit>): Promise<Visit> {
    return this.jobQueue.update(this.visits, uuid, changes);
  }
}
