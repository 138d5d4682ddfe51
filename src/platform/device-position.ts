import type { Observable } from 'rxjs';

export interface PositionRequest {
  /** Milliseconds. */
  timeout: number;
  enableHighAccuracy: boolean;
}

export interface DeviceCoordinates {
  latitude: number;
  longitude: number;
  accuracy: number;
}

export interface PositionReading {
  coords: DeviceCoordinates;
  timestamp: number;
}

export const PERMISSION_DENIED = 1;
export const POSITION_UNAVAILABLE = 2;
export const POSITION_TIMED_OUT = 3;

export class PositionError extends Error {
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message);
    this.name = 'PositionError';
  }
}

export abstract class DevicePosition {
  /** Rejects with a `PositionError`. */
  abstract getCurrentPosition(request: PositionRequest): Promise<PositionReading>;
  /** Emits failures too and goes on; ends with its subscription. */
  abstract watchPosition(request: PositionRequest): Observable<PositionReading | PositionError>;
}
