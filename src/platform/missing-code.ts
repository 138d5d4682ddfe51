/** Code that loads when it is first needed: a new deployment has replaced it, or there is no network to fetch it. */
export class MissingCodeError extends Error {}

/** The words of the browsers. */
const MISSING = /dynamically imported module|importing a module script failed/i;

export const isCodeMissing = (error: unknown): boolean =>
  error instanceof MissingCodeError || MISSING.test(String((error as Partial<Error> | null)?.message));

/** Whether starting anew would bring the app back. */
export const isAppReachable = (): Promise<boolean> =>
  fetch(document.baseURI, { method: 'HEAD', cache: 'no-store', signal: AbortSignal.timeout(5000) }).then(
    () => true,
    () => false,
  );
