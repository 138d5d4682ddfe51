import { Events } from '../../core/events';
import { BuildingPartSection, Section, SectionGroup } from '../../data/entities/catalog';
import { Specification, SpecificationBuildingPart, SpecificationSection } from '../../data/entities/projects';
import { SpecificationSectionService } from '../../services/specifications/specification-section.service';
import { openScreen, rowsOf } from '../../testing/screen';
import { SectionsPage } from './sections.page';

const SPECIFICATION = 12;
const group = (id: number, name: string) => ({ uuid: `g${id}`, id, name, sort_order: id, active: 1 });
const section = (id: number, name: string, section_group_id: number, related_id: number | null = null) => ({
  ...{ uuid: `c${id}`, id, code: `S${id}`, name, description: `<p>${name}</p>`, section_group_id, related_id },
  ...{ sort_order: id, active: 1 },
});
const copy = (uuid: string, specification_id: number) => ({
  ...{ uuid, specification_id, section_id: 1, section_group_id: 1, name: 'Scope', weight: 1 },
});

async function openPage(permissions: string[] = []) {
  const screen = await openScreen(SectionsPage, {
    edition: 'crm',
    permissions,
    params: { uuid: 's1' },
    rows: [
      rowsOf(Specification, { uuid: 's1', id: SPECIFICATION, project_id: 5 }),
      rowsOf(SpecificationBuildingPart, { uuid: 'l1', specification_id: SPECIFICATION, building_part_id: 3 }),
      rowsOf(BuildingPartSection, ...[1, 2, 4].map(id => ({ uuid: `k${id}`, building_part_id: 3, section_id: id }))),
      rowsOf(SectionGroup, group(1, 'General'), group(2, 'Safety')),
      rowsOf(Section, section(1, 'Scope', 1), section(2, 'Ladders', 2, 1), section(4, 'Waste', 2)),
      rowsOf(SpecificationSection, copy('elsewhere', 99)),
    ],
  });
  const own = async () =>
    (await screen.read(SpecificationSection, { specification_id: SPECIFICATION })).filter(row => !row.deleted_at);
  const answer = async (text: string) => {
    await screen.overlay().press(text);
    await screen.settle();
  };
  return { screen, own, answer };
}

test('each tap adds a copy; one is taken out, or all of them, and never those of another building', async () => {
  const { screen, own, answer } = await openPage();
  expect(screen.texts('[available] .row')).toEqual([]);
  await screen.tap('General');
  for (let count = 0; count < 3; count++) await screen.tap('S1: Scope');
  expect(screen.texts('[selected] .row')).toEqual(Array(3).fill('S1: Scope'));
  expect(await screen.jobs()).toHaveLength(3);
  await screen.tap('Delete: Scope');
  await answer('OK');
  expect(await own()).toHaveLength(2);
  await screen.tap('Chosen');
  expect(screen.overlay().text).toContain('All sections like this');
  await answer('OK');
  expect([await own(), screen.text('[selected]')]).toEqual([[], 'No section was selected yet.']);
  expect(await screen.read(SpecificationSection, { uuid: 'elsewhere' })).toMatchObject([{ deleted_at: null }]);
});

test('a new section stays where it is when it has been sent', async () => {
  const { screen, own } = await openPage();
  const known = { ...copy('known', SPECIFICATION), id: 70, name: 'Known' };
  await screen.store(SpecificationSection, known);
  await screen.tap('General');
  await screen.tap('S1: Scope');
  expect(screen.texts('[selected] .row')).toEqual(['S1: Known', 'S1: Scope']);
  const added = (await own()).find(({ name }) => name === 'Scope')!;
  await screen.store(SpecificationSection, { ...added, id: 71 });
  await screen.page.initialise();
  await screen.settle();
  expect(screen.texts('[selected] .row')).toEqual(['S1: Known', 'S1: Scope']);
});

test('a section belongs to its specification also when the server has made that anew', async () => {
  const { screen } = await openPage();
  await screen.tap('General');
  await screen.store(Specification, { uuid: 's1', id: 13 });
  screen.get(Events).publish('view:update', undefined);
  await screen.settle();
  await screen.tap('S1: Scope');
  expect(await screen.read(SpecificationSection, { name: 'Scope', specification_id: 13 })).toHaveLength(1);
});

test.each([
  { button: 'Cancel', names: ['Ladders'] },
  { button: 'OK', names: ['Scope', 'Ladders'] },
])('a related section comes along when the user wants it: $button', async ({ button, names }) => {
  const { screen, own, answer } = await openPage();
  await screen.tap('Safety');
  await screen.tap('S2: Ladders');
  expect(screen.overlay().text).toContain('<b>Scope</b>');
  await answer(button);
  expect((await own()).map(({ name }) => name).sort()).toEqual(names.toSorted());
});

test('a search opens the groups in which it finds something', async () => {
  const { screen } = await openPage();
  await screen.fill('Search..', 'was');
  expect(screen.texts('[available] .group, [available] .row')).toEqual(['Safety', 'S4: Waste']);
  await screen.fill('Search..', 'nothing');
  expect(screen.text('[available]')).toContain('No sections available found for this search.');
});

test('who may edit sections rewrites the copy, and only what he changed; without a change nothing is written', async () => {
  const { screen, own } = await openPage(['section_management_brisco_app']);
  await screen.tap('Safety');
  await screen.tap('S4: Waste');
  screen.element.querySelector<HTMLElement>('[selected] .text')!.click();
  await screen.settle();
  const [{ uuid }] = await own();
  await screen.get(SpecificationSectionService).updateLocal(uuid, { description: 'From the office' });
  const save = screen.overlay().inputs['save'] as (texts: object[]) => Promise<void>;
  await save([{ name: 'Litter', description: '<p>Waste</p>' }]);
  expect(await own()).toMatchObject([{ name: 'Litter', description: 'From the office' }]);

  screen.element.querySelector<HTMLElement>('[selected] .text')!.click();
  await screen.settle();
  const unchanged = screen.overlay().inputs as { texts: object[]; save(texts: object[]): Promise<void> };
  const jobs = (await screen.jobs()).length;
  await screen.get(SpecificationSectionService).softDeleteLocalP({ uuid });
  await unchanged.save(unchanged.texts);
  expect([await own(), (await screen.jobs()).length]).toEqual([[], jobs]);
});
