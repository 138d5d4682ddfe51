export type LongitudeLatitude = [longitude: number, latitude: number];

const { abs, atan2, cos, hypot, PI, sin, sqrt } = Math;

const SEMI_MAJOR_AXIS = 6378245;
const ECCENTRICITY_SQUARED = 0.006693421622965943;

/** The national datum is defined for these bounds; positions elsewhere stay as they are. */
const isCovered = ([longitude, latitude]: LongitudeLatitude): boolean =>
  longitude > 73.66 && longitude < 135.05 && latitude > 3.86 && latitude < 53.55;

const waves = (...terms: [height: number, angle: number][]): number =>
  terms.reduce((sum, [height, angle]) => sum + (height * sin(angle * PI) * 2) / 3, 0);

/** Shift to the north and to the east in metres, as a function of the distance to 105 east, 35 north. */
function shift(x: number, y: number): { north: number; east: number } {
  const common = 0.1 * x * y + waves([20, 6 * x], [20, 2 * x]);
  const north = -100 + 2 * x + 3 * y + 0.2 * y * y + 0.2 * sqrt(abs(x)) + common;
  const east = 300 + x + 2 * y + 0.1 * x * x + 0.1 * sqrt(abs(x)) + common;
  return {
    north: north + waves([20, y], [40, y / 3], [160, y / 12], [320, y / 30]),
    east: east + waves([20, x], [40, x / 3], [150, x / 12], [300, x / 30]),
  };
}

/** From the satellites' datum to the national one. */
export function wgs84ToGcj02([longitude, latitude]: LongitudeLatitude): LongitudeLatitude {
  if (!isCovered([longitude, latitude])) return [longitude, latitude];
  const { north, east } = shift(longitude - 105, latitude - 35);
  const radians = (latitude / 180) * PI;
  const curvature = 1 - ECCENTRICITY_SQUARED * sin(radians) ** 2;
  const meridian = (SEMI_MAJOR_AXIS * (1 - ECCENTRICITY_SQUARED)) / curvature ** 1.5;
  const parallel = (SEMI_MAJOR_AXIS / sqrt(curvature)) * cos(radians);
  return [longitude + (east * 180) / (parallel * PI), latitude + (north * 180) / (meridian * PI)];
}

/** From the national datum to that of the map service. */
export function gcj02ToBd09([longitude, latitude]: LongitudeLatitude): LongitudeLatitude {
  const frequency = (PI * 3000) / 180;
  const radius = hypot(longitude, latitude) + 0.00002 * sin(latitude * frequency);
  const angle = atan2(latitude, longitude) + 0.000003 * cos(longitude * frequency);
  return [radius * cos(angle) + 0.0065, radius * sin(angle) + 0.006];
}

type Conversion = (position: LongitudeLatitude) => LongitudeLatitude;

/** The shifts change slowly from place to place, so each step is many times as near. */
const inverse =
  (convert: Conversion): Conversion =>
  ([longitude, latitude]) => {
    let guess: LongitudeLatitude = [longitude, latitude];
    for (let step = 0; step < 4; step++) {
      const [x, y] = convert(guess);
      guess = [guess[0] + longitude - x, guess[1] + latitude - y];
    }
    return guess;
  };

export const gcj02ToWgs84 = inverse(wgs84ToGcj02);
export const bd09ToGcj02 = inverse(gcj02ToBd09);
