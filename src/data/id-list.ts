import { parseJson, toJsonText } from '../core/json';

const toNumber = (id: unknown): number => (typeof id === 'string' ? parseInt(id, 10) : (id as number));

/** Reads a column that holds the JSON text of a list of ids; the server may have sent the ids as texts. */
export function parseIdList(text: string | null | undefined): number[] {
  const ids = parseJson<unknown>(text, []);
  return Array.isArray(ids) ? ids.map(toNumber) : [];
}

/** The stored form of an id list, whether it comes as a list from the server or already as JSON text. */
export const idListText = (value: unknown): string | null =>
  toJsonText(Array.isArray(value) ? value.map(toNumber) : value);
