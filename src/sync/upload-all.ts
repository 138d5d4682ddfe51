import { isRefusal } from './job-queue/job-failure';

const passed = new WeakSet<object>();

/** Refused, or the server stumbles over it; any other failure meets whatever follows too. */
const isItsOwnFault = (error: unknown): error is object =>
  isRefusal(error) || (error as { status?: number } | null)?.status === 500;

/** What the server does not take holds nothing else up: all is tried, then the first failure is thrown. */
export async function uploadAll<T>(items: Iterable<T>, upload: (item: T) => Promise<void>): Promise<void> {
  let failure: object | undefined;
  for (const item of items) {
    try {
      await upload(item);
    } catch (error) {
      if (!isItsOwnFault(error)) throw error;
      failure ??= error;
    }
  }
  if (!failure) return;
  passed.add(failure);
  throw failure;
}

/** The table is up to date but for single records that the server did not take: others may follow it. */
export const isOnlyUploads = (error: unknown): boolean => passed.has(error as object);
