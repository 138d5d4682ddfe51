/*
 * Builds a paint specification for each project, from the chosen parts down to surfaces,
 * treatments, sections, scores, pictures and reports. Texts and choices come from the catalogue,
 * and child rows take their owner and times from the specification. The index of a project decides
 * its owner, types, state and files in fixed cycles, while a single random stream, shared by all
 * steps, fills in the rest. Order matters: scores are derived from the parts already added, and
 * reports read everything before them.
 */
import { addPicture } from './attachments.ts';
import { isComment } from './catalog.ts';
import { APPROVED, OPEN, REJECTED } from './approvals.ts';
import type { Random } from './random.ts';
import { addReport, addReportTemplates } from './reports.ts';
import type { Team } from './users.ts';
import { buildingParts } from './words/catalog.ts';
import { date, DAY, parse, stamp, type Stored, type World } from './world.ts';

export const [KIS, NEN, WARRANTY, MAINTENANCE, VISIT_REPORT] = [2300001, 2300002, 2300003, 2300004, 2300005];
export const [PHOTO, SURFACE_PHOTO, LOGO] = [220041, 220042, 220066];

const typeSets = [[KIS, NEN, WARRANTY, MAINTENANCE], [KIS, NEN], [KIS, WARRANTY], [VISIT_REPORT], [KIS, MAINTENANCE]];

export function addSpecifications(world: World, catalog: World, { by }: Team): void {
  // One stream runs through all projects and on into the favourites, so an extra draw for one
  // project changes all the data after it.
  const random = world.random('specifications');
  const users = [by['adviser']!, by['demo']!];
  world.rows('projects').forEach((project, at) => {
    const owner = users[at % users.length]!;
    // The later of the two times wins: a specification is never older than 200 days, even if its
    // project is.
    const created = Math.max(parse(project.created_at), world.now.getTime() - 200 * DAY);
    const types = typeSets[at % typeSets.length]!;
    // Every eighth project, at index 7, 15 and so on, is closed.
    const closed = at % 8 === 7;
    // The name uses the project name up to its first colon. Indexes 4, 9, 14 and so on have no due
    // date, and no day is drawn for them, because the test comes before the draw.
    const specification = addSpecification(world, project, {
      name: `${types.includes(VISIT_REPORT!) ? 'Visit report' : 'Paint specification'} ${String(project['name']).split(':')[0]}`,
      system_set_id: random.pick(catalog.rows('building_parts'))['system_set_id'],
      type_ids: types,
      is_open: closed ? 0 : 1,
      date_due: at % 5 === 4 ? null : date(world.day(random.int(-10, 60))),
      visit_notes: 'Met the caretaker on site. South facade is in the worst condition.',
      // Older ones have none.
      version: at % 7 === 6 ? null : 2,
      owner_id: owner.id,
      created_at: stamp(created),
    });
    // Parts go first because addScores() looks them up in the world, and files go last because a
    // report prints all that was added before it.
    addParts(world, catalog, specification, random);
    addSections(world, catalog, specification, random);
    if (types.includes(NEN!)) addScores(world, catalog, specification, random);
    addFiles(world, catalog, specification, by['manager']!, at);
  });
  addMarks(world, catalog, [...users, by['ruben']!], random);
  addReportTemplates(world, catalog, by['manager']!);
}

export function addSpecification(
  world: World,
  project: Stored,
  columns: Record<string, unknown> & { created_at: string },
): Stored {
  const created = parse(columns.created_at);
  // The caller's columns are spread last and replace the defaults above them. The visit falls two
  // days after creation and the advice five days after it.
  return world.add('specifications', {
    project_id: project.id,
    is_open: 1,
    total_paint_value: project['total_paint_value'],
    date_advise: date(created + 5 * DAY),
    date_visit: date(created + 2 * DAY),
    needs_sync: 0,
    maintenance_start_year: world.now.getUTCFullYear(),
    maintenance_number_of_years: 20,
    version: 2,
    ...columns,
  });
}

/**
 * Only items of the specification's own system set may be combined with it.
 */
const ofSet = (rows: Stored[], specification: Stored) =>
  rows.filter(row => row['system_set_id'] === specification['system_set_id']);

const shared = ({ owner_id, created_at, updated_at }: Stored) => ({ owner_id, created_at, updated_at });

interface PartsOptions {
  /** Names of a part's surfaces. */
  surfacesOf?: (part: Stored) => string[];
  /** Share of the surfaces that were photographed. */
  photographed?: number;
}

/**
 * Found by name in the word list; parts with other names need a surfacesOf of their own.
 */
const usualSurfaces = (part: Stored) => buildingParts.find(known => known.name === part['name'])!.surfaces;

