/** Reads a JSON text column; an empty or damaged text gives the fallback, so one bad row never breaks a screen. */
export function parseJson<T>(text: unknown, fallback: T): T {
  if (text === null || text === undefined || text === '') return fallback;
  if (typeof text !== 'string') return text as T;
  try {
    return (JSON.parse(text) ?? fallback) as T;
  } catch {
    return fallback;
  }
}

/** Server rows carry lists where the device stores JSON text. */
export const toJsonText = (value: unknown): string | null =>
  value === null || value === undefined ? null : typeof value === 'string' ? value : JSON.stringify(value);
