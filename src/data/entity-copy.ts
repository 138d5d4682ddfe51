import type { ModelClass } from './models';

const readOnly = new Map<object, Set<string>>();

/** Members that a class computes or does; a server row may carry a value under the same name. */
function computedMembers(prototype: object): Set<string> {
  const known = readOnly.get(prototype);
  if (known) return known;
  const names = new Set(['__proto__']);
  for (let level = prototype; level && level !== Object.prototype; level = Object.getPrototypeOf(level)) {
    for (const [name, { get, set, value }] of Object.entries(Object.getOwnPropertyDescriptors(level)))
      if ((get && !set) || typeof value === 'function') names.add(name);
  }
  readOnly.set(prototype, names);
  return names;
}

/** A new record of the class with every member of the given one; the given one stays as it is. */
export function toEntity<T extends object>(type: ModelClass<T>, record: object): T {
  const entity = new type() as T & Record<string, unknown>;
  const computed = computedMembers(type.prototype);
  for (const name of Object.keys(record)) {
    if (!computed.has(name)) (entity as Record<string, unknown>)[name] = (record as Record<string, unknown>)[name];
  }
  return entity;
}
