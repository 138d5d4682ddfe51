/*
 * Asks the device for its position, once or continuously, and turns the answer into a result that
 * callers can show. Both ways lead through `locate`, which adds the position for the map of China
 * on request and logs what was found. They differ in failures: a single request returns one as a
 * value with a text key, while a watch leaves it out and goes on.
 */
import { Injectable, inject } from '@angular/core';
import { filter, map, type Observable } from 'rxjs';
import { LoggerService } from '../../core/logger.service';
import {
  DevicePosition,
  PERMISSION_DENIED,
  type PositionError,
  type PositionReading,
  type PositionRequest,
} from '../../platform/device-position';
import { gcj02ToBd09, wgs84ToGcj02 } from './china-datum';
import { calculateDistance, toRadius } from './distance';

export interface LocatedPosition extends PositionReading {
  /** Where the outside map for China shows the position. */
  cn_coords?: { cn_lat: number; cn_lon: number };
}

export interface FailedPosition {
  code: number;
  message: string;
  /** Key of the text that tells the user. */
  ui_message: string;
  /**
   * Declared as always undefined so that callers may read `coords` on either kind of result and
   * tell by it which one they have.
   */
  coords?: undefined;
  cn_coords?: undefined;
}

export type PositionResult = LocatedPosition | FailedPosition;

export interface PositionOptions {
  isCn?: boolean;
  geolocationOptions?: PositionRequest;
}

/**
 * Stands in only when the caller gives no request at all. The two are not merged: a request with
 * just a timeout does not get high accuracy from here.
 */
const DEFAULT_REQUEST: PositionRequest = { timeout: 15000, enableHighAccuracy: true };

@Injectable({ providedIn: 'root' })
export class GeolocationService {
  private readonly position = inject(DevicePosition);
  private readonly logger = inject(LoggerService);

  readonly calculateDistance = calculateDistance;
  readonly toRadius = toRadius;

  /** Never rejects: a failure is a result without `coords`. */
  async getCurrentPosition(options: PositionOptions = {}): Promise<PositionResult> {
    try {
      const reading = await this.position.getCurrentPosition(options.geolocationOptions ?? DEFAULT_REQUEST);
      return this.locate('getCurrentPosition', reading, options);
    } catch (error) {
      return this.handlePositionError(error as PositionError);
    }
  }

  watchPosition(options: PositionOptions = {}): Observable<LocatedPosition> {
    return this.position.watchPosition(options.geolocationOptions ?? DEFAULT_REQUEST).pipe(
      filter((item): item is PositionReading => 'coords' in item && !!item.coords),
      map(reading => this.locate('watchPosition', reading, options)),
    );
  }

  getCnPosition(position: PositionReading): LocatedPosition {
    const { longitude, latitude } = position.coords;
    // Without both coordinates, and 0 counts as none, the reading goes back as it came, without
    // `cn_coords`.
    if (!longitude || !latitude) return position;
    // The order matters, as the second conversion expects the national datum that the first one
    // gives: 116.404, 39.915 ends near 116.4167, 39.9227.
    const [cn_lon, cn_lat] = gcj02ToBd09(wgs84ToGcj02([longitude, latitude]));
    // A browser's position object has no members of its own to spread.
    return { coords: position.coords, timestamp: position.timestamp, cn_coords: { cn_lat, cn_lon } };
  }

  handlePositionError({ code, message }: Pick<PositionError, 'code' | 'message'>): FailedPosition {
    // Only a refused permission has a text of its own; codes 2 and 3, for example, share the
    // general one.
    const reason = code === PERMISSION_DENIED ? 'permissionDenied' : 'positionFailed';
    return { code, message, ui_message: `geolocation.message.error.${reason}` };
  }

  private locate(
    function_name: string,
    reading: PositionReading,
    { isCn = false, geolocationOptions = DEFAULT_REQUEST }: PositionOptions,
  ): LocatedPosition {
    const position = isCn ? this.getCnPosition(reading) : reading;
    const details = { options: JSON.stringify(geolocationOptions), position: JSON.stringify(position), is_cn: isCn };
    // Not awaited, so that logging does not hold up the position.
    void this.logger.debug({ section: 'geolocation-service', function_name, ...details }, 'User current position');
    return position;
  }
}
