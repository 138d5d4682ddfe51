import { inject, Injectable } from '@angular/core';
import { Events } from '../../core/events';
import { LoggerService } from '../../core/logger.service';
import { serializeError } from '../../core/serialize-error';
import type { Visit } from '../../data/entities/visits';
import { StoreVisitService } from '../../services/visits/store-visit.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { UtilityService } from '../../ui/feedback/utility.service';
import { checkInColumns, checkOutColumns, type Place } from '../../visits/visit/visit-steps';
import { StoreLocation } from '../location/store-location';
import { isTooFar, RANGE } from './visit-state';

const TEXTS = 'visitExecution.checkIn.messages';

interface StepOptions {
  checksDistance: boolean;
}

/** Coming to a store and leaving it. Each step answers the visit as stored, or nothing when it was refused. */
@Injectable()
export class StoreVisitSteps {
  private readonly events = inject(Events);
  private readonly jobQueue = inject(JobQueueService);
  private readonly location = inject(StoreLocation);
  private readonly logger = inject(LoggerService);
  private readonly utility = inject(UtilityService);
  private readonly visits = inject(StoreVisitService);

  async checkIn({ uuid }: Visit, { checksDistance }: StepOptions): Promise<Visit | undefined> {
    const place = await this.findPlace(uuid, 'visit-check-in');
    if (!place) return undefined;
    const distance = this.location.distance();
    if (checksDistance && isTooFar(distance)) return this.refuse(uuid, 'visit-check-in', distance);
    return this.jobQueue.update(this.visits, uuid, checkInColumns(place));
  }

  /** Wherever the user is; the visit tells so. */
  forceCheckIn({ uuid }: Visit): Promise<Visit> {
    return this.jobQueue.update(this.visits, uuid, { ...checkInColumns(null), distance_check_disabled: 1 });
  }

  /** What others have changed comes before the next store. */
  async checkOut({ uuid }: Visit, { checksDistance }: StepOptions): Promise<Visit | undefined> {
    let place: Place | null = null;
    if (checksDistance) {
      place = await this.findPlace(uuid, 'visit-check-out');
      if (!place) return undefined;
      const distance = this.location.distance();
      if (distance === null || isTooFar(distance)) return this.refuse(uuid, 'visit-check-out', distance);
    }
    const visit = await this.jobQueue.update(this.visits, uuid, checkOutColumns(place));
    this.events.publish('sync:trigger');
    return visit;
  }

  private async findPlace(visit_uuid: string, section: string): Promise<Place | null> {
    try {
      return await this.location.locate();
    } catch (error) {
      const store_uuid = this.location.store()?.uuid;
      const details = { section, visit_uuid, store_uuid, error_msg: JSON.stringify(serializeError(error)) };
      void this.logger.error(details, 'Could not get user position');
      this.utility.presentI18nToast(`${TEXTS}.failedLocation`, 'danger');
      return null;
    }
  }

  private refuse(visit_uuid: string, section: string, distance: number | null): undefined {
    void this.logger.error({ section, visit_uuid, distance, max_distance_meters: RANGE }, 'To far from store location');
    // Without a place of the store there is no distance to tell.
    if (distance === null) this.utility.presentI18nToast(`${TEXTS}.noLocationKnown`, 'danger');
    else this.utility.presentI18nToast(`${TEXTS}.failedDistance`, 'danger', false, 'OK', { value: distance });
  }
}
