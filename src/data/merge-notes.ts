import { isSame } from './local-edits';

/** Several people add to these texts, so neither one's takes the place of the other's. */
export const NOTES = ['notes', 'visit_notes'];

export const isNotes = (column: string): boolean => NOTES.includes(column);

const linesOf = (text: unknown): string[] => String(text ?? '').split(/\r?\n/);

function countLines(text: unknown): Map<string, number> {
  const alike = Map.groupBy(linesOf(text), line => line.trim());
  return new Map([...alike].map(([line, { length }]) => [line, length]));
}

interface Versions {
  /** What the user has changed, then what the server may have got of it already. */
  earlier: unknown[];
  mine: unknown;
  theirs: unknown;
}

/**
 * Theirs, and below them what the user has added. Compared line by line, so that what both have is there once, and what
 * the user has taken out or written anew does not come back beside the new form.
 */
export function mergeNotes({ earlier, mine, theirs }: Versions): unknown {
  if (earlier.some(text => isSame(text, theirs))) return mine;
  if (earlier.every(text => isSame(text, mine))) return theirs;
  const keysOf = (...texts: unknown[]) => new Set(texts.flatMap(linesOf).map(line => line.trim()));
  const [own, known] = [keysOf(mine), keysOf(...earlier)];
  const isBlank = (line: string) => !line.trim();
  const kept = linesOf(theirs).filter(line => isBlank(line) || own.has(line.trim()) || !known.has(line.trim()));
  // A line may well stand there several times, such as "2 cans" below each room.
  const [before, others] = [countLines(earlier[0]), countLines(theirs)];
  const seen = new Map<string, number>();
  const added = linesOf(mine).filter(line => {
    const key = line.trim();
    const times = (seen.get(key) ?? 0) + 1;
    seen.set(key, times);
    return !key || times > Math.max(before.get(key) ?? 0, others.get(key) ?? 0);
  });
  return [kept, added]
    .map(lines => lines.join('\n').trim())
    .filter(text => text)
    .join('\n');
}

/** A note that was typed without the earlier ones in sight. */
export const addNotes = (notes: string | null, added: string): string =>
  mergeNotes({ earlier: [''], mine: added, theirs: notes }) as string;

/** `changes` of a record that was shown a while ago: notes that others have stored since then stay beside the user's. */
export function besideStoredNotes<T extends object>(
  changes: Partial<T>,
  shown: Partial<T>,
  stored: Partial<T>,
): Partial<T> {
  const merged = (Object.keys(changes) as (keyof T & string)[])
    .filter(isNotes)
    .map(name => [name, mergeNotes({ earlier: [shown[name]], mine: changes[name], theirs: stored[name] })]);
  return { ...changes, ...Object.fromEntries(merged) };
}