/**
 * The default count is drawn only if the argument is left out, so passing a count also takes one
 * draw less from the stream.
 */
export function addParts(
  world: World,
  catalog: World,
  specification: Stored,
  random: Random,
  count = random.int(2, 5),
  { surfacesOf = usualSurfaces, photographed = 0.25 }: PartsOptions = {},
): void {
  // Parts are not repeated, and a set with fewer parts than `count` gives them all.
  for (const part of random.sample(ofSet(catalog.rows('building_parts'), specification), count)) {
    const chosen = world.add('specification-building-parts', {
      specification_id: specification.id,
      building_part_id: part.id,
      ...shared(specification),
    });
    // The link table says which painting systems suit this part; the surfaces below choose from
    // those only.
    const offered = catalog.rows('building_part_painting_system').filter(link => link['building_part_id'] === part.id);
    const systems = offered.map(link =>
      catalog.rows('painting_systems').find(({ id }) => id === link['painting_system_id'])!,
    );
    for (const name of surfacesOf(part)) {
      addSurface(world, catalog, { name, chosen, systems, specification, photographed, random });
    }
  }
}

interface SurfaceOptions {
  name: string;
  chosen: Stored;
  systems: Stored[];
  specification: Stored;
  photographed: number;
  random: Random;
}

function addSurface(
  world: World,
  catalog: World,
  { name, chosen, systems, specification, photographed, random }: SurfaceOptions,
): void {
  // Two different systems at most. A part with a single system gives no alternative, and its
  // columns become null, but one system is the minimum, since the main one is read without a
  // check.
  const [main, alternative] = random.sample(systems, 2);
  const start = Number(specification['maintenance_start_year']);
  // Names and descriptions are written onto the surface beside the id, so the row can be read
  // without the catalogue.
  const surface = world.add('specification-surfaces', {
    specification_building_part_uuid: chosen.uuid,
    name,
    m2: random.int(12, 640),
    painting_system_id: main!.id,
    painting_system_name: main!['name'],
    painting_system_description: main!['description'],
    top_coat_name: main!['top_coat_name'],
    alternative_painting_system_id: alternative?.id ?? null,
    alternative_painting_system_name: alternative?.['name'] ?? null,
    alternative_painting_system_description: alternative?.['description'] ?? null,
    alternative_top_coat_name: alternative?.['top_coat_name'] ?? null,
    comments: random.chance(0.3) ? 'Replace hardened sealant before painting.' : null,
    warranty: main!['warranty'],
    maintenance_years: scheme(main!, start),
    alternative_maintenance_years: alternative ? scheme(alternative, start) : null,
    ...shared(specification),
  });
  const offered = catalog
    .rows('building_part_pre_treatment')
    .filter(link => link['building_part_id'] === chosen['building_part_id'])
    .map(link => catalog.rows('pre_treatments').find(({ id }) => id === link['pre_treatment_id'])!);
  // One to three different treatments, or fewer if the part offers fewer. Their place in the
  // sample is stored as weight, the order in which the report lists them.
  const treatments = random.sample(offered, random.int(1, 3));
  treatments.forEach((treatment, weight) =>
    world.add('surface-pre-treatments', {
      specification_surface_uuid: surface.uuid,
      pre_treatment_id: treatment.id,
      name: treatment['name'],
      description: treatment['description'],
      weight,
      ...shared(specification),
    }),
  );
  // Filter options are taken from the main system; the alternative adds none.
  for (const link of catalog
    .rows('paint_sys_paint_sys_filter_opt')
    .filter(row => row['painting_system_id'] === main!.id)) {
    world.add('specification-surface-filters', {
      specification_surface_uuid: surface.uuid,
      painting_system_filter_option_id: link['painting_system_filter_option_id'],
      ...shared(specification),
    });
  }
  // One surface in four by default; a share of 0 gives no pictures, yet still takes a draw.
  if (random.chance(photographed)) {
    addPicture(world, {
      entity: 'specification-surfaces',
      record: surface,
      type: SURFACE_PHOTO!,
      owner_id: specification.owner_id!,
      created_at: specification.created_at,
      caption: name,
    });
  }
}

/** Applied in the first year, then checks and repaints in the rhythm of the system. */
function scheme(system: Stored, start: number): string {
  // With a check every 3 years and a repaint every 6, the years after the start read 3 C, 6 H, 9
  // C, 12 H, 15 C, 18 H, and 20 gets a blank.
  const years: Record<string, string> = { [start]: 'A' };
  const [check, repaint] = [Number(system['maintenance_check']), Number(system['maintenance_repaint'])];
  for (let year = 1; year <= 20; year++) {
    // Repaint is tested first, so a year that is due for both becomes a repaint. An interval of 0
    // matches no year, as the remainder is then NaN. The last year is written even when nothing is
    // due, so the scheme spans all 20 years; the report skips that blank.
    if (year % repaint === 0) years[start + year] = 'H';
    else if (year % check === 0) years[start + year] = 'C';
    else if (year === 20) years[start + year] = ' ';
  }
  // Stored as text, which reportData() parses again.
  return JSON.stringify(years);
}

