import { isNetworkFailure } from '../core/failure';

/** Trying again later may help; any other failure needs a developer. */
export const isRecoverable = (error: unknown): boolean =>
  isNetworkFailure(error) || !!(error as Partial<Error> | null)?.message?.includes('NOT NULL constraint failed');
