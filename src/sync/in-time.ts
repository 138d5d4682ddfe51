import { HttpFailure, TIMED_OUT } from '../platform/http-client';

/** For an answer that the user waits for with nothing else to do: after so many milliseconds it has failed. */
export function inTime<T>(answer: Promise<T>, limit: number, url: string): Promise<T> {
  const tooLate = new Promise<never>((_, reject) => {
    setTimeout(() => reject(new HttpFailure(TIMED_OUT, 'No answer in time', url)), limit);
  });
  return Promise.race([answer, tooLate]);
}
