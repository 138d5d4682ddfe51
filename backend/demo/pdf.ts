/** Where the fonts of a document differ from Latin 1. */
const WINDOWS = new Map(
  Array.from({ length: 32 }, (_, at) => [new TextDecoder('windows-1252').decode(Uint8Array.of(0x80 + at)), 0x80 + at]),
);
/** Letters that are no sum of a letter and a mark. */
const STROKED = new Map(Object.entries({ Đ: 'D', đ: 'd', Ł: 'L', ł: 'l' }));

const LINES_PER_PAGE = 40;
const LINE_WIDTH = 88;
const HEADING = '# ';

/** Pages of text that every viewer opens. Lines that begin with "# " are headings. */
export function pdf(lines: string[]): Uint8Array {
  const pages = inPages(lines.flatMap(wrap));
  const kids = pages.map((_, at) => `${5 + at * 2} 0 R`).join(' ');
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Kids [${kids}] /Count ${pages.length} >>`,
    ...['Helvetica', 'Helvetica-Bold'].map(
      font => `<< /Type /Font /Subtype /Type1 /BaseFont /${font} /Encoding /WinAnsiEncoding >>`,
    ),
    ...pages.flatMap((page, at) => {
      const stream = `BT 18 TL 50 790 Td\n${page.map(show).join('\n')}\nET`;
      return [
        `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents ${6 + at * 2} 0 R ` +
          '/Resources << /Font << /F1 3 0 R /F2 4 0 R >> >> >>',
        `<< /Length ${stream.length} >>\nstream\n${stream}\nendstream`,
      ];
    }),
  ];
  let file = '%PDF-1.4\n';
  const offsets = objects.map((object, at) => {
    const offset = file.length;
    file += `${at + 1} 0 obj\n${object}\nendobj\n`;
    return `${String(offset).padStart(10, '0')} 00000 n \n`;
  });
  const table = `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${offsets.join('')}`;
  file += `${table}trailer\n<< /Size ${objects.length + 1} /Root 1 0 R >>\nstartxref\n${file.length}\n%%EOF\n`;
  return Buffer.from(file, 'latin1');
}

/** One character is one byte from here on, so lengths and offsets are right. */
const encode = (text: string) =>
  [...text.normalize('NFC')]
    .map(character => {
      // A letter with a mark that the fonts lack is shown without it.
      const code = [character, STROKED.get(character) ?? character.normalize('NFD')]
        .map(form => WINDOWS.get(form) ?? form.codePointAt(0)!)
        .find(found => found < 256);
      return code ? String.fromCharCode(code) : '?';
    })
    .join('');

function show(line: string): string {
  const isHeading = line.startsWith(HEADING);
  const text = encode(isHeading ? line.slice(HEADING.length) : line).replace(/[\\()]/g, '\\$&');
  return `/${isHeading ? 'F2 14' : 'F1 11'} Tf (${text}) Tj T*`;
}

function wrap(line: string): string[] {
  const lines = [''];
  for (const word of line.split(' ')) {
    const last = lines.at(-1)!;
    if (last && last.length + word.length >= LINE_WIDTH) lines.push(word);
    else lines[lines.length - 1] = last || lines.length > 1 ? `${last} ${word}` : word;
  }
  return lines;
}

function inPages(lines: string[]): string[][] {
  const count = Math.max(1, Math.ceil(lines.length / LINES_PER_PAGE));
  return Array.from({ length: count }, (_, at) => lines.slice(at * LINES_PER_PAGE, (at + 1) * LINES_PER_PAGE));
}
