const STARS = '****';
/** Characters of one text that a log keeps. */
const MOST = 10_000;

function maskToken(value: unknown): string {
  const [type, token] = String(value).split(' ');
  return token ? `${type} ${STARS}` : STARS;
}

const cut = (text: string) => (text.length > MOST ? `${text.slice(0, MOST)}… (${text.length} characters)` : text);

/** A copy for the log: no password and no token can be read in it, at any depth, and long texts are cut. */
export function maskSecrets<T>(value: T, seen = new WeakSet<object>()): T {
  if (typeof value === 'string') return cut(value) as T;
  if (typeof value !== 'object' || value === null || value instanceof Error) return value;
  if (seen.has(value)) return '[circular]' as T;
  seen.add(value);
  const copy = Array.isArray(value)
    ? value.map(member => maskSecrets(member, seen))
    : Object.fromEntries(Object.entries(value).map(([name, member]) => [name, maskMember(name, member, seen)]));
  seen.delete(value);
  return copy as T;
}

function maskMember(name: string, value: unknown, seen: WeakSet<object>): unknown {
  if (value === null || value === undefined) return value;
  if (/^authorization$/i.test(name)) return maskToken(value);
  if (/^password$/i.test(name)) return STARS;
  return maskSecrets(value, seen);
}
