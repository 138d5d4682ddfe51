export interface Position {
  latitude: string;
  longitude: string;
}

type Coordinate = string | null | undefined;

const pair = (latitude: Coordinate, longitude: Coordinate): Position | null =>
  latitude && longitude ? { latitude, longitude } : null;

/** Maps in China use coordinates of their own, which win; halves of two pairs are never mixed. */
export const choosePosition = (
  cnLatitude: Coordinate,
  cnLongitude: Coordinate,
  latitude: Coordinate,
  longitude: Coordinate,
): Position | null => pair(cnLatitude, cnLongitude) ?? pair(latitude, longitude);
