import { isSame } from './local-edits';

/** Several people add to these texts, so neither one's takes the place of the other's. */
export const NOTES = ['notes', 'visit_notes'];

export const isNotes = (column: string): boolean => NOTES.includes(column);

const linesOf = (text: unknown): string[] => (text ? String(text).split(/\r?\n/) : []);

const isAlike = (a: string, b: string): boolean => a.trim() === b.trim();

interface Changes {
  before: string[];
  /** Whether each earlier line is still there. */
  kept: boolean[];
  /** What was written before each of them, and below the last one. */
  added: string[][];
}

function changesOf(earlier: unknown, text: unknown): Changes {
  const [before, after] = [linesOf(earlier), linesOf(text)];
  // Long notes have little that is new: only what lies between the first and the last change is compared.
  const longest = Math.min(before.length, after.length);
  let head = 0;
  while (head < longest && isAlike(before[head]!, after[head]!)) head++;
  let tail = 0;
  while (tail < longest - head && isAlike(before.at(-1 - tail)!, after.at(-1 - tail)!)) tail++;
  const { kept, added } = compare(before.slice(head, before.length - tail), after.slice(head, after.length - tail));
  const unchanged = (length: number) => ({ kept: Array(length).fill(true), added: Array.from({ length }, () => []) });
  return {
    before,
    kept: [...unchanged(head).kept, ...kept, ...unchanged(tail).kept],
    added: [...unchanged(head).added, ...added, ...unchanged(tail).added],
  };
}

function compare(before: string[], after: string[]): Pick<Changes, 'kept' | 'added'> {
  // How many lines the rests of both have in common, from each pair of places on.
  const common = [...before, ''].map(() => new Uint32Array(after.length + 1));
  for (let i = before.length - 1; i >= 0; i--) {
    for (let j = after.length - 1; j >= 0; j--) {
      const without = Math.max(common[i + 1]![j]!, common[i]![j + 1]!);
      common[i]![j] = isAlike(before[i]!, after[j]!) ? common[i + 1]![j + 1]! + 1 : without;
    }
  }
  const kept: boolean[] = [];
  const added: string[][] = [[]];
  let next = 0;
  for (const [i, line] of before.entries()) {
    const place = added[i]!;
    while (next < after.length && !isAlike(line, after[next]!) && common[i]![next + 1]! > common[i + 1]![next]!) {
      place.push(after[next++]!);
    }
    kept.push(next < after.length && isAlike(line, after[next]!));
    if (kept[i]) next++;
    // What stands for a line that is gone comes before the next one that is left.
    added.push(kept[i] ? [] : place.splice(0));
  }
  added.at(-1)!.push(...after.slice(next));
  return { kept, added };
}

const countChanges = ({ kept, added }: Changes): number => kept.filter(isKept => !isKept).length + added.flat().length;

interface Versions {
  /** What the user has changed, then what the server may have got of it already. */
  earlier: unknown[];
  mine: unknown;
  theirs: unknown;
}

/**
 * What each has added, taken out or written anew, line by line. Where both have added something, theirs comes first, and
 * what both begin with stands there once.
 */
export function mergeNotes({ earlier, mine, theirs }: Versions): unknown {
  if (earlier.some(text => isSame(text, theirs))) return mine;
  if (earlier.every(text => isSame(text, mine))) return theirs;
  const [base] = earlier
    .toReversed()
    .map(text => ({ text, changes: changesOf(text, theirs) }))
    .sort((a, b) => countChanges(a.changes) - countChanges(b.changes));
  const [others, own] = [base!.changes, changesOf(base!.text, mine)];
  const lines = others.added.flatMap((added, place) => {
    const typed = own.added[place]!;
    const fresh = typed.findIndex(line => !added.some(other => isAlike(line, other)));
    const isLeft = others.kept[place] && own.kept[place];
    return [...added, ...(fresh < 0 ? [] : typed.slice(fresh)), ...(isLeft ? [others.before[place]!] : [])];
  });
  return lines.join('\n').trim();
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
