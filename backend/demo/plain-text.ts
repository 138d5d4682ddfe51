const MARKS: Record<string, string> = {
  acute: '\u0301',
  cedil: '\u0327',
  circ: '\u0302',
  grave: '\u0300',
  ring: '\u030a',
  tilde: '\u0303',
  uml: '\u0308',
};

const CHARACTERS: Record<string, string> = {
  ...{ amp: '&', lt: '<', gt: '>', nbsp: ' ', szlig: 'ß', oslash: 'ø', Oslash: 'Ø', aelig: 'æ', AElig: 'Æ' },
  ...{ quot: '"', apos: "'", lsquo: '‘', rsquo: '’', sbquo: '‚', ldquo: '“', rdquo: '”', bdquo: '„' },
  ...{ laquo: '«', raquo: '»', ndash: '–', mdash: '—', hellip: '…', bull: '•', euro: '€', deg: '°' },
  ...{ sup2: '²', sup3: '³', frac12: '½', times: '×', plusmn: '±', micro: 'µ' },
};

function character(entity: string, name: string): string {
  const code = /^#(?:x([\da-f]+)|(\d+))$/i.exec(name);
  if (code) return String.fromCodePoint(code[1] ? parseInt(code[1], 16) : Number(code[2]));
  const [, letter = '', mark = ''] = /^([a-z])([a-z]+)$/i.exec(name) ?? [];
  return CHARACTERS[name] ?? (MARKS[mark] ? (letter + MARKS[mark]).normalize('NFC') : entity);
}

/** What a reader sees of a text with markup, in one line. */
export const plainText = (html: unknown): string =>
  String(html ?? '')
    .replace(/<\/(p|li|h\d|td|th)>|<br\s*\/?>/g, ' ')
    .replace(/<[^>]*>/g, '')
    .replace(/&(#?\w+);/g, character)
    .trim();
