import { PositionError } from '../../platform/device-position';

/** What `handleError` logs and says when a step of a visit fails: without a position the user can help himself. */
export const stepError = (error: unknown, section: string): [error: unknown, section: string, key?: string] =>
  error instanceof PositionError
    ? [JSON.stringify({ code: error.code, message: error.message }), section, 'common.error.geolocation']
    : [error, section];
