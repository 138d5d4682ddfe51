import { joinDemo, startDemo } from '../../background/testing';
import { BuildingPartService } from '../../services/specifications/catalog/building-part.service';
import { SpecificationBuildingPartService } from '../../services/specifications/specification-building-part.service';
import { SpecificationService } from '../../services/specifications/specification.service';
import { BuildingPartChoice } from './building-part-choice.service';

vi.setConfig({ testTimeout: 60_000 });

test('a part that two devices add is one part, also after it was taken out and added again', async () => {
  const tablet = await startDemo('crm', 'adviser');
  const phone = await joinDemo(tablet, 'adviser');
  for (const { sync } of [tablet, phone]) await sync.synchroniseP();
  const [specification] = await tablet.get(SpecificationService).findLocalP();
  const ofSpecification = { specification_id: specification.id, deleted_at: null };
  const chosen = ({ get }: Pick<typeof phone, 'get'>) =>
    get(SpecificationBuildingPartService).findLocalP(ofSpecification);
  const known = new Set((await chosen(tablet)).map(({ building_part_id }) => building_part_id));
  const part = (await tablet.get(BuildingPartService).findLocalP()).find(({ id }) => !known.has(id!))!;
  const onServer = () =>
    tablet.switches
      .rows('specification-building-parts')
      .filter(row => row['specification_id'] === specification.id && !row.deleted_at)
      .filter(row => row['building_part_id'] === part.id).length;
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
  await tablet.get(BuildingPartChoice).add(specification, part);
  await synchronise();
  expect(onServer()).toBe(1);
  expect(await chosen(phone)).toHaveLength(known.size + 1);
});
