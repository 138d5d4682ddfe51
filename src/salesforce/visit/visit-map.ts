import { VisitStatus } from '../../data/entities/visits';
import { type MapMarker, mapPoint, type MapView } from '../../ui/map/map-view';
import type { VisitDetail } from './visit-detail.service';

const CHECK_IN_RADIUS = 100;
const ZOOM = 15;
const NOWHERE_KNOWN = { lat: 20.7501197, lon: 73.7215751 };

type StorePlace = Pick<
  VisitDetail,
  | 'status_id'
  | 'account_primary_address_lat'
  | 'account_primary_address_lon'
  | 'address_lat'
  | 'address_lon'
  | 'address_address'
>;

interface Position {
  latitude: number;
  longitude: number;
}

export const accountPoint = (visit: StorePlace) =>
  mapPoint(visit.account_primary_address_lat, visit.account_primary_address_lon);

/** The store with the circle in which the user is expected, and the user himself where his position is known. */
export function visitMap(visit: StorePlace, position: Position | null, youAreHere: string): MapView {
  const account = accountPoint(visit);
  const store = mapPoint(visit.address_lat, visit.address_lon);
  const self = mapPoint(position?.latitude, position?.longitude);
  const markers: MapMarker[] = [];
  if (self) markers.push({ ...self, kind: 'self', text: youAreHere });
  if (store) {
    const text = visit.address_address ?? '';
    // During the visit the map is too low for it.
    markers.push({ ...store, kind: 'place', text, open: !!text && visit.status_id !== VisitStatus.IN_PROGRESS });
  }
  return {
    center: (account && (store ?? account)) ?? self ?? NOWHERE_KNOWN,
    zoom: ZOOM,
    markers,
    circles: store ? [{ ...store, radius: CHECK_IN_RADIUS }] : [],
  };
}
