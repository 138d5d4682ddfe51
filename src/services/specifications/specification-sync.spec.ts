import type { SpecificationSurface } from '../../data/entities/projects';
import { SpecificationPhotoService } from '../attachments/specification-photo.service';
import { SpecificationSurfacePhotoService } from '../attachments/specification-surface-photo.service';
import { UserPaintingSystemService } from './favourites/user-painting-system.service';
import { UserPreTreatmentService } from './favourites/user-pre-treatment.service';
import { UserSectionService } from './favourites/user-section.service';
import { ProjectService } from './project.service';
import { SpecificationReportService } from './reports/specification-report.service';
import { SpecificationBuildingPartService } from './specification-building-part.service';
import { SpecificationNen2767ScoreService } from './specification-nen2767-score.service';
import { SpecificationNenScoreCardService } from './specification-nen-score-card.service';
import { SpecificationSectionService } from './specification-section.service';
import { SpecificationService } from './specification.service';
import { SpecificationSurfaceFilterService } from './surfaces/specification-surface-filter.service';
import { SpecificationSurfacePreTreatmentService } from './surfaces/specification-surface-pre-treatment.service';
import { SpecificationSurfaceService } from './surfaces/specification-surface.service';
import { startAdviser } from './testing';

const twoWay = [
  SpecificationBuildingPartService,
  SpecificationSectionService,
  UserSectionService,
  SpecificationSurfaceService,
  SpecificationSurfacePreTreatmentService,
  UserPreTreatmentService,
  UserPaintingSystemService,
  SpecificationPhotoService,
  SpecificationSurfacePhotoService,
  SpecificationNen2767ScoreService,
  SpecificationNenScoreCardService,
  SpecificationSurfaceFilterService,
  SpecificationReportService,
];

async function startSynced() {
  const engine = await startAdviser();
  const synchronise = async () => {
    await engine.get(SpecificationService).synchroniseP();
    await engine.get(ProjectService).synchroniseOneWayP();
    for (const service of twoWay) await engine.get<{ synchroniseP(): Promise<void> }>(service).synchroniseP();
  };
  await synchronise();
  return { ...engine, synchronise };
}

const writes = ({ method }: { method: string }) => method !== 'GET';

it('brings a whole specification to the device, and nothing goes up when nothing has changed', async () => {
  const { get, switches, synchronise, backend } = await startSynced();
  const specifications = await get(SpecificationService).findLocalP();
  const withParts = specifications.find(one => one.hasNen)!;
  const parts = await get(SpecificationSurfaceService).getSpecificationBuildingPartSurfacesP(withParts.id);
  const [score] = await get(SpecificationNen2767ScoreService).findLocalP({ specification_id: withParts.id });
  expect(specifications.length).toBeGreaterThan(3);
  expect(await get(ProjectService).findLocalP({ id: withParts.project_id })).toHaveLength(1);
  expect(parts.length).toBeGreaterThan(1);
  expect(parts.every(part => part.building_part_name && part.surfaces.length)).toBe(true);
  expect(score.conclusion).toContain('Condition 3');
  for (const service of twoWay) {
    expect.soft(await get<{ countWhereP(): Promise<number> }>(service).countWhereP(), service.name).toBeGreaterThan(0);
  }

  const before = switches.received('/api/*').filter(writes).length;
  await synchronise();
  expect(before).toBe(0);
  expect(switches.received('/api/*').filter(writes)).toEqual([]);
  await backend.close();
});

it('deletes a building part with everything on its surfaces, here and on the server', async () => {
  const { get, store, backend } = await startSynced();
  const links = get(SpecificationBuildingPartService);
  const surfaces = get(SpecificationSurfaceService);
  const [surface] = await surfaces.findLocalP();
  const uuid = surface.specification_building_part_uuid!;
  const others = await surfaces.countWhereP();
  const ofPart = await surfaces.findLocalP({ specification_building_part_uuid: uuid });
  const treatments = await get(SpecificationSurfacePreTreatmentService).findLocalP({
    specification_surface_uuid: surface.uuid,
  });

  await links.deleteP((await links.findOneLocalP({ uuid }))!);
  expect(await surfaces.findLocalP({ specification_building_part_uuid: uuid, deleted_at: null })).toEqual([]);
  await links.singleEntitySync((await links.findOneLocalP({ uuid }))!);

  const isDeleted = (resource: string, key: string) => !!store.get(resource, key)?.deleted_at;
  expect(treatments.length).toBeGreaterThan(0);
  expect(treatments.every(row => isDeleted('surface-pre-treatments', row.uuid))).toBe(true);
  expect(ofPart.every(row => isDeleted('specification-surfaces', row.uuid))).toBe(true);
  expect(isDeleted('specification-building-parts', uuid)).toBe(true);
  expect(await links.findOneLocalP({ uuid })).toBeNull();
  expect(await surfaces.findLocalP()).toHaveLength(others - ofPart.length);
  await backend.close();
});

it('keeps the unfinished surface of a building part that is made anew on the server', async () => {
  const { get, store, switches, backend } = await startSynced();
  const links = get(SpecificationBuildingPartService);
  const surfaces = get(SpecificationSurfaceService);
  const [link] = await links.findLocalP();
  const { uuid } = link;
  const half = { uuid: 'half', name: 'Rear wall', specification_building_part_uuid: uuid };
  await surfaces.storeTemporarySurface(half as SpecificationSurface);
  const resource = 'specification-building-parts';
  store.put(resource, { ...store.get(resource, uuid)!, deleted_at: '2030-01-01 00:00:00' });
  const message = `SQLSTATE[23000]: Integrity constraint violation: 1062 Duplicate entry '${uuid}' for key 'uuid'`;
  switches.fault({ method: 'PATCH', path: `/api/${resource}/${uuid}`, status: 500, body: { message } });

  const given = await links.syncToRemoteP(uuid, link);

  expect(given.uuid).not.toBe(uuid);
  const ofPart = { specification_building_part_uuid: given.uuid };
  expect(await surfaces.getTemporarySurface(ofPart)).toEqual({ ...half, ...ofPart });
  await backend.close();
});
