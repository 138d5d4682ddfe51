import { BuildingPart } from '../../data/entities/catalog';
import { Specification, SpecificationBuildingPart, SpecificationSurface } from '../../data/entities/projects';
import { SpecificationSurfaceService } from '../../services/specifications/surfaces/specification-surface.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { openScreen, rowsOf } from '../../testing/screen';
import { MaintenanceSchemePage } from './maintenance-scheme.page';

const SCHEME = '{"2030":"A","2033":"C","2039":"H"}';

const open = () =>
  openScreen(MaintenanceSchemePage, {
    edition: 'crm',
    params: { uuid: 'building' },
    rows: [
      rowsOf(Specification, {
        ...{ uuid: 'building', id: 4, project_id: 1 },
        ...{ maintenance_start_year: 2030, maintenance_number_of_years: 3 },
      }),
      rowsOf(BuildingPart, { uuid: 'b9', id: 9, name: 'Frames' }),
      rowsOf(SpecificationBuildingPart, { uuid: 'frames', specification_id: 4, building_part_id: 9 }),
      rowsOf(
        SpecificationSurface,
        { uuid: 'front', specification_building_part_uuid: 'frames', name: 'Front', maintenance_years: SCHEME },
        { uuid: 'rear', specification_building_part_uuid: 'frames', name: 'Rear', maintenance_years: SCHEME },
        { uuid: 'side', specification_building_part_uuid: 'frames', name: 'Side' },
      ),
    ],
  });
const schemes = async (screen: Awaited<ReturnType<typeof open>>) =>
  (await screen.read(SpecificationSurface)).map(({ maintenance_years }) => maintenance_years);

test('a changed code is stored, with the years outside the period; what was not changed is not sent', async () => {
  const screen = await open();
  expect(screen.text('app-scheme-years')).toContain('2030 A 2031 – 2032 – 2033 C');
  expect(screen.text()).toContain('No Maintenance Scheme for this surface.');
  await screen.tap('Edit');
  await screen.fill('2031', 'I/M');

  const failing = vi.spyOn(screen.get(JobQueueService), 'together').mockRejectedValueOnce(new Error('disk full'));
  await screen.tap('Save');
  expect(screen.toasts).toEqual([expect.stringContaining('Something went wrong')]);
  expect(screen.field('2031')?.value).toBe('I/M');
  failing.mockRestore();

  await screen.tap('Save');
  expect(await schemes(screen)).toEqual(['{"2030":"A","2031":"I/M","2033":"C","2039":"H"}', SCHEME, null]);
  expect(await screen.jobs()).toMatchObject([{ eventParams: { uuid: 'front' } }]);
});

test('another period takes all schemes along, and nothing that is typed is lost to a database that opens', async () => {
  const screen = await open();
  await screen.tap('Edit');
  await screen.fill('Start Year', 2032);
  await screen.fill('Maintenance Years', 2);
  await screen.enter();
  await screen.tap('Save');
  const moved = '{"2032":"A","2034":" "}';
  expect(await schemes(screen)).toEqual([moved, moved, null]);
  expect(await screen.read(Specification)).toMatchObject([
    { maintenance_start_year: 2032, maintenance_number_of_years: 2 },
  ]);
  expect(screen.text('app-scheme-years')).toContain('2032 A 2033 – 2034 –');
});

test('codes that a sync brought while the scheme showed stay when another one is edited', async () => {
  const screen = await open();
  const maintenance_years = '{"2030":"A","2032":"H","2033":"C"}';
  await screen.get(SpecificationSurfaceService).getRepository().update({ uuid: 'front' }, { maintenance_years });
  await screen.tap('Edit');
  await screen.fill('2031', 'C');
  await screen.tap('Save');
  expect((await schemes(screen))[0]).toBe('{"2030":"A","2031":"C","2032":"H","2033":"C"}');
});
