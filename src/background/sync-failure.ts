/** Trying again later may help; any other failure needs a developer. */
export function isRecoverable(error: unknown): boolean {
  const { status, statusText, message } = (error ?? {}) as { status?: number; statusText?: string; message?: string };
  if (status === 0) return statusText === 'Unknown Error';
  return [-1, -4, 504].includes(status as number) || !!message?.includes('NOT NULL constraint failed');
}
