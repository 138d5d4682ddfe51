/*
 * Builds a handful of specifications, each with its own project, and stops at the state that its
 * building has reached. One that has begun has no more than the bare specification; a surveyed one
 * adds pictures, parts and, where asked for, scores, of which some are then undone to look
 * unfinished. Only a reported one goes on to sections and three reports. Parts and scores have to
 * be added before the step that leaves them unfinished, since it edits what they wrote.
 */
import { addPicture } from './attachments.ts';
import { APPROVED, REJECTED } from './approvals.ts';
import { addProject } from './projects.ts';
import { addReport } from './reports.ts';
import {
  addParts,
  addScores,
  addSections,
  addSpecification,
  KIS,
  LOGO,
  MAINTENANCE,
  NEN,
  PHOTO,
  WARRANTY,
} from './specifications.ts';
import { itemId } from './std-lists.ts';
import type { Team } from './users.ts';
import { date, DAY, stamp, type Stored, type World } from './world.ts';

interface Building {
  adviser: string;
  site: string;
  kind: [work: string, type: string];
  address: {
    street: string;
    postalcode: string;
    city: string;
    province: string;
    district: string;
    country_id?: number;
  };
  /**
   * Specification types. Condition scores are added only where `NEN` is among them.
   */
  types: number[];
  /** How far the adviser is. */
  state: 'begun' | 'surveyed' | 'reported';
  /** Days since he began. */
  age: number;
  notes: string | null;
}

const buildings: Building[] = [
  {
    adviser: 'ruben',
    site: 'Hofje van Noord',
    kind: ['Restoration', 'Monument'],
    address: {
      street: 'Kerkstraat 12',
      postalcode: '2011 HB',
      city: 'Haarlem',
      province: 'Noord-Holland',
      district: 'Haarlem',
    },
    types: [KIS!, NEN!, WARRANTY!, MAINTENANCE!],
    state: 'begun',
    age: 0,
    notes: null,
  },
  {
    adviser: 'ruben',
    site: 'Zorgcentrum De Eik',
    kind: ['Exterior painting', 'Care home'],
    address: {
      street: 'Lindelaan 40',
      postalcode: '3512 KD',
      city: 'Utrecht',
      province: 'Utrecht',
      district: 'Utrecht',
    },
    types: [KIS!, NEN!, MAINTENANCE!],
    state: 'surveyed',
    age: 6,
    notes: 'Opname met de huismeester. Oostgevel en dakkapellen volgen nog: steiger staat er pas volgende week.',
  },
  {
    adviser: 'ruben',
    site: 'Flat Oosterzicht',
    kind: ['Maintenance', 'Apartment building'],
    address: {
      street: 'Maasboulevard 210',
      postalcode: '3063 NS',
      city: 'Rotterdam',
      province: 'Zuid-Holland',
      district: 'Rotterdam',
    },
    types: [KIS!, NEN!, WARRANTY!, MAINTENANCE!],
    state: 'reported',
    age: 45,
    notes: 'Balkons aan de waterkant zijn er slecht aan toe: afbladderende verf en roest bij de leuningen.',
  },
  {
    adviser: 'emma',
    site: 'Riverside Court',
    kind: ['Maintenance', 'Apartment building'],
    address: {
      street: '14 Canal Wharf',
      postalcode: 'LS11 5PS',
      city: 'Leeds',
      province: 'West Yorkshire',
      district: 'Leeds',
      country_id: 224,
    },
    types: [KIS!],
    state: 'surveyed',
    age: 9,
    notes: 'Access through the site office; the north stairwell was locked.',
  },
];

