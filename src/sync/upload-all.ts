import { isItsOwnFault } from '../core/failure';

const passed = new WeakSet<object>();

interface Uploaded {
  uuid: string;
}

export interface NotTaken extends Uploaded {
  error: unknown;
}

/** What the server does not take holds nothing else up: all is tried, and the failures are answered. */
export async function uploadEach<T extends Uploaded>(
  records: Iterable<T>,
  upload: (record: T) => Promise<void>,
  holdsNothingUp: (error: unknown) => boolean = isItsOwnFault,
): Promise<NotTaken[]> {
  const failures: NotTaken[] = [];
  for (const record of records) {
    try {
      await upload(record);
    } catch (error) {
      if (!holdsNothingUp(error)) throw error;
      failures.push({ uuid: record.uuid, error });
    }
  }
  return failures;
}

/** The same for work that fails with its first failure. */
export async function uploadAll<T extends Uploaded>(
  records: Iterable<T>,
  upload: (record: T) => Promise<void>,
): Promise<void> {
  throwFirst(await uploadEach(records, upload));
}

export function throwFirst([first]: NotTaken[]): void {
  if (!first) return;
  passed.add(first.error as object);
  throw first.error;
}

/** The table is up to date but for single records that the server did not take: others may follow it. */
export const isOnlyUploads = (error: unknown): boolean => passed.has(error as object);
