import { signal } from '@angular/core';
import { Events } from '../../core/events';
import {
  BuildingPart,
  BuildingPartPreTreatment,
  PaintingSystem,
  PaintingSystemSection,
  PreTreatment,
} from '../../data/entities/catalog';
import {
  Specification,
  SpecificationBuildingPart,
  SpecificationSurface,
  SpecificationSurfacePreTreatment,
} from '../../data/entities/projects';
import { StandardListItem } from '../../data/entities/system';
import { SpecificationSurfaceService } from '../../services/specifications/surfaces/specification-surface.service';
import type { SurfacePreTreatment } from '../../services/specifications/surfaces/surface-writer.service';
import { openScreen, rowsOf } from '../../testing/screen';
import { PaintingSystemsPage } from './painting-systems.modal';
import { PreTreatmentsPage } from './pre-treatments.modal';
import { SurfaceDetailPage } from './surface-detail.page';

const GLOSS = { uuid: 'gloss', id: 5, code: 'W1', name: 'Gloss', warranty: 6 };
const WALL = { uuid: 'wall', specification_building_part_uuid: 'part', name: 'Wall', painting_system_id: 5 };
const catalogue = [
  rowsOf(Specification, { uuid: 'building', id: 4, project_id: 1, version: 2 }),
  rowsOf(SpecificationBuildingPart, { uuid: 'part', specification_id: 4, building_part_id: 9 }),
  rowsOf(BuildingPart, { uuid: 'frames', id: 9, name: 'Window frames' }),
  rowsOf(PaintingSystem, GLOSS),
  rowsOf(PaintingSystemSection, { uuid: 'coat', painting_system_id: 5, number_of_coats: 3 }),
  rowsOf(PreTreatment, { uuid: 'p1', id: 1, code: 'P1', name: 'Wash', active: 1 }),
];

const open = (surfaceUuid: string, rows = [] as ReturnType<typeof rowsOf>[], user = {}) =>
  openScreen(SurfaceDetailPage, {
    edition: 'crm',
    params: { uuid: 'building', surfaceUuid, specificationBuildingPartUuid: 'part' },
    rows: [...catalogue, ...rows],
    user,
  });

test('what is typed into a new surface is kept at once, offered again, and stored when it is saved', async () => {
  const screen = await open('new');
  const surfaces = screen.get(SpecificationSurfaceService);
  const kept = () => surfaces.getTemporarySurface({ specification_building_part_uuid: 'part' });
  await screen.fill('M2', '12');
  expect(await kept()).toBeNull();
  await screen.fill('Surface Name', 'Front');
  expect(await kept()).toMatchObject({ name: 'Front', m2: 12 });
  await screen.tap('Save');
  expect(screen.toasts).toEqual([expect.stringContaining('are required')]);

  await screen.tap('Pre-Treatments');
  const { selected } = screen.overlay().inputs as { selected: { set(entries: object[]): void } };
  selected.set([{ uuid: 'w', pre_treatment_id: 1, name: 'Wash', description: null }]);
  await screen.settle();
  expect(await kept()).toMatchObject({ preTreatments: [{ name: 'Wash' }] });
  await screen.overlay().dismiss();

  await screen.tap('Painting System');
  expect(screen.overlay().component).toBe(PaintingSystemsPage);
  await screen.overlay().dismiss({ system: GLOSS, filterOptionIds: [] });
  await screen.settle();
  expect(await kept()).toMatchObject({ painting_system_name: 'Gloss', warranty: 6 });
  screen.get(Events).publish('view:update');
  await screen.settle();
  await screen.tap('Save');
  expect(await screen.read(SpecificationSurface)).toMatchObject([{ name: 'Front', m2: 12, painting_system_id: 5 }]);
  expect(await kept()).toBeNull();
  expect(screen.visited).toEqual(['/specifications/detail/building/surfaces']);
});

test.each([
  { answer: 'Yes', name: 'Half', left: expect.anything() },
  { answer: 'Cancel', name: undefined, left: null },
])('an unfinished surface is offered: $answer', async ({ answer, name, left }) => {
  const screen = await open('new', [], {});
  const surfaces = screen.get(SpecificationSurfaceService);
  const preTreatments = [{ uuid: 'w', pre_treatment_id: 1, name: 'Wash well', description: null }];
  await surfaces.storeTemporarySurface({ ...WALL, uuid: 'half', name: 'Half', preTreatments } as never);
  screen.page.draft.set(undefined);
  const loading = screen.page.load();
  await screen.settle();
  screen.get(Events).publish('view:update');
  await screen.settle();
  expect(screen.overlays).toHaveLength(1);
  await screen.overlay().press(answer);
  await loading;
  await screen.settle();
  expect(screen.field('Surface Name')?.value).toBe(name);
  expect(screen.text().includes('Wash well')).toBe(!!name);
  expect(await surfaces.getTemporarySurface(WALL)).toEqual(left);
});

