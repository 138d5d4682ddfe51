// @vitest-environment jsdom
import { firstValueFrom } from 'rxjs';
import { BuildingPartSection, Section, SectionGroup } from '../../../data/entities/catalog';
import { createEngine } from '../../../testing/engine';
import { storeRows } from '../../testing';
import { SectionGroupService } from './section-group.service';
import { SectionService } from './section.service';

async function start() {
  const engine = await createEngine();
  await engine.openDatabase('ann');
  const section = (id: number, code: string, values: Partial<Section> = {}) => ({
    uuid: `section-${id}`,
    id,
    code,
    name: code,
    system_set_id: 1,
    section_group_id: 1,
    active: 1,
    ...values,
  });
  await storeRows(engine, Section, [
    section(1, 'A1', { name: '- Wash', description: '-dry', sort_order: 2 }),
    section(2, 'A1', { section_group_id: 2 }),
    section(3, 'B1', { sort_order: 1 }),
    section(4, 'C1', { active: 0 }),
    section(5, 'D1', { section_group_id: 3 }),
    section(6, 'R1', { section_group_id: 9, description: '<p>Paint&nbsp;&amp; <b>dry</b></p>' }),
  ]);
  const group = (id: number, values: Partial<SectionGroup>) => ({ uuid: `group-${id}`, id, active: 1, ...values });
  await storeRows(engine, SectionGroup, [
    group(1, { sort_order: 2 }),
    group(2, { sort_order: 1 }),
    group(3, { active: 0 }),
    group(9, { code: 'RM', system_set_id: 1 }),
  ]);
  const links = [1, 1, 2, 3, 4, 5].map((section_id, at) => ({
    uuid: `link-${at}`,
    building_part_id: 1 + (at % 2),
    section_id,
  }));
  await storeRows(engine, BuildingPartSection, links);
  return { ...engine, service: engine.get(SectionService) };
}

it('offers each section of the building parts once, in the groups that are in use', async () => {
  const { get, service } = await start();
  const offered = await firstValueFrom(service.getUniqueSectionsByBuildingPartIds([1, 2, null]));
  expect(offered.map(({ id, name }) => [id, name])).toEqual([
    [1, 'Wash'],
    [3, 'B1'],
    [5, 'D1'],
  ]);
  expect(await service.readOfferedP(offered[0])).toMatchObject({ name: 'Wash', description: '-dry' });
  const groups = await firstValueFrom(get(SectionGroupService).groupSections(offered));
  expect(groups.map(({ id, sections }) => [id, sections.map(section => section.id)])).toEqual([[1, [3, 1]]]);
  expect(await firstValueFrom(service.getUniqueSectionsByBuildingPartIds([1, 2], 'was'))).toHaveLength(1);
  expect(await firstValueFrom(service.getUniqueSectionsByBuildingPartIds([]))).toEqual([]);
});

it('gives the standard comments of a system set as plain text', async () => {
  const { service } = await start();
  expect(await firstValueFrom(service.getAvailableComments(1))).toEqual(['Paint\u00a0& dry']);
  expect(await firstValueFrom(service.getAvailableComments(2))).toEqual([]);
});
