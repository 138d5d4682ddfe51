import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { utcNow } from '../../core/dates';
import { type Visit, VisitStatus } from '../../data/entities/visits';
import { type DeviceCoordinates, PositionError } from '../../platform/device-position';
import { GeolocationService } from '../../services/device/geolocation.service';
import { StdListService } from '../../services/standard-lists/std-list.service';
import { VisitService } from '../../services/visits/visit.service';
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
    const place = await this.locate();
    return this.store(uuid, {
      ...(place && { checkin_latitude: String(place.latitude), checkin_longitude: String(place.longitude) }),
      checkin_datetime: utcNow(),
      status_id: VisitStatus.IN_PROGRESS,
    });
  }

  async checkOut({ uuid, visit_notes }: Visit): Promise<StepChanges> {
    const place = await this.locate();
    return this.store(uuid, {
      ...(place && { checkout_latitude: String(place.latitude), checkout_longitude: String(place.longitude) }),
      checkout_datetime: utcNow(),
      visit_notes,
      status_id: VisitStatus.COMPLETED,
    });
  }

  reopen({ uuid }: Visit): Promise<StepChanges> {
    return this.store(uuid, { visit_notes: '', status_id: VisitStatus.IN_PROGRESS });
  }

  private async locate(): Promise<DeviceCoordinates | null> {
    if (await firstValueFrom(this.permissions.isUserFromFrance())) return null;
    const position = await this.geolocation.getCurrentPosition(REQUEST);
    if (!position.coords) throw new PositionError(position.code, position.message);
    return position.coords;
  }

  private async store(uuid: string, changes: Partial<Visit>): Promise<StepChanges> {
    const status = await this.stdLists.findStdListByIdP(changes.status_id);
    if (!(await this.visits.updateLocal(uuid, changes))) throw new Error('The visit is not on the device any more.');
    return { ...changes, status_value: status?.value, status_i18n_key: status?.i18n_key };
  }
}
