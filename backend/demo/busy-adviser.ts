/*
 * Adds one extra user with a login, 300 specifications and a much larger set of sections, so that
 * the app can be measured under load. The catalogue is enlarged first, then each specification
 * gets a project, parts, sections and scores. The new sections stay in the catalogue passed in, so
 * whatever reads it afterwards finds them too.
 */
import { isComment } from './catalog.ts';
import { crmPermissions } from './permissions.ts';
import { addProject } from './projects.ts';
import {
  addParts,
  addScores,
  addSections,
  addSpecification,
  KIS,
  MAINTENANCE,
  NEN,
  WARRANTY,
} from './specifications.ts';
import { itemId } from './std-lists.ts';
import { addUser, PASSWORD, type Team } from './users.ts';
import { date, stamp, type World } from './world.ts';

const SPECIFICATIONS = 300;
const PARTS = 8;
const SIDES = ['north', 'east', 'south', 'west', 'courtyard'];
/**
 * The total for the system set, comments not counted: existing sections are topped up to this
 * number.
 */
const SECTIONS = 5_000;
const PARTS_OF_SECTION = 5;
/** Files take longer to download than all records together. */
const PHOTOGRAPHED = 3;

/** Somebody with hundreds of buildings and a catalogue of thousands of texts, for measuring. */
export function addBusyAdviser(world: World, catalog: World, team: Team): void {
  const random = world.random('busy adviser');
  const user = addUser(
    world,
    {
      username: 'busy',
      name: ['Bas', 'Druk'],
      position: 'Load test',
      description: '',
      permissions: crmPermissions.unfilteredSpecifier,
      roles: ['CRM_SPECIFIER'],
    },
    team.by['manager']!,
  );
  team.logins.push({
    username: 'busy',
    password: PASSWORD,
    description: `${user['fullname']}, ${SPECIFICATIONS} specifications for measuring`,
    uuid: user.uuid,
  });
  const system_set_id = itemId('SelectionSpecificationSystemSets', 'Maintenance');
  // Has to come before the loop, so that the specifications are filled from the enlarged
  // catalogue.
  addManySections(catalog, system_set_id);
  for (let at = 0; at < SPECIFICATIONS; at++) {
    const owner_id = user.id;
    const project = addProject(world, `Complex ${at + 1}`, ['Maintenance', 'Apartment building'], random, { owner_id });
    // Due dates run from today to 299 days ahead. Ages repeat after 200: number 199 is 200 days
    // old, number 200 is one day old again.
    const specification = addSpecification(world, project, {
      name: `Complex ${at + 1}`,
      system_set_id,
      type_ids: [KIS, NEN, WARRANTY, MAINTENANCE],
      date_due: date(world.day(at)),
      owner_id,
      created_at: stamp(world.atWork(1 + (at % 200), random)),
    });
    // Five surface names per part, one for each side.
    addParts(world, catalog, specification, random, PARTS, {
      surfacesOf: part => SIDES.map(side => `${part['name']}, ${side}`),
      photographed: at < PHOTOGRAPHED ? 1 : 0,
    });
    addSections(world, catalog, specification, random, 15);
    addScores(world, catalog, specification, random);
  }
}

function addManySections(catalog: World, system_set_id: number): void {
  const ofSet = (table: string) => catalog.rows(table).filter(row => row['system_set_id'] === system_set_id);
  const models = ofSet('sections').filter(({ code }) => !isComment(code));
  const parts = ofSet('building_parts');
  // Starts at the number of models, so nothing is added once there are enough. At least one model
  // is needed to copy from.
  for (let at = models.length; at < SECTIONS; at++) {
    // Goes round the models: with 40 of them, 40 copies the first and 41 the second. The number in
    // the code keeps copies of one model apart.
    const model = models[at % models.length]!;
    const { id } = catalog.add('sections', {
      ...{ system_set_id, section_group_id: model['section_group_id'], related_id: null, active: 1 },
      code: `${model['code']}.${at}`,
      name: `${model['name']}, variant ${at}`,
      description: String(model['description']).repeat(5),
      sort_order: at,
    });
    for (let place = 0; place < PARTS_OF_SECTION; place++) {
      // Steps of three spread a section over the parts: with 20 parts, section 40 goes to indexes
      // 0, 3, 6, 9 and 12. More than 12 parts keep the five distinct.
      const part = parts[(at + place * 3) % parts.length]!;
      catalog.add('building_part_section', { building_part_id: part.id, section_id: id });
    }
  }
}