test('pre-treatments are stored with the surface only; one that was taken away comes back with its texts', async () => {
  const entry = { specification_surface_uuid: 'wall', pre_treatment_id: 1, synced_at: '2024-01-01 00:00:00' };
  const screen = await open('wall', [
    rowsOf(SpecificationSurface, WALL),
    rowsOf(SpecificationSurfacePreTreatment, {
      ...entry,
      uuid: 'old',
      name: 'My wash',
      deleted_at: '2024-01-01 00:00:00',
    }),
  ]);
  await screen.tap('Pre-Treatments');
  const { known, selected } = screen.overlay().inputs as { known: object[]; selected: { set(v: object[]): void } };
  selected.set(known);
  await screen.overlay().dismiss();
  await screen.settle();
  expect(screen.text()).toContain('My wash');
  const stored = () => screen.read(SpecificationSurfacePreTreatment);
  expect((await stored())[0].deleted_at).toBeTruthy();
  await screen.tap('Save');
  expect(await stored()).toMatchObject([{ uuid: 'old', name: 'My wash', deleted_at: null }]);
});

test('some countries see the sections of the system in place of pre-treatments and alternatives', async () => {
  const country = rowsOf(StandardListItem, {
    uuid: 'uk',
    id: 224,
    type: 'SelectionCountries',
    value: 'United Kingdom',
  });
  const screen = await open('wall', [rowsOf(SpecificationSurface, WALL), country], { country_id: 224 });
  expect(screen.text()).toContain('Painting System Sections');
  expect(screen.text()).not.toContain('Pre-Treatments');
  expect(screen.text()).not.toContain('Alternative');
});

test('an area is typed with a comma or a point and stays as typed; what is none is marked and not saved', async () => {
  const screen = await open('wall', [rowsOf(SpecificationSurface, { ...WALL, m2: 8 })]);
  const type = async (text: string) => {
    await screen.fill('M2', text);
    return [screen.field('M2')!.value, screen.page.record!.m2];
  };
  expect(await type('12,')).toEqual(['12,', 12]);
  expect(await type('12,0')).toEqual(['12,0', 12]);
  expect(await type('12,05')).toEqual(['12,05', 12.05]);
  for (const wrong of ['-5', '12x', '1.250']) {
    expect(await type(wrong)).toEqual([wrong, null]);
    await screen.tap('Save');
  }
  expect(screen.toasts).toEqual(['Please correct what is marked.']);
  expect(await screen.read(SpecificationSurface)).toMatchObject([{ m2: 8 }]);
  await type('12,5');
  await screen.tap('Save');
  expect(await screen.read(SpecificationSurface)).toMatchObject([{ m2: 12.5 }]);
});

test('saving a known surface keeps the unfinished new one of the same building part', async () => {
  const screen = await open('wall', [rowsOf(SpecificationSurface, WALL)]);
  const surfaces = screen.get(SpecificationSurfaceService);
  await surfaces.storeTemporarySurface({ ...WALL, uuid: 'half', name: 'Rear', preTreatments: [] } as never);
  await screen.fill('Surface Name', 'Front');
  await screen.tap('Save');
  expect(await surfaces.getTemporarySurface(WALL)).toMatchObject({ name: 'Rear' });
});

test('the cross of the list of pre-treatments keeps what was chosen', async () => {
  const selected = signal<SurfacePreTreatment[]>([]);
  const buildingPart = { uuid: 'part', building_part_id: 9 };
  const link = rowsOf(BuildingPartPreTreatment, { uuid: 'l1', building_part_id: 9, pre_treatment_id: 1 });
  const rows = [...catalogue, link];
  const screen = await openScreen(PreTreatmentsPage, { edition: 'crm', rows, inputs: { buildingPart, selected } });
  await screen.tap('Wash');
  await screen.tap('Close');
  expect(selected()).toMatchObject([{ name: 'Wash' }]);
});
