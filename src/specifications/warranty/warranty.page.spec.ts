import { BuildingPart, PaintingSystem } from '../../data/entities/catalog';
import { Specification, SpecificationBuildingPart, SpecificationSurface } from '../../data/entities/projects';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { openScreen, rowsOf } from '../../testing/screen';
import { WarrantyPage } from './warranty.page';

const open = (surface: Partial<SpecificationSurface>) =>
  openScreen(WarrantyPage, {
    edition: 'crm',
    params: { uuid: 'building' },
    rows: [
      rowsOf(Specification, { uuid: 'building', id: 4, project_id: 1 }),
      rowsOf(BuildingPart, { uuid: 'b9', id: 9, name: 'Frames' }),
      rowsOf(SpecificationBuildingPart, { uuid: 'frames', specification_id: 4, building_part_id: 9 }),
      rowsOf(PaintingSystem, { uuid: 'gloss', id: 5, code: 'W1', name: 'Gloss', warranty: 6 }),
      rowsOf(SpecificationSurface, {
        uuid: 'front',
        specification_building_part_uuid: 'frames',
        name: 'Front',
        ...surface,
      }),
    ],
  });

const CHOICE = 'Warranty: Front';

test.each([
  { about: 'that of the system while none is set', surface: { painting_system_id: 5 }, warranty: 6 },
  { about: 'the one that was set', surface: { painting_system_id: 5, warranty: 2 }, warranty: 2 },
  { about: 'none for an unknown system', surface: { painting_system_id: 8 }, warranty: 0 },
  { about: 'more than is usual', surface: { painting_system_id: 8, warranty: 12 }, warranty: 12 },
])('the warranty shown is $about', async ({ surface, warranty }) => {
  const screen = await open(surface);
  expect(screen.field(CHOICE)).toMatchObject({ value: String(warranty), disabled: !warranty });
  expect(screen.texts('option')[warranty]).toBe(warranty ? `${warranty} Years` : 'No Warranty');
});

test('each change is stored at once; more than the system allows brings a warning, and a failure is told', async () => {
  const screen = await open({ painting_system_id: 5 });
  const stored = async () => (await screen.read(SpecificationSurface))[0].warranty;
  await screen.fill(CHOICE, 8);
  expect([await stored(), screen.toasts]).toEqual([8, [expect.stringContaining('higher than allowed')]]);
  await screen.fill(CHOICE, 0);
  expect([await stored(), screen.field(CHOICE)]).toMatchObject([0, { disabled: true }]);

  vi.spyOn(screen.get(JobQueueService), 'update').mockRejectedValueOnce(new Error('disk full'));
  await screen.fill('Front', true);
  expect(screen.toasts.at(-1)).toContain('Something went wrong');
  expect([await stored(), screen.field(CHOICE)]).toMatchObject([0, { value: '0', disabled: true }]);
});
