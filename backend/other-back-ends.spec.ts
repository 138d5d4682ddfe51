/*
 * Exercises the services beside the main API: cases, standard lists, catalogue, report documents,
 * the viewer and the log. The tests share one back end and nothing is reset between them, so
 * records made by one remain for the next. The report test is the longest path: it fetches data,
 * generates a PDF twice and reads the second through the viewer.
 */
import { DatabaseSync } from 'node:sqlite';
import { writeFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Row } from './demo/types.ts';
import { tokenOf } from './sign-on.ts';
import { demoData, startTestBackend, type TestBackend } from './testing.ts';

let backend: TestBackend;

beforeAll(async () => {
  // The doors are seeded before the other part, yet their building part has the higher id and
  // weight, so the report must reorder them. The comment with markup and entities tests the
  // conversion to plain text, and the blank entry for 2050 must disappear.
  const data = demoData(
    {
      specifications: [{ uuid: 'spec', id: 5, owner_id: 1, name: 'Café (north)' }],
      'specification-building-parts': [
        { uuid: 'doors', id: 5, specification_id: 5, building_part_id: 8 },
        { uuid: 'part', id: 6, specification_id: 5, building_part_id: 7 },
      ],
      'specification-surfaces': [
        {
          uuid: 'door',
          specification_building_part_uuid: 'doors',
          comments: '<p>&bdquo;T&uuml;r&ldquo;, Dvo&#345;&aacute;k</p>',
        },
        {
          uuid: 'surface',
          specification_building_part_uuid: 'part',
          name: 'Sills',
          painting_system_name: 'Satin',
          warranty: 5,
          maintenance_years: '{"2030":"A","2033":"C","2035":"I/M","2050":" "}',
        },
      ],
    },
    {
      cases: [
        { uuid: 'c1', account_id: 1, internal_status_sid: 'open' },
        { uuid: 'c2', account_id: 2, internal_status_sid: 'closed' },
        { uuid: 'c3', account_id: 3, internal_status_sid: 'open' },
      ],
      caseLists: ['case_source', 'case_other'].map(name => ({ name, items: [] })),
      catalog: {
        building_parts: [
          { uuid: 'frames', id: 7, name: 'Frames', weight: 10 },
          { uuid: 'doors', id: 8, name: 'Doors', weight: 20 },
        ],
        sections: [
          { uuid: 's1', id: 1, name: 'Wall', weight: 2, updated_at: '2024-01-01 00:00:00' },
          { uuid: 's2', id: 2, name: 'Door', active: true, updated_at: '2024-06-01 00:00:00' },
        ],
      },
    },
  );
  backend = await startTestBackend(data);
});
afterAll(() => backend.close());

/**
 * Takes its token straight from the user name, without signing in, and returns only the `data`
 * part of the answer.
 */
const read = async <T>(path: string, init: RequestInit = {}): Promise<T> => {
  const headers = { Authorization: `Bearer ${tokenOf('ann')}`, 'Content-Type': 'application/json' };
  const answer = await fetch(backend.url + path, { headers, ...init });
  return ((await answer.json()) as { data: T }).data;
};
const filter = (where: object) => `filter=${encodeURIComponent(JSON.stringify({ where }))}`;

it('filters cases, also by many accounts or none', async () => {
  // The account ids form an "or" inside an "and", so the status must hold as well.
  const cases = async (ids: number[]) => {
    const or = ids.map(account_id => ({ account_id }));
    const found = await read<Row[]>(`/cm/cmapi/cases?${filter({ and: [{ or }, { internal_status_sid: 'open' }] })}`);
    return found.map(({ uuid }) => uuid);
  };
  // Case c2 belongs to account 2 but is closed, so only c1 remains.
  expect(await cases([1, 2])).toEqual(['c1']);
  // An empty "or" matches nothing; it must not fall back to all open cases.
  expect(await cases([])).toEqual([]);
  // The ids run from 0 to 49 and include accounts 1, 2 and 3; c2 is again left out by its status.
  expect(await cases(Array.from({ length: 50 }, (_, index) => index))).toEqual(['c1', 'c3']);
  expect(await read('/cm/cmapi/cases', { method: 'POST', body: '{"account_id":4}' })).toMatchObject({ id: 4 });
});

it('gives the standard lists asked for', async () => {
  expect(await read(`/sls/api/v1/stdlists?${filter({ or: [{ name: 'case_source' }] })}`)).toHaveLength(1);
});

