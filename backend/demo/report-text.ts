/*
 * Gathers what a specification says into one plain object and turns that object into the lines of
 * a document. reportData() reads rows through the lookup it is given and leaves out deleted ones
 * among the specification's own. reportLines() works from the object alone, without access to
 * rows. Between the two, the caller has to set the chapter flags on the object, since reportData()
 * fills in the contents of the chapters but not the flags that switch them on.
 */
import { plainText } from './plain-text.ts';
import type { Row } from './types.ts';

/** The rows of a resource or of a table of the catalogue. */
export type Records = (name: string) => Row[];

/** Optional chapters as the app asks for them, and the member by which the document generation knows them. */
const chapters = {
  nenScores: { name: 'NEN 2767', member: 'show_nen2767' },
  warranty: { name: 'Warranty', member: 'show_warranty' },
  maintenanceScheme: { name: 'Maintenance scheme', member: 'show_maintenance_scheme' },
  visitReport: { name: 'Visit report', member: 'visitReport' },
};
type Chapter = keyof typeof chapters;
/**
 * Object.keys() types its result as plain strings, hence the cast. The order of the entries above
 * is the order in which a report names its chapters.
 */
export const chapterNames = Object.keys(chapters) as Chapter[];

interface Surface {
  buildingPart: string;
  name: string;
  paintingSystem: string;
  preTreatments: string[];
  comments: string;
  /**
   * Missing, not zero, when the chapter was not asked for; describe() tells the two apart.
   */
  warranty?: number;
  maintenanceYears?: Record<string, string>;
}

/**
 * Everything is optional, so a partial object still gives a document. The open index at the end
 * lets the chapter flags be read by the member names listed in `chapters`.
 */
export interface ReportData {
  id?: number;
  uuid?: string;
  name?: string;
  adviceNumber?: string;
  project?: string;
  surfaces?: Surface[];
  sections?: { name: string; text: string }[];
  scores?: { base: string; minor: number; serious: number; major: number; conclusion: string }[];
  visitNotes?: string;
  [member: string]: unknown;
}

/** All versions of a specification's report carry it as their title. */
export const adviceNumber = ({ id }: Pick<Row, 'id'>): string => `ADV-${String(id).padStart(6, '0')}`;

const live = (row: Row) => !row.deleted_at;
/**
 * Null and undefined become empty text, but 0 stays '0'.
 */
const text = (value: unknown) => String(value ?? '');
/**
 * Rows without a weight count as 0 and so come before those with a positive one.
 */
const byWeight = (a: Row, b: Row) => Number(a['weight'] ?? 0) - Number(b['weight'] ?? 0);

/** What the main back end says of a specification, with the chapters that were asked for. */
export function reportData(
  records: Records,
  specification: Row,
  asked: Partial<Record<Chapter, boolean>>,
  baseNames: Record<string, string> = {},
): ReportData {
  // The specification's rows that are not deleted; the resource must have a specification_id
  // column.
  const own = (resource: string) =>
    records(resource).filter(row => live(row) && row['specification_id'] === specification.id);
  const catalogue = new Map(records('building_parts').map(part => [part.id, part]));
  // Each chosen part becomes its catalogue row plus the uuid of the row that chose it. The name
  // and weight thus come from the catalogue, while `link` is what the surfaces refer to. A part no
  // longer in the catalogue keeps only its link and gets an empty name.
  const parts = own('specification-building-parts')
    .map(({ uuid, building_part_id }) => ({ ...catalogue.get(Number(building_part_id)), link: uuid }) as Row)
    .sort(byWeight);
  // Surfaces follow the order of the parts. Warranty and maintenance years are spread in only if
  // asked for, as spreading false or undefined adds no member. An empty scheme is read as {}, but
  // text that is not JSON throws.
  const data: ReportData = {
    id: specification.id,
    uuid: specification.uuid,
    name: text(specification['name']),
    adviceNumber: adviceNumber(specification),
    project: text(records('projects').find(({ id }) => id === specification['project_id'])?.['name']),
    surfaces: parts.flatMap(part =>
      records('specification-surfaces')
        .filter(row => live(row) && row['specification_building_part_uuid'] === part['link'])
        .map(row => ({
          buildingPart: text(part['name']),
          name: text(row['name']),
          paintingSystem: text(row['painting_system_name']),
          preTreatments: records('surface-pre-treatments')
            .filter(treatment => live(treatment) && treatment['specification_surface_uuid'] === row.uuid)
            .sort(byWeight)
            .map(treatment => text(treatment['name'])),
          comments: plainText(row['comments']),
          ...(asked.warranty && { warranty: Number(row['warranty']) }),
          ...(asked.maintenanceScheme && { maintenanceYears: JSON.parse(text(row['maintenance_years']) || '{}') }),
        })),
    ),
    sections: own('specification-sections')
      .sort(byWeight)
      .map(row => ({ name: text(row['name']), text: plainText(row['description']) })),
  };
  // When not asked for, `scores` stays missing instead of becoming an empty list. A base id
  // without a known name gives an empty base.
  if (asked.nenScores) {
    data.scores = own('specification-nen2767-scores').map(row => ({
      base: baseNames[text(row['base_id'])] ?? '',
      minor: Number(row['minor']),
      serious: Number(row['serious']),
      major: Number(row['major']),
      conclusion: text(row['conclusion']),
    }));
  }
  if (asked.visitReport) data.visitNotes = text(specification['visit_notes']);
  return data;
}

