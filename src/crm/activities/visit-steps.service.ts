import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type Visit, VisitStatus } from '../../data/entities/visits';
import { GeolocationService } from '../../services/device/geolocation.service';
import { StdListService } from '../../services/standard-lists/std-list.service';
import { VisitService } from '../../services/visits/visit.service';
import { checkInColumns, checkOutColumns, locate, type Place } from '../../visits/visit/visit-steps';
import { VisitPermissions } from './visit-permissions';

export type StepChanges = Partial<Visit> & { status_value?: string; status_i18n_key?: string | null };

const REQUEST = { geolocationOptions: { timeout: 10_000, enableHighAccuracy: false } };

/** Check-in, check-out and reopening. Each is stored on the device; the answer is what it changed. */
@Injectable({ providedIn: 'root' })
export class VisitStepsService {
  private readonly geolocation = inject(GeolocationService);
  private readonly permissions = inject(VisitPermissions);
  private readonly stdLists = inject(StdListService);
  private readonly visits = inject(VisitService);

  async checkIn({ uuid }: Visit): Promise<StepChanges> {
    return this.store(uuid, checkInColumns(await this.locate()));
  }

  /** The notes are kept at once: the position may take its time, or not come at all. */
  async checkOut({ uuid, visit_notes }: Visit): Promise<StepChanges> {
    await this.store(uuid, { visit_notes });
    return { visit_notes, ...(await this.store(uuid, checkOutColumns(await this.locate()))) };
  }

  reopen({ uuid }: Visit): Promise<StepChanges> {
    return this.store(uuid, { visit_notes: '', status_id: VisitStatus.IN_PROGRESS });
  }

  private async locate(): Promise<Place | null> {
    return (await firstValueFrom(this.permissions.isUserFromFrance())) ? null : locate(this.geolocation, REQUEST);
  }

  private async store(uuid: string, changes: Partial<Visit>): Promise<StepChanges> {
    const status = await this.stdLists.findStdListByIdP(changes.status_id);
    if (!(await this.visits.updateLocal(uuid, changes))) throw new Error('The visit is not on the device any more.');
    return { ...changes, status_value: status?.value, status_i18n_key: status?.i18n_key };
  }
}
