import { utcNow } from '../../core/dates';
import { type Visit, VisitStatus } from '../../data/entities/visits';
import { POSITION_UNAVAILABLE, PositionError } from '../../platform/device-position';
import type { GeolocationService, PositionOptions, PositionResult } from '../../services/device/geolocation.service';

export interface Place {
  latitude: number;
  longitude: number;
}

/** Null when the device did not tell. With `isCn` the place is the one on the map for China. */
export function placeOf(position: PositionResult, { isCn = false }: PositionOptions = {}): Place | null {
  if (!isCn) return position.coords ?? null;
  const { cn_lat: latitude, cn_lon: longitude } = position.cn_coords ?? {};
  return latitude && longitude ? { latitude, longitude } : null;
}

/** Where the user is. Throws a `PositionError` when the device does not tell. */
export async function locate(geolocation: GeolocationService, options: PositionOptions = {}): Promise<Place> {
  const position = await geolocation.getCurrentPosition(options);
  const place = placeOf(position, options);
  if (place) return place;
  const { code = POSITION_UNAVAILABLE, message = 'The device gave no position.' } = position.coords ? {} : position;
  throw new PositionError(code, message);
}

// The columns that each step changes. Without a place those about it stay as they are.

export const checkInColumns = (place: Place | null): Partial<Visit> => ({
  ...(place && { checkin_latitude: String(place.latitude), checkin_longitude: String(place.longitude) }),
  checkin_datetime: utcNow(),
  status_id: VisitStatus.IN_PROGRESS,
});

export const checkOutPlace = (place: Place | null): Partial<Visit> =>
  place ? { checkout_latitude: String(place.latitude), checkout_longitude: String(place.longitude) } : {};

export const checkOutColumns = (place: Place | null): Partial<Visit> => ({
  ...checkOutPlace(place),
  checkout_datetime: utcNow(),
  status_id: VisitStatus.COMPLETED,
});

/** What `handleError` logs and says when a step fails: without a position the user can help himself. */
export const stepError = (error: unknown, section: string, key: string): [unknown, string, string?] =>
  error instanceof PositionError
    ? [JSON.stringify({ code: error.code, message: error.message }), section, key]
    : [error, section];
