import { Events } from '../../core/events';
import { Section, SectionGroup } from '../../data/entities/catalog';
import { Specification, SpecificationSection } from '../../data/entities/projects';
import { openScreen, rowsOf } from '../../testing/screen';
import { SectionGroupDetailPage } from './section-group-detail.page';

const row = (name: string, weight: number, id: number) => ({
  ...{ uuid: name, id, name, weight, description: `<p>About ${name}</p>` },
  ...{ specification_id: 12, section_group_id: 1, section_id: 5 },
});

async function openPage(permissions = ['section_grouping_brisco_app'], groupUuid = 'g1') {
  const screen = await openScreen(SectionGroupDetailPage, {
    edition: 'crm',
    permissions,
    params: { uuid: 's1', groupUuid },
    rows: [
      rowsOf(Specification, { uuid: 's1', id: 12, project_id: 5 }),
      rowsOf(SectionGroup, { uuid: 'g1', id: 1, name: 'General', active: 1 }),
      rowsOf(Section, { uuid: 'c5', id: 5, code: 'S5', active: 1 }),
      rowsOf(SpecificationSection, row('A', 10, 1), row('B', 20, 2), row('C', 20, 3), row('D', 5, 4)),
    ],
  });
  const order = async () => {
    const rows = await screen.read(SpecificationSection);
    return rows.toSorted((a, b) => a.weight! - b.weight!).map(({ name, weight }) => `${weight} ${name}`);
  };
  return { screen, order };
}

test('saving numbers the sections in the order that shows', async () => {
  const { screen, order } = await openPage();
  await screen.tap('Edit');
  await screen.tap('Save');
  expect(await order()).toEqual(['1 D', '2 A', '3 B', '4 C']);
  expect(await screen.jobs()).toHaveLength(4);

  await screen.tap('Edit');
  await screen.tap('Change the order');
  await screen.tap('Move down');
  await screen.tap('Stop Reordering');
  expect(await order()).toEqual(['1 A', '2 D', '3 B', '4 C']);
  expect(await screen.jobs()).toHaveLength(6);
});

test('what is typed stays when news come, and brings back a section that another device has deleted', async () => {
  const { screen, order } = await openPage();
  await screen.tap('Edit');
  await screen.fill('Name', 'First');
  await screen.get(Events).publish('database:opened');
  for (const uuid of ['C', 'D']) await screen.store(SpecificationSection, { uuid, deleted_at: '2030-01-01 00:00:00' });
  await screen.tap('Save');
  expect(await order()).toEqual(['1 First', '2 A', '3 B', '20 C']);
  const hidden = (await screen.read(SpecificationSection)).filter(({ deleted_at }) => deleted_at);
  expect(hidden.map(({ uuid }) => uuid)).toEqual(['C']);
});

test('readers search names and texts', async () => {
  const { screen } = await openPage([]);
  expect(screen.text()).not.toContain('Edit');
  await screen.fill('Search..', 'about b');
  expect(screen.texts('section h3')).toEqual(['B']);
  await screen.fill('Search..', 'nothing');
  expect(screen.text()).toContain('No sections available found for this search.');
});

test('a group that the catalogue no longer has is missing, not on its way', async () => {
  const { screen } = await openPage([], 'gone');
  expect(screen.text()).toContain('This record is not on the device');
});