export function addSections(world: World, catalog: World, specification: Stored, random: Random, count = 4): void {
  // Catalogue rows whose code marks a comment are no sections of their own and are left out before
  // sampling.
  const offered = ofSet(catalog.rows('sections'), specification).filter(({ code }) => !isComment(code));
  // The sampled order becomes the weight and so the order in the report. A leading '- ' is cut
  // from the name.
  random.sample(offered, count).forEach((section, weight) =>
    world.add('specification-sections', {
      specification_id: specification.id,
      section_id: section.id,
      section_group_id: section['section_group_id'],
      name: String(section['name']).replace(/^- /, ''),
      description: section['description'],
      weight,
      ...shared(specification),
    }),
  );
}

/** One score for every base among the chosen parts, with a card of all its defects. */
export function addScores(world: World, catalog: World, specification: Stored, random: Random): void {
  const parts = new Map(catalog.rows('building_parts').map(part => [part.id, part]));
  // Read back from the world, so without parts there are no scores.
  const chosen = world.rows('specification-building-parts').filter(row => row['specification_id'] === specification.id);
  // Parts with the same base are scored together: three parts on two bases give two scores.
  for (const base_id of new Set(chosen.map(row => parts.get(Number(row['building_part_id']))!['base_id']))) {
    const score = world.add('specification-nen2767-scores', {
      specification_id: specification.id,
      base_id,
      minor: random.int(1, 3),
      serious: random.int(1, 4),
      major: random.int(1, 5),
      conclusion: 'Condition 3: paint within two years.',
      ...shared(specification),
    });
    // Each defect of this base gets a card, found or not, so the form is complete.
    for (const item of catalog.rows('nen2767_score_items').filter(row => row['base_id'] === base_id)) {
      const found = random.chance(0.4);
      // The key and begin_score hang on the same draw: a found defect has 1 and a key, the others
      // 0 and null.
      const key = found ? 'nenItems.form.scoreOption.accidental' : null;
      world.add('specification-nen-score-cards', {
        specification_nen2767_score_id: score.id,
        specification_nen2767_score_uuid: score.uuid,
        nen2767_score_item_id: item.id,
        number: item['weight'],
        description: item['description'],
        begin_score: found ? 1 : 0,
        advanced_score: 0,
        end_score: 0,
        begin_score_key: key,
        advanced_score_key: null,
        end_score_key: null,
        comment: null,
        ...shared(specification),
      });
    }
  }
}

function addFiles(world: World, catalog: World, specification: Stored, approver: Stored, at: number): void {
  const file = {
    entity: 'specifications',
    record: specification,
    owner_id: specification.owner_id!,
    created_at: specification.created_at,
  };
  // Index 0 gets a photo, a logo and a report, index 2 only a photo, index 3 only a report.
  if (at % 2 === 0) addPicture(world, { ...file, type: PHOTO! });
  if (at % 4 === 0) addPicture(world, { ...file, type: LOGO! });
  if (at % 3 !== 0) return;
  // Only multiples of 3 get here, so each state serves two reports in turn: 0 and 3 have none, 6
  // and 9 are open, 12 and 15 approved, 18 and 21 rejected, and 24 starts again.
  const state = ([undefined, OPEN, APPROVED, REJECTED] as const)[Math.floor(at / 6) % 4];
  addReport(world, catalog, specification, approver, { state, comment: 'The warranty on the balconies is too long.' });
}

/** Favourites of the users who write specifications. */
function addMarks(world: World, catalog: World, users: Stored[], random: Random): void {
  // Per kind: the resource to fill, the catalogue table to pick from, and the column that holds
  // the picked id.
  const marks = [
    ['user-painting-systems', 'painting_systems', 'painting_system_id'],
    ['user-pre-treatments', 'pre_treatments', 'pre_treatment_id'],
    ['user-sections', 'sections', 'section_id'],
  ] as const;
  for (const { id } of users) {
    for (const [resource, table, column] of marks) {
      // Three different items per user and kind, so nobody has the same favourite twice.
      for (const item of random.sample(catalog.rows(table), 3)) {
        world.add(resource, { user_id: id, [column]: item.id, owner_id: id });
      }
    }
  }
}
