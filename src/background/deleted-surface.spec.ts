import { SpecificationBuildingPartService } from '../services/specifications/specification-building-part.service';
import { SpecificationSurfaceService } from '../services/specifications/surfaces/specification-surface.service';
import { startDemo } from './testing';
import { UnsentRecords } from './unsent-records';

vi.setConfig({ testTimeout: 60_000 });

test('what went with a deleted surface or building part is not sent again', async () => {
  const { sync, jobs, get, writes } = await startDemo('crm', 'adviser');
  await sync.synchroniseP();
  const [surfaces, parts] = [get(SpecificationSurfaceService), get(SpecificationBuildingPartService)];
  const painted = await surfaces.findLocalP({ deleted_at: null });
  const [first] = painted;
  const other = painted.find(row => row.specification_building_part_uuid !== first.specification_building_part_uuid)!;
  await surfaces.deleteP(first);
  await jobs.singleEntitySync({ table: 'specification_surfaces', uuid: first.uuid });
  const part = (await parts.findOneLocalP({ uuid: other.specification_building_part_uuid! }))!;
  await parts.deleteP(part);
  await jobs.singleEntitySync({ table: 'specification_building_part', uuid: part.uuid });
  expect(await get(UnsentRecords).findDue()).toEqual([]);
  writes();
  await sync.synchroniseP();
  expect(writes()).toEqual([]);
});
