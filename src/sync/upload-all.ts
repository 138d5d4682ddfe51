import { isRefusal } from './job-queue/job-failure';

const passed = new WeakSet<object>();

/** Refused, or the server stumbles over it; any other failure meets whatever follows too. */
const isItsOwnFault = (error: unknown): error is object =>
  isRefusal(error) || (error as { status?: number } | null)?.status === 500;

export interface NotTaken {
  uuid: string;
  error: unknown;
}

/** What the server does not take holds nothing else up: all is tried, and the failures are answered. */
export async function uploadEach<T>(
  items: Iterable<T>,
  upload: (item: T) => Promise<void>,
): Promise<{ item: T; error: object }[]> {
  const failures: { item: T; error: object }[] = [];
  for (const item of items) {
    try {
      await upload(item);
    } catch (error) {
      if (!isItsOwnFault(error)) throw error;
      failures.push({ item, error });
    }
  }
  return failures;
}

/** The same for work that fails with its first failure. */
export async function uploadAll<T>(items: Iterable<T>, upload: (item: T) => Promise<void>): Promise<void> {
  const [first] = await uploadEach(items, upload);
  if (!first) return;
  passed.add(first.error);
  throw first.error;
}

/** The table is up to date but for single records that the server did not take: others may follow it. */
export const isOnlyUploads = (error: unknown): boolean => passed.has(error as object);
