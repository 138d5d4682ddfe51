import { computed, inject, Injectable, signal } from '@angular/core';
import type { Subscription } from 'rxjs';
import { LoggerService } from '../../core/logger.service';
import { serializeError } from '../../core/serialize-error';
import type { Account, Address } from '../../data/entities/accounts';
import { AddressService } from '../../services/accounts/address.service';
import type { WithJoined } from '../../services/common/joined-columns';
import { calculateDistance } from '../../services/device/distance';
import { GeolocationService } from '../../services/device/geolocation.service';
import { all, equal } from '../../sync/remote-queries';
import { UtilityService } from '../../ui/feedback/utility.service';
import { locate, type Place, placeOf } from '../../visits/visit/visit-steps';
import { offChinaMap, storePoint } from '../map/store-point';
import { ConfirmStep } from './confirm-step.service';

/** A store read with its main address. */
export type LocatedStore = WithJoined<Account, 'address', Pick<Address, 'id' | 'uuid' | 'address'>>;

const TEXTS = 'visitExecution.checkIn.messages.dialog.updateLocation';
/** What is stored of a place is where the map for China has it. */
const OPTIONS = { isCn: true };

/** Where the user is, and how far from the store that his page shows. Each page has one of its own. */
@Injectable()
export class StoreLocation {
  readonly store = signal<LocatedStore | null>(null);
  readonly place = signal<Place | null>(null);
  /** Null where nobody asks for the place. */
  readonly search = signal<'running' | 'ended' | null>(null);
  readonly isKnown = computed(() => !!this.storePoint());
  /** Whole metres, or null where one of the places is not known. */
  readonly distance = computed(() => {
    const [place, store] = [this.place(), this.storePoint()];
    if (!place || !store) return null;
    const { lat, lon } = offChinaMap({ lat: place.latitude, lon: place.longitude });
    return calculateDistance(lat, lon, store.lat, store.lon);
  });

  private readonly storePoint = computed(() => this.store() && storePoint(this.store()!));
  private readonly addresses = inject(AddressService);
  private readonly confirmStep = inject(ConfirmStep);
  private readonly geolocation = inject(GeolocationService);
  private readonly logger = inject(LoggerService);
  private readonly utility = inject(UtilityService);
  private watching?: Subscription;

  /** Throws a `PositionError` when the device does not tell. */
  async locate(): Promise<Place> {
    const place = await locate(this.geolocation, OPTIONS);
    this.place.set(place);
    return place;
  }

  watch(): void {
    if (this.watching) return;
    void this.findFirst();
    this.watching = this.geolocation.watchPosition(OPTIONS).subscribe(position => {
      const place = placeOf(position, OPTIONS);
      if (place) this.place.set(place);
    });
  }

  stop(): void {
    this.watching?.unsubscribe();
    this.watching = undefined;
    this.search.set(null);
  }

  /** Watching tells of places only, never that there is none. */
  private async findFirst(): Promise<void> {
    this.search.set('running');
    const place = placeOf(await this.geolocation.getCurrentPosition(OPTIONS), OPTIONS);
    this.place.update(known => known ?? place);
    if (this.watching) this.search.set('ended');
  }

  /** The store is where the user stands. Answers whether that was stored. */
  async update(): Promise<boolean> {
    // The question names how far the store moves.
    if (this.isKnown() && !this.place()) await this.locate().catch(() => undefined);
    if (!(await this.confirmStep.ask(TEXTS, this.distance()))) return false;
    const address = await this.findAddress();
    if (!address) return this.refuse('noAddress', 'No address found to update location');
    // Without an answer of now the last one counts.
    await this.locate().catch(() => undefined);
    const place = this.place();
    if (!place) return this.refuse('failedLocation', 'Could not get user location');
    await this.addresses.updateLocal(address.uuid, {
      cn_lat: String(place.latitude),
      cn_lon: String(place.longitude),
    });
    this.utility.presentI18nToast(`${TEXTS}.success`, 'success');
    return true;
  }

  /** Some downloads of stores bring only the text of their address. */
  private async findAddress(): Promise<Address | null> {
    const { id, address_id } = this.store()!;
    if (address_id) return this.addresses.findOneLocalP({ id: address_id });
    const query = all(equal('account_id', 'integer', id), equal('main_address', 'integer', 1));
    try {
      const [address] = await this.addresses.storeFromServer(await this.addresses.findRemoteP({ query, limit: 1 }));
      return address ?? null;
    } catch (error) {
      const details = { section: 'update-location', error: serializeError(error) };
      void this.logger.warn(details, 'The address of the store could not be fetched.');
      return null;
    }
  }

  private refuse(text: string, message: string): false {
    const { uuid: store_uuid, address_uuid } = this.store()!;
    void this.logger.error({ section: 'update-location', store_uuid, address_uuid }, message);
    this.utility.presentI18nToast(`${TEXTS}.${text}`, 'danger');
    return false;
  }
}
