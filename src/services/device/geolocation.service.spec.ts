/*
 * Checks the distance formula, the conversions between the datums and the service that combines
 * them with the device's position. The conversions are compared with fixed values and then run
 * there and back. For the service, `setUp` replaces the device by one that gives a chosen reading
 * or throws a chosen error, so that every test decides what the device answers.
 */
import { firstValueFrom, of } from 'rxjs';
import { DevicePosition, PositionError, type PositionReading } from '../../platform/device-position';
import { createEngine } from '../../testing/engine';
import { bd09ToGcj02, gcj02ToBd09, gcj02ToWgs84, type LongitudeLatitude, wgs84ToGcj02 } from './china-datum';
import { calculateDistance } from './distance';
import { GeolocationService } from './geolocation.service';

// At 52 north a thousandth of a degree of longitude is 111.195 m × cos 52° ≈ 68.5 m, which comes
// out as 68; on the equator a whole degree gives 111195.
test.each([
  [52, 4, 52, 4, 0],
  [52, 4, 52, 4.001, 68],
  ['52', '4', '52.0', '4.001', 68],
  [0, 0, 0, 1, 111195],
  ['somewhere', 4, 52, 4, NaN],
])('distance from %s, %s to %s, %s is %s m', (latitude1, longitude1, latitude2, longitude2, metres) => {
  // `toBe` compares as `Object.is` does, so the expected NaN matches.
  expect(calculateDistance(latitude1, longitude1, latitude2, longitude2)).toBe(metres);
});

// Published reference values.
test.each<[string, (position: LongitudeLatitude) => LongitudeLatitude, LongitudeLatitude, LongitudeLatitude]>([
  ['WGS-84 to GCJ-02', wgs84ToGcj02, [116.404, 39.915], [116.41024449916938, 39.91640428150164]],
  ['WGS-84 to GCJ-02 outside China', wgs84ToGcj02, [4.9, 52.37], [4.9, 52.37]],
  ['GCJ-02 to BD-09', gcj02ToBd09, [116.404, 39.915], [116.41036949371029, 39.92133699351021]],
])('%s', (_, convert, from, to) => {
  convert(from).forEach((value, index) => expect(value).toBeCloseTo(to[index]!, 9));
});

test('there and back over all of China within a centimetre', () => {
  const cities: LongitudeLatitude[] = [
    [116.404, 39.915],
    [75.99, 39.47],
    [114.06, 22.54],
    [126.53, 45.8],
  ];
  for (const [longitude, latitude] of cities) {
    const back = gcj02ToWgs84(bd09ToGcj02(gcj02ToBd09(wgs84ToGcj02([longitude, latitude]))));
    // Seven digits allow a difference of 0.00000005 degrees, about 6 mm on the ground.
    expect(back).toEqual([expect.closeTo(longitude, 7), expect.closeTo(latitude, 7)]);
  }
  // A published pair; its latitude and longitude come from a simpler formula.
  const [longitude, latitude] = bd09ToGcj02([116.404, 39.915]);
  expect(calculateDistance(latitude, longitude, 39.90865673957631, 116.39762729119315)).toBe(0);
});

const reading = (longitude: number, latitude: number): PositionReading => ({
  coords: { longitude, latitude, accuracy: 5 },
  timestamp: 1,
});

async function setUp(answer: PositionReading | PositionError) {
  const getCurrentPosition = async () => {
    if (answer instanceof PositionError) throw answer;
    return answer;
  };
  // The error comes before the reading: `firstValueFrom` below can give the reading only if the
  // service drops the error.
  const watchPosition = () => of(new PositionError(3, 'late'), reading(1, 2));
  const position = { provide: DevicePosition, useValue: { getCurrentPosition, watchPosition } };
  return (await createEngine({}, [position])).get(GeolocationService);
}

test('the position for the map of China comes only on request and only with coordinates', async () => {
  const service = await setUp(reading(116.404, 39.915));
  expect(await service.getCurrentPosition()).not.toHaveProperty('cn_coords');
  const { cn_coords } = await service.getCurrentPosition({ isCn: true });
  expect([cn_coords!.cn_lat, cn_coords!.cn_lon]).toEqual([expect.closeTo(39.9227, 3), expect.closeTo(116.4167, 3)]);
  // A longitude of 0 counts as a missing coordinate, so even the request for China gets the plain
  // reading.
  expect(await (await setUp(reading(0, 39))).getCurrentPosition({ isCn: true })).not.toHaveProperty('cn_coords');
  expect(await firstValueFrom(service.watchPosition())).toEqual(reading(1, 2));
});

test.each([
  [1, 'permissionDenied'],
  [2, 'positionFailed'],
  [3, 'positionFailed'],
])('failure %i tells the user "%s"', async (code, reason) => {
  const result = await (await setUp(new PositionError(code, 'no'))).getCurrentPosition();
  expect(result).toEqual({ code, message: 'no', ui_message: `geolocation.message.error.${reason}` });
});
