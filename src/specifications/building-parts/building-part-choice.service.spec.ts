import { resources } from '../../../backend/resources';
import { joinDemo, startDemo } from '../../background/testing';
import { BuildingPartService } from '../../services/specifications/catalog/building-part.service';
import { SpecificationBuildingPartService } from '../../services/specifications/specification-building-part.service';
import { SpecificationService } from '../../services/specifications/specification.service';
import { SpecificationSurfaceService } from '../../services/specifications/surfaces/specification-surface.service';
import { BuildingPartChoice } from './building-part-choice.service';

// Each device notes these for itself; here both would share them.
vi.mock('../../data/replaced-uuids', async original => ({ ...(await original<object>()), noteReplacedUuid: () => {} }));
vi.setConfig({ testTimeout: 60_000 });

const PARTS = 'specification-building-parts';

test.each([
  ['takes the uuids of deleted records again', false],
  ['keeps them', true],
])('a part that two devices add, take out and add again is one part, where the server %s', async (_about, uuidOnce) => {
  const before = resources[PARTS];
  resources[PARTS] = { ...before, uuidOnce };
  onTestFinished(() => void (resources[PARTS] = before));
  const tablet = await startDemo('crm', 'adviser');
  const phone = await joinDemo(tablet, 'adviser');
  for (const { sync } of [tablet, phone]) await sync.synchroniseP();
  const [specification] = await tablet.get(SpecificationService).findLocalP();
  const ofSpecification = { specification_id: specification.id, deleted_at: null };
  const chosen = ({ get }: Pick<typeof phone, 'get'>) =>
    get(SpecificationBuildingPartService).findLocalP(ofSpecification);
  const known = new Set((await chosen(tablet)).map(({ building_part_id }) => building_part_id));
  const part = (await tablet.get(BuildingPartService).findLocalP()).find(({ id }) => !known.has(id!))!;
  const found = () =>
    tablet.switches
      .rows(PARTS)
      .filter(row => row['specification_id'] === specification.id && !row.deleted_at)
      .filter(row => row['building_part_id'] === part.id);
  const onServer = () => found().length;
  const synchronise = async () => {
    for (const { sync } of [tablet, phone, tablet]) await sync.synchroniseP();
  };
  for (const { get } of [tablet, phone]) await get(BuildingPartChoice).add(specification, part);
  await synchronise();
  expect(onServer()).toBe(1);
  expect(await chosen(tablet)).toHaveLength(known.size + 1);
  expect(await chosen(phone)).toHaveLength(known.size + 1);

  await phone.get(BuildingPartChoice).remove(specification, part);
  await synchronise();
  expect([onServer(), await chosen(tablet)]).toEqual([0, expect.objectContaining({ length: known.size })]);
  for (const { get } of [tablet, phone]) await get(BuildingPartChoice).add(specification, part);
  const { uuid } = (await chosen(tablet)).find(({ building_part_id }) => building_part_id === part.id)!;
  const surface = { specification_building_part_uuid: uuid, name: 'North' };
  await tablet.get(SpecificationSurfaceService).upsertLocalP(surface);
  await synchronise();
  expect(onServer()).toBe(1);
  expect(await chosen(phone)).toHaveLength(known.size + 1);
  const [painted] = tablet.switches.rows('specification-surfaces').filter(({ name }) => name === 'North');
  expect(painted['specification_building_part_uuid']).toBe(found()[0].uuid);
});