it('exports the catalogue as a database and feeds its changes', async () => {
  // SQLite opens a path, so the export has to be written to disk. The process id keeps
  // simultaneous runs apart.
  const file = join(tmpdir(), `catalog-${process.pid}.sqlite`);
  writeFileSync(file, Buffer.from(await (await fetch(`${backend.url}/catalog/export/sqlite`)).arrayBuffer()));
  const db = new DatabaseSync(file);
  // Each section lacks a column the other has, so the table needs the columns of both, with null
  // in the gaps. SQLite has no boolean type, so true is read back as 1.
  expect(db.prepare('SELECT name, weight, active FROM sections ORDER BY id').all()).toEqual([
    { name: 'Wall', weight: 2, active: null },
    { name: 'Door', weight: null, active: 1 },
  ]);
  db.close();
  rmSync(file);
  // A deletion dated 2030 lies after the requested 2029, while the other section was last changed
  // in 2024. Deleted rows must therefore appear among the changes.
  backend.switches.put({ resource: 'catalog/sections', rows: [{ uuid: 's1', deleted_at: '2030-01-01 00:00:00' }] });
  const changes = await read<Row[]>('/catalog/changes/sections?since=2029-01-01T00:00:00.000Z');
  expect(changes.map(({ uuid }) => uuid)).toEqual(['s1']);
});

it('makes a report of what was asked for, which the viewer opens', async () => {
  const data = await read<object>(
    '/api/specifications/spec/report-data?kis=true&warranty=false&maintenanceScheme=true',
  );
  // Run twice so that the second report has an earlier one to count.
  const generate = () =>
    read('/dgs/api/v1/document/generate', {
      method: 'POST',
      body: JSON.stringify({
        data: { ...data, show_maintenance_scheme: true, show_warranty: false },
        document: { title: 'ADV-1', entity_uuid: 'spec' },
        attachments: [{ name: 'Terms' }, { name: 'Care' }],
      }),
    });
  expect(await generate()).toEqual({ warnings: [] });
  await generate();
  // Skips the first report; the second must carry version 2.
  const [, report] = await read<Row[]>('/api/specifications/spec/attachments');
  expect(report).toMatchObject({ title: 'ADV-1', type_id: 220040, approval_status_id: 590001 });
  expect(report!['meta']).toEqual([{ format: 'pdf' }, { version: 2 }]);

  const src = encodeURIComponent(`${backend.url}/api/attachments/${report!.uuid}/download`);
  // `fetch` follows the viewer's redirect, so the body is the PDF itself.
  const shown = await fetch(`${backend.url}/op/view.aspx?src=${src}`);
  // Latin-1 maps each byte to one character, so text in the PDF can be compared directly.
  const text = Buffer.from(await shown.arrayBuffer()).toString('latin1');
  // Parentheses are escaped inside PDF strings. The closing "Tj" right after 2035 proves that the
  // blank year 2050 was dropped. \x84 and \x93 are the Windows-1252 codes of the German quotation
  // marks, and the ř, which that set lacks, becomes a plain r.
  for (const line of [
    'Café \\(north\\)',
    'Chapters: Maintenance scheme',
    'Left out: NEN 2767, Warranty, Visit report',
    'Sills: Satin',
    '2030 paint, 2033 check, 2035 I/M) Tj',
    '2. Care',
    '\x84Tür\x93, Dvorák',
  ]) {
    expect(text).toContain(line);
  }
  // The surface has a warranty of 5, but the request switched that chapter off.
  expect(text).not.toContain('5 years');
  // The `s` flag lets the dot cross line breaks, as the two headings stand on different lines.
  expect(text).toMatch(/Frames.*Doors/s);
  expect((await fetch(`${backend.url}/op/view.aspx?src=https://example.com/a.pdf`)).status).toBe(400);
});

it('refuses a document of an unknown record in bare text', async () => {
  const headers = { Authorization: 'Bearer x', 'Content-Type': 'application/json' };
  // The header is needed to get past the 401; the empty body then names no specification.
  const answer = await fetch(`${backend.url}/dgs/api/v1/document/generate`, { method: 'POST', headers, body: '{}' });
  expect([answer.status, await answer.text()]).toEqual([400, expect.stringMatching(/^ERROR: \{/)]);
});

it('keeps log entries for tests to read', async () => {
  await read('/apploggw/log', { method: 'POST', body: '{"message":"hello"}' });
  // The entry is kept as it was sent, without added fields.
  expect(backend.switches.loggedEntries()).toEqual([{ message: 'hello' }]);
});
