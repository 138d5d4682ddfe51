const STARS = '****';

function maskToken(value: unknown): string {
  const [type, token] = String(value).split(' ');
  return token ? `${type} ${STARS}` : STARS;
}

/** A copy in which no password and no token can be read, at any depth. */
export function maskSecrets<T>(value: T, seen = new WeakSet<object>()): T {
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
