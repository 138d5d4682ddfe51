import { Injectable } from '@angular/core';
import { Observable } from 'rxjs';
import { DevicePosition, type PositionError, type PositionReading, type PositionRequest } from '../device-position';
import { toPositionError } from '../common/position-error';

const toReading = ({ coords, timestamp }: GeolocationPosition): PositionReading => {
  const { latitude, longitude, accuracy } = coords;
  return { coords: { latitude, longitude, accuracy }, timestamp };
};

/** Asks the browser itself: the plugin fetches its code at the first question, which fails without a network. */
@Injectable()
export class BrowserPosition extends DevicePosition {
  getCurrentPosition(request: PositionRequest): Promise<PositionReading> {
    return new Promise((resolve, reject) =>
      navigator.geolocation.getCurrentPosition(
        position => resolve(toReading(position)),
        error => reject(toPositionError(error)),
        request,
      ),
    );
  }

  watchPosition(request: PositionRequest): Observable<PositionReading | PositionError> {
    return new Observable(subscriber => {
      const watch = navigator.geolocation.watchPosition(
        position => subscriber.next(toReading(position)),
        error => subscriber.next(toPositionError(error)),
        request,
      );
      return () => navigator.geolocation.clearWatch(watch);
    });
  }
}
