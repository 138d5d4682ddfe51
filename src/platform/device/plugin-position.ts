import { Injectable } from '@angular/core';
import { Observable } from 'rxjs';
import { DevicePosition, type PositionError, type PositionReading, type PositionRequest } from '../device-position';
import { toPositionError } from '../common/position-error';

const load = () => import('@capacitor/geolocation');

@Injectable()
export class PluginPosition extends DevicePosition {
  async getCurrentPosition(request: PositionRequest): Promise<PositionReading> {
    const { Geolocation } = await load();
    try {
      return await Geolocation.getCurrentPosition(request);
    } catch (error) {
      throw toPositionError(error as Error);
    }
  }

  watchPosition(request: PositionRequest): Observable<PositionReading | PositionError> {
    return new Observable(subscriber => {
      const watch = load().then(({ Geolocation }) =>
        Geolocation.watchPosition(request, (position, error) => subscriber.next(position ?? toPositionError(error))),
      );
      watch.catch(error => subscriber.next(toPositionError(error)));
      return () =>
        void Promise.all([load(), watch]).then(
          ([{ Geolocation }, id]) => Geolocation.clearWatch({ id }),
          () => undefined,
        );
    });
  }
}
