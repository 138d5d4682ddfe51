import { NO_ANSWER, TIMED_OUT } from '../platform/http-client';

export const STORAGE_FULL = 'message.error.storageFull';

/** The words of SQLite, of browsers and of devices. */
const FULL = /disk is full|disk I\/O error|QuotaExceeded|No space|ENOSPC|out of space/i;

const statusOf = (error: unknown): number => (error as { status?: number } | null)?.status ?? NaN;

/** The request did not reach a working server: the same request may succeed later. */
export function isNetworkFailure(error: unknown): boolean {
  const status = statusOf(error);
  if (status === 0) return (error as { statusText?: string }).statusText === 'Unknown Error';
  return [NO_ANSWER, TIMED_OUT, 502, 503, 504].includes(status);
}

/** The back end no longer accepts the user's token: everything waits until he signs in again. */
export const isSignedOut = (error: unknown): boolean => statusOf(error) === 401;

/** Signed out, timed out, too many requests: the same request may be welcome later. */
export const isWelcomeLater = (error: unknown): boolean => [401, 408, 429].includes(statusOf(error));

/** The server has understood the request and does not want it: sending it again changes nothing. */
export const isRefusal = (error: unknown): boolean =>
  statusOf(error) >= 400 && statusOf(error) < 500 && !isWelcomeLater(error);

/** The refusal of what the server does not have, or has no longer. */
export const isMissing = (error: unknown): boolean => statusOf(error) === 404;

/** The refusal of what the record, as the server has it, does not allow. */
export const isUnprocessable = (error: unknown): boolean => statusOf(error) === 422;

/** The request is refused, or the server stumbles over it; any other failure meets whatever follows too. */
export const isItsOwnFault = (error: unknown): boolean => isRefusal(error) || statusOf(error) === 500;

export const isStorageFull = (error: unknown): boolean => {
  const { name, message } = (error ?? {}) as Partial<Error>;
  return FULL.test(`${name} ${message}`);
};
