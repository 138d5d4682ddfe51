import { BuildingPart } from '../../data/entities/catalog';
import {
  Specification,
  SpecificationBuildingPart,
  SpecificationNen2767Score,
  SpecificationSurface,
} from '../../data/entities/projects';
import { openScreen, rowsOf } from '../../testing/screen';
import { BuildingPartsPage } from './building-parts.page';

const part = (id: number, name: string, base_id: number) => ({
  ...{ uuid: `b${id}`, id, name, base_id, weight: 10 - id, system_set_id: 3 },
});
const building = { uuid: 's1', id: 12, system_set_id: 3, owner_id: 7, project_id: 5 };

const openPage = (types: number[], country_id = 152) =>
  openScreen(BuildingPartsPage, {
    edition: 'crm',
    params: { uuid: 's1' },
    user: { country_id },
    rows: [
      rowsOf(Specification, { ...building, type_ids: JSON.stringify(types) }),
      rowsOf(BuildingPart, part(1, 'Doors', 50), part(2, 'Gates', 50), part(3, 'Roof', 60)),
    ],
  });
type Screen = Awaited<ReturnType<typeof openPage>>;
const chosen = (screen: Screen) => screen.texts('[selected] h3');
const uploads = async (screen: Screen) => (await screen.jobs()).map(({ eventParams }) => eventParams?.['options']);

test('parts move to the chosen ones; the condition of a base is noted once, and only where it is wanted', async () => {
  const screen = await openPage([2300002]);
  expect(screen.texts('[available] h3')).toEqual(['Roof', 'Gates', 'Doors']);
  await Promise.all([screen.tap('Doors'), screen.tap('Doors')]);
  await screen.tap('Gates');
  expect([screen.texts('[available] h3'), chosen(screen)]).toEqual([['Roof'], ['Gates', 'Doors']]);
  expect(await screen.read(SpecificationBuildingPart)).toHaveLength(2);
  expect(await screen.read(SpecificationNen2767Score)).toMatchObject([{ base_id: 50, specification_id: 12 }]);
  expect(await uploads(screen)).toMatchObject([{ syncNenScore: true }, { syncNenScore: false }]);
});

test.each([
  { about: 'another type', types: [2300001], country: 152 },
  { about: 'the United Kingdom', types: [2300002], country: 224 },
])('no condition is noted: $about', async ({ types, country }) => {
  const screen = await openPage(types, country);
  await screen.tap('Roof');
  expect([chosen(screen), await screen.read(SpecificationNen2767Score)]).toEqual([['Roof'], []]);
});

test('a part that was taken out takes its surfaces along, and comes back as the same record', async () => {
  const screen = await openPage([]);
  const synced_at = '2024-01-01 00:00:00';
  await screen.store(SpecificationBuildingPart, { uuid: 'l1', building_part_id: 1, specification_id: 12, synced_at });
  await screen.store(SpecificationSurface, { uuid: 'f1', specification_building_part_uuid: 'l1', synced_at });
  await screen.enter();
  await screen.tap('Delete: Doors');
  expect(screen.overlay().text).toContain('do not come back');
  await screen.overlay().press('OK');
  await screen.settle();
  expect(chosen(screen)).toEqual([]);
  expect(await screen.read(SpecificationSurface)).toMatchObject([{ deleted_at: expect.any(String) }]);
  await screen.tap('Doors');
  expect(await screen.read(SpecificationBuildingPart)).toMatchObject([{ uuid: 'l1', deleted_at: null }]);
  expect(await screen.read(SpecificationSurface)).toMatchObject([{ deleted_at: expect.any(String) }]);
  expect((await screen.jobs()).at(-1)?.eventParams).toMatchObject({ table: 'specification_surfaces', uuid: 'f1' });
});