const works: Record<string, string> = { A: 'paint', C: 'check', H: 'repaint' };

/**
 * Years with a blank code are left out and unknown codes are shown as they are: 2030 'A', 2035 'C'
 * and 2050 ' ' read '2030 paint, 2035 check'.
 */
const inYears = (scheme: Record<string, string>) =>
  Object.entries(scheme)
    .filter(([, code]) => code.trim())
    .map(([year, code]) => `${year} ${works[code] ?? code}`)
    .join(', ');

/** The document as lines: what was asked for, and what the specification says. */
export function reportLines(data: ReportData, { template = '', attachments = [] as string[], version = 1 }): string[] {
  // Only a real true counts; a missing flag, 1 or 'true' leaves the chapter out.
  const isOn = (chapter: Chapter) => data[chapters[chapter].member] === true;
  // Called with true and false it splits the chapters into two lists without overlap, and an empty
  // list reads 'none'.
  const names = (on: boolean) =>
    chapterNames
      .filter(chapter => isOn(chapter) === on)
      .map(chapter => chapters[chapter].name)
      .join(', ') || 'none';
  const surfaces = data.surfaces ?? [];
  // A Set keeps the order of first appearance, so headings follow the surfaces. Two parts with the
  // same name share one heading.
  const parts = [...new Set(surfaces.map(({ buildingPart }) => buildingPart))];
  // Chapters start with an empty line and a line that begins with '# '. The score and visit
  // chapters depend on their flags, whereas warranty and maintenance are printed wherever a
  // surface carries them.
  return [
    `# ${data.name ?? ''}`,
    `${data.adviceNumber}, version ${version}`,
    `Project: ${data.project ?? ''}`,
    `Template: ${template}`,
    `Chapters: ${names(true)}`,
    `Left out: ${names(false)}`,
    ...parts.flatMap(part => ['', `# ${part}`, ...surfaces.filter(row => row.buildingPart === part).flatMap(describe)]),
    ...(data.sections ?? []).flatMap(section => ['', `# ${section.name}`, section.text]),
    ...(isOn('nenScores') ? ['', '# NEN 2767', ...(data.scores ?? []).map(describeScore)] : []),
    ...(isOn('visitReport') ? ['', '# Visit report', ...(data.visitNotes ?? '').split('\n')] : []),
    ...(attachments.length ? ['', '# Attachments', ...attachments.map((name, at) => `${at + 1}. ${name}`)] : []),
  ];
}

/**
 * Empty lists and comments give no line, but a warranty of 0 is printed, because only undefined
 * means that it was not asked for.
 */
function describe({ name, paintingSystem, preTreatments, comments, warranty, maintenanceYears }: Surface): string[] {
  return [
    `${name}: ${paintingSystem}`,
    ...(preTreatments.length ? [`– Before painting: ${preTreatments.join(', ')}`] : []),
    ...(comments ? [`– ${comments}`] : []),
    ...(warranty === undefined ? [] : [`– Warranty: ${warranty} years`]),
    ...(maintenanceYears ? [`– Maintenance: ${inYears(maintenanceYears)}`] : []),
  ];
}

const describeScore = ({ base, minor, serious, major, conclusion }: NonNullable<ReportData['scores']>[number]) =>
  `${base}: minor ${minor}, serious ${serious}, major ${major}. ${conclusion}`;
