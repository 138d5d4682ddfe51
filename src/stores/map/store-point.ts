import type { Account } from '../../data/entities/accounts';
import { bd09ToGcj02, gcj02ToWgs84, type LongitudeLatitude, wgs84ToGcj02 } from '../../services/device/china-datum';
import { type MapPoint, mapPoint } from '../../ui/map/map-view';

type Datum = 'WGS-84' | 'GCJ-02';

const converted = ({ lat, lon }: MapPoint, convert: (place: LongitudeLatitude) => LongitudeLatitude): MapPoint => {
  const [longitude, latitude] = convert([lon, lat]);
  return { lat: latitude, lon: longitude };
};

/** Where the satellites see a place of the map for China, which has a datum of its own. */
export const offChinaMap = (point: MapPoint): MapPoint => converted(point, place => gcj02ToWgs84(bd09ToGcj02(place)));

/** Where navigation apps find the store. */
export function storePoint(store: Account): MapPoint | null {
  const onChinaMap = mapPoint(store.address_cn_lat, store.address_cn_lon);
  if (onChinaMap) return offChinaMap(onChinaMap);
  return (
    mapPoint(store.address_lat, store.address_lon) ?? mapPoint(store.primary_address_lat, store.primary_address_lon)
  );
}

/** The same place on tiles that are drawn in another datum. */
export const onTiles = (point: MapPoint, datum: Datum): MapPoint =>
  datum === 'GCJ-02' ? converted(point, wgs84ToGcj02) : point;
