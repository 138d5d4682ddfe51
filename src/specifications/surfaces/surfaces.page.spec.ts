import { BuildingPart } from '../../data/entities/catalog';
import { Specification, SpecificationBuildingPart, SpecificationSurface } from '../../data/entities/projects';
import { SpecificationSurfaceService } from '../../services/specifications/surfaces/specification-surface.service';
import { openScreen, rowsOf } from '../../testing/screen';
import type { NamedText } from '../texts/texts.modal';
import { SurfacesPage } from './surfaces.page';

const SYNCED = { synced_at: '2024-01-01 00:00:00', updated_at: '2024-01-01 00:00:00' };
const surface = (uuid: string, values = {}) => ({
  ...{ uuid, specification_building_part_uuid: 'frames', name: uuid, painting_system_name: 'Gloss', ...SYNCED },
  ...values,
});

const open = (...surfaces: Partial<SpecificationSurface>[]) =>
  openScreen(SurfacesPage, {
    edition: 'crm',
    permissions: ['painting_systems_management_brisco_app'],
    params: { uuid: 'building' },
    rows: [
      rowsOf(Specification, { uuid: 'building', id: 4, project_id: 1 }),
      rowsOf(BuildingPart, { uuid: 'b9', id: 9, name: 'Frames', weight: 1 }, { uuid: 'b8', id: 8, name: 'Doors' }),
      rowsOf(
        SpecificationBuildingPart,
        { uuid: 'frames', specification_id: 4, building_part_id: 9 },
        { uuid: 'doors', specification_id: 4, building_part_id: 8 },
      ),
      rowsOf(SpecificationSurface, ...surfaces),
    ],
  });

test('surfaces stand with their building parts, and are added to, changed and deleted there', async () => {
  const screen = await open(surface('Front'), surface('Rear <i>'));
  await screen.scrollToEnd();
  expect(screen.texts('h3, h4')).toEqual(['Doors', 'Frames', 'Front', 'Rear <i>']);
  expect(screen.text()).toContain('No surfaces added yet.');
  await screen.tap('Add');
  expect(screen.visited).toEqual(['/specifications/detail/building/surfaces/new;specificationBuildingPartUuid=doors']);

  await screen.tap('Gloss');
  const { save } = screen.overlay().inputs as { save(texts: NamedText[]): Promise<void> };
  const elsewhere = { warranty: 6, deleted_at: '2030-01-01 00:00:00' };
  await screen.get(SpecificationSurfaceService).updateLocal('Front', elsewhere);
  await save([{ name: 'High gloss', description: null }]);
  await screen.overlay().dismiss();
  await screen.settle();
  expect(screen.text()).toContain('High gloss');
  expect(await screen.read(SpecificationSurface, { uuid: 'Front' })).toMatchObject([{ warranty: 6 }]);

  await screen.tap('Delete');
  await screen.overlay().press('Yes');
  await screen.settle();
  expect(screen.texts('h4')).toEqual(['Rear <i>']);
  expect((await screen.read(SpecificationSurface, { uuid: 'Front' }))[0].deleted_at).toBeTruthy();
});

test('a text that a sync brought while the list showed stays when only the name is edited', async () => {
  const screen = await open(surface('Front', { painting_system_description: 'Old text' }));
  await screen.scrollToEnd();
  const fromServer = { painting_system_description: 'New text', updated_at: '2025-01-01 00:00:00' };
  await screen.get(SpecificationSurfaceService).storeFromServer([{ ...surface('Front'), ...fromServer }]);
  await screen.tap('Gloss');
  const { save, texts } = screen.overlay().inputs as { save(texts: NamedText[]): Promise<void>; texts: NamedText[] };
  await save([{ ...texts[0], name: 'High gloss' }]);
  const stored = { painting_system_name: 'High gloss', painting_system_description: 'New text' };
  expect(await screen.read(SpecificationSurface)).toMatchObject([stored]);
});
