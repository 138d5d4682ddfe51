import type { JobFinishMessage } from '../../data/entities/system';

/** The event of jobs that send one record. */
export const UPLOAD = 'singleEntitySync';

export interface JobRequest {
  /** Stored with a UUID behind it. */
  name: string;
  /** The handler's method. */
  event: string;
  eventParams?: Record<string, unknown>;
  priority?: number;
  finishMessage?: JobFinishMessage;
  /** False queues the stored job of this name again. */
  persist?: boolean;
  maxRetries?: number;
}

export interface SingleSyncOverrides extends Partial<Omit<JobRequest, 'eventParams'>> {
  eventParams?: { options?: Record<string, unknown> } & Record<string, unknown>;
}

/** The work is done, but the back end refused what was asked: no retry and no success message. */
export interface JobOutcome {
  refused?: boolean;
}

export type JobHandler = (params?: Record<string, unknown>) => Promise<JobOutcome | void>;

export interface JobFinishedPayload {
  result: 'completed' | 'retryable-error' | 'fatal-error';
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

function merge(base: object, changes: object): Record<string, unknown> {
  const merged: Record<string, unknown> = { ...base };
  for (const [name, value] of Object.entries(changes)) {
    const old = merged[name];
    if (value !== undefined) merged[name] = isRecord(old) && isRecord(value) ? merge(old, value) : value;
  }
  return merged;
}

/** The job that uploads one record; overrides are merged in depth. */
export function singleSyncRequest(
  { table, uuid }: { table?: string; uuid: string },
  overrides: SingleSyncOverrides = {},
): JobRequest {
  const request: JobRequest = {
    name: `single_sync_${table}`,
    event: UPLOAD,
    eventParams: { table, uuid, options: { updateView: false } },
    finishMessage: { error: 'synchronisation.message.error.syncError' },
  };
  return merge(request, overrides) as unknown as JobRequest;
}
