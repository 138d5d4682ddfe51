/**
 * Measures along the surface of a sphere with the haversine formula. Positions may come as numbers
 * or as numeric text, and text that holds no number gives NaN instead of an error.
 */
const EARTH_RADIUS_KM = 6371;

type Degrees = number | string;

export const toRadius = (degrees: number): number => (degrees * Math.PI) / 180;

/** Whole metres between two positions. */
export function calculateDistance(
  latitude1: Degrees,
  longitude1: Degrees,
  latitude2: Degrees,
  longitude2: Degrees,
): number {
  const [from, to] = [toRadius(Number(latitude1)), toRadius(Number(latitude2))];
  const half = toRadius(Number(longitude2) - Number(longitude1)) / 2;
  const a = Math.sin((to - from) / 2) ** 2 + Math.cos(from) * Math.cos(to) * Math.sin(half) ** 2;
  return Math.round(EARTH_RADIUS_KM * 1000 * 2 * Math.atan2(Math.sqrt(a), Math.sqrt(1 - a)));
}
