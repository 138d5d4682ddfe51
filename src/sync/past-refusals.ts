import { isRefusal } from './job-queue/job-failure';

/** What the server does not want holds nothing else up: all is tried, then the first refusal is thrown. */
export async function pastRefusals<T>(items: Iterable<T>, work: (item: T) => Promise<void>): Promise<void> {
  let refusal: unknown;
  for (const item of items) {
    try {
      await work(item);
    } catch (error) {
      if (!isRefusal(error)) throw error;
      refusal ??= error;
    }
  }
  if (refusal) throw refusal;
}
