/*
 * Runs the surface writer against the demo adviser's local database and a test backend, and checks
 * which rows and upload jobs are left behind. Each test starts an engine of its own, saves through
 * the writer and reads back through the surface services. Rows written directly between two saves
 * stand for what a sync brings while the user is still editing.
 */
import type { Specification, SpecificationSurface } from '../../../data/entities/projects';
import { SpecificationService } from '../specification.service';
import { startAdviser } from '../testing';
import { SpecificationBuildingPartService } from '../specification-building-part.service';
import { SpecificationSurfaceFilterService } from './specification-surface-filter.service';
import { SpecificationSurfacePreTreatmentService } from './specification-surface-pre-treatment.service';
import { SpecificationSurfaceService } from './specification-surface.service';
import { SurfaceWriter } from './surface-writer.service';
import { JobQueueService } from '../../../sync/job-queue/job-queue.service';

/**
 * The backend is closed through onTestFinished, so this also happens when an expectation fails.
 * The order of the services is relied on below: index 0 is surfaces, 1 is pre-treatments, 2 is
 * filter options, and count() gives its numbers in that order.
 */
async function start() {
  const engine = await startAdviser();
  onTestFinished(() => engine.backend.close());
  const { get } = engine;
  const services = [
    get(SpecificationSurfaceService),
    get(SpecificationSurfacePreTreatmentService),
    get(SpecificationSurfaceFilterService),
  ] as const;
  // The version must be empty here, because the writer sets one only on a specification that has
  // none. The building part points to this row by id 4, and the surface points to the part by its
  // uuid.
  const specification = (await get(SpecificationService).upsertLocalP({
    ...{ uuid: 'building', id: 4, project_id: 1, version: null },
  })) as Specification;
  await get(SpecificationBuildingPartService).upsertLocalP({ uuid: 'part', specification_id: 4, building_part_id: 1 });
  const count = async () => Promise.all(services.map(service => service.countWhereP()));
  const jobs = async () =>
    (await get(JobQueueService).findLocalP({})).map(({ payload_value }) => payload_value.eventParams?.['table']);
  return { ...engine, services, specification, count, jobs, writer: get(SurfaceWriter) };
}

const surface = {
  ...{ uuid: 'wall', specification_building_part_uuid: 'part', name: 'Wall', painting_system_id: 1 },
} as SpecificationSurface;
/**
 * A scheme that is already stored, recognisable later as one that the writer did not work out
 * anew.
 */
const SCHEME = '{"2030":"A"}';
const wash = { uuid: 'wash', pre_treatment_id: 1, name: 'Wash', description: null, pre_treatment_code: 'P1' };
const sand = { uuid: 'sand', pre_treatment_id: 2, name: 'Sand', description: null, pre_treatment_code: 'P2' };

test('a surface is stored with all that hangs on it, or not at all', async () => {
  const { writer, specification, services, count, data, jobs, get } = await start();
  const painted = { ...surface, painting_system_id: data.catalog['painting_systems'][0]['id'] } as SpecificationSurface;
  const edited = {
    surface: painted,
    changes: {},
    preTreatments: [wash, sand],
    preTreatmentsBefore: [],
    filterOptionIds: [3],
  };
  // No text can be made of it.
  const faulty = { ...edited, preTreatments: [wash, { ...sand, name: 30n as never }] };
  // A bigint cannot be turned into JSON. It sits in the second pre-treatment, which the writer
  // reaches after creating the surface, so the zeros below show that the earlier step is undone
  // too.
  await expect(writer.save(faulty, specification)).rejects.toThrow('BigInt');
  expect(await count()).toEqual([0, 0, 0]);
  expect(await jobs()).toEqual([]);

  await writer.save(edited, specification);
  expect(await count()).toEqual([1, 2, 1]);
  expect((await services[0].findOneLocalP())!.maintenance_years).toContain('"A"');
  // The version goes from null to 2 because the surface is new and its specification is on the
  // device.
  expect((await get(SpecificationService).findOneLocalP({ uuid: 'building' }))!.version).toBe(2);
  // The surface is queued ahead of the rows that refer to it by uuid.
  expect((await jobs())[0]).toBe('specification_surfaces');
});

test('what was changed meanwhile stays; what was taken away goes', async () => {
  const { writer, specification, services, get } = await start();
  const first = { surface, changes: {}, preTreatments: [wash, sand], preTreatmentsBefore: [], filterOptionIds: [3] };
  await writer.save(first, specification);
  // This uuid is in neither list of the second save, so the writer has no ground to remove it.
  await services[1].upsertLocalP({ uuid: 'other', specification_surface_uuid: 'wall' });
  await services[1].updateLocal('sand', { description: 'From the office' });
  // Neither column is among the changes of the second save. The writer looks for missing schemes
  // in the stored row, not in the older surface that the user holds.
  await get(SpecificationSurfaceService).updateLocal('wall', { warranty: 6, maintenance_years: SCHEME });
  const changed = { ...surface, comments: 'Rot' } as SpecificationSurface;
  await writer.save(
    {
      surface: changed,
      changes: { comments: 'Rot' },
      preTreatments: [{ ...sand, name: 'Sand well' }],
      preTreatmentsBefore: [wash, sand],
    },
    specification,
  );
  expect(await services[0].findLocalP()).toMatchObject([
    { name: 'Wall', comments: 'Rot', warranty: 6, maintenance_years: SCHEME },
  ]);
  const texts = (await services[1].findLocalP()).map(({ uuid, name, description }) => [uuid, name, description]);
  // 'wash' was there before and is no longer chosen, so it goes. 'sand' takes only the new name,
  // since its description is null both before and after the edit.
  expect(texts.sort()).toEqual([
    ['other', null, null],
    ['sand', 'Sand well', 'From the office'],
  ]);
  // The second save names no filter options, which leaves the stored one alone. An empty array
  // would have removed it.
  expect(await services[2].countWhereP()).toBe(1);
});

test('a surface is stored although its specification has left the device, with or without a network', async () => {
  const { writer, specification, services, get, backend } = await start();
  const edited = { surface, changes: {}, preTreatments: [], preTreatmentsBefore: [] };
  await get(SpecificationService).deleteLocalP(specification);
  backend.switches.offline();
  await writer.save(edited, specification);
  backend.switches.offline(false);
  // The specification can be fetched again, now closed. The object handed to the writer still has
  // no version, so saving the new 'roof' sets one on the fetched row.
  backend.switches.put({ resource: 'specifications', rows: [{ ...specification, is_open: 0 } as never] });
  await writer.save({ ...edited, surface: { ...surface, uuid: 'roof' } as SpecificationSurface }, specification);
  expect((await services[0].findLocalP()).map(({ uuid }) => uuid).sort()).toEqual(['roof', 'wall']);
  expect(await get(SpecificationService).findOneLocalP({ uuid: 'building' })).toMatchObject({ is_open: 0, version: 2 });
});
