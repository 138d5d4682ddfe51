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
  /** What a running watch said last. It tells every change, and until one a browser answers no other question. */
  private watched?: PositionReading;

  getCurrentPosition(request: PositionRequest): Promise<PositionReading> {
    if (this.watched) return Promise.resolve(this.watched);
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
        position => subscriber.next((this.watched = toReading(position))),
        error => {
          this.watched = undefined;
          subscriber.next(toPositionError(error));
        },
        request,
      );
      return () => {
        this.watched = undefined;
        navigator.geolocation.clearWatch(watch);
      };
    });
  }
}