/** Few, and each further than the one before: what a specification looks like at every step. */
export function addBuildings(world: World, catalog: World, { by }: Team): void {
  // One generator serves all buildings in turn, so inserting a building in the middle changes the
  // draws of those after it.
  const random = world.random('buildings');
  const approver = by['manager']!;
  for (const { adviser, site, kind, address, types, state, age, notes } of buildings) {
    const owner_id = by[adviser]!.id;
    // Age 0 takes the current time itself; other ages take a moment from `atWork`.
    const created_at = stamp(age ? world.atWork(age, random) : world.now.getTime());
    const project = addProject(world, site, kind, random, { ...address, name: `${site}, ${address.city}`, owner_id });
    // A specification that has only begun has no due date and no version yet. Otherwise it is due
    // 21 days after the start: age 6 gives 15 days from today, age 45 gives 24 days ago.
    const specification = addSpecification(world, project, {
      name: site,
      system_set_id: itemId('SelectionSpecificationSystemSets', 'Maintenance'),
      type_ids: types,
      date_due: state === 'begun' ? null : date(world.day(21 - age)),
      visit_notes: notes,
      version: state === 'begun' ? null : 2,
      owner_id,
      created_at,
    });
    if (state === 'begun') continue;

    const file = { entity: 'specifications', record: specification, owner_id, created_at };
    addPicture(world, { ...file, type: PHOTO! });
    addPicture(world, { ...file, type: LOGO! });
    // A surveyed building asks for fewer parts, and the set has to keep at least one unchosen part
    // for `leaveUnfinished` to add.
    addParts(world, catalog, specification, random, state === 'reported' ? 7 : 4);
    if (types.includes(NEN!)) addScores(world, catalog, specification, random);
    if (state === 'surveyed') {
      leaveUnfinished(world, catalog, specification);
      continue;
    }

    addSections(world, catalog, specification, random, 9);
    // Turns days since the start into a moment: with age 45, day 20 is 25 days ago and day 43 is
    // two days ago. A reported building younger than 43 days would get its last report in the
    // future.
    const afterDays = (days: number) => ({ created_at: stamp(world.now.getTime() - (age - days) * DAY) });
    const comment = 'De garantie op de balkons is te lang: maximaal vijf jaar.';
    // The versions tell one story in order of time: the first is rejected with a comment, the
    // second approved four days later, and the third is given no state of its own.
    addReport(world, catalog, specification, approver, { ...afterDays(20), version: 1, state: REJECTED, comment });
    addReport(world, catalog, specification, approver, { ...afterDays(24), version: 2, state: APPROVED });
    addReport(world, catalog, specification, approver, { ...afterDays(43), version: 3 });
  }
}

/** A part without surfaces, and the condition of one base still to be judged. */
function leaveUnfinished(world: World, catalog: World, specification: Stored): void {
  // Reads the rows afresh on each call and keeps those of this specification, as the world holds
  // the rows of all specifications together.
  const own = (resource: string) =>
    world.rows(resource).filter(({ specification_id }) => specification_id === specification.id);
  const chosen = new Set(own('specification-building-parts').map(row => row['building_part_id']));
  // Takes the first part of the same system set that the specification doesn't have yet. There
  // must be one left, or reading its id fails.
  const next = catalog
    .rows('building_parts')
    .find(part => part['system_set_id'] === specification['system_set_id'] && !chosen.has(part.id))!;
  const { owner_id, created_at, updated_at } = specification;
  world.add('specification-building-parts', {
    specification_id: specification.id,
    building_part_id: next.id,
    ...{ owner_id, created_at, updated_at },
  });
  // Only the first score is reset. Without `NEN` there is none, as for Riverside Court, and the
  // added part is all that stays open.
  const [score] = own('specification-nen2767-scores');
  if (!score) return;
  Object.assign(score, { minor: 0, serious: 0, major: 0, conclusion: null });
  // The score and its cards are changed in place and have to be cleared together, or the cards
  // would still show a judgement that the score lacks. Cards point to their score by uuid, not by
  // id.
  for (const card of world.rows('specification-nen-score-cards')) {
    if (card['specification_nen2767_score_uuid'] === score.uuid) {
      Object.assign(card, { begin_score: 0, begin_score_key: null });
    }
  }
}
