/** The words that SQLite refuses as plain names. */
const KEYWORDS = new Set(
  (
    'add all alter and as autoincrement between case check collate commit constraint create cross default deferrable ' +
    'delete distinct drop else escape except exists foreign from full group having in index inner insert intersect into ' +
    'is isnull join left limit natural not notnull null on or order outer primary references returning right select set ' +
    'table then to transaction union unique update using values when where with'
  ).split(' '),
);

const PLAIN = /^[A-Za-z_][A-Za-z0-9_]*$/;

export const quote = (name: string): string =>
  PLAIN.test(name) && !KEYWORDS.has(name.toLowerCase()) ? name : `"${name.replaceAll('"', '""')}"`;

/** `city` becomes `alias.city`; a name that holds a point already says whose column it is. */
export function column(name: string, alias?: string): string {
  const point = name.indexOf('.');
  if (point >= 0) return `${quote(name.slice(0, point))}.${quote(name.slice(point + 1))}`;
  return alias ? `${quote(alias)}.${quote(name)}` : quote(name);
}

/** Quotes the aliases of a condition written by hand where they need it. */
export const quoteAliases = (text: string): string =>
  text.replace(
    /(^|[\s(=<>,])([A-Za-z_][\w-]*)\.(?=[A-Za-z_"])/g,
    (_match, before: string, alias: string) => `${before}${quote(alias)}.`,
  );

/** In an expression, columns of the main table are named without their alias; joined tables have the same names. */
export function qualify(expression: string, alias: string, columns: ReadonlySet<string>): string {
  return expression.replace(/'[^']*'|"[^"]*"|[A-Za-z_][\w.]*(?!\s*[\w(])/g, word =>
    columns.has(word) ? column(word, alias) : word,
  );
}
