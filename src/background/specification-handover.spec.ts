import { Events } from '../core/events';
import { QueueJobPriority } from '../data/entities/system';
import { DeviceFiles } from '../platform/device-files';
import { SpecificationPhotoService } from '../services/attachments/specification-photo.service';
import { SpecificationSurfacePhotoService } from '../services/attachments/specification-surface-photo.service';
import { ProjectService } from '../services/specifications/project.service';
import { SpecificationReportService } from '../services/specifications/reports/specification-report.service';
import { SpecificationBuildingPartService } from '../services/specifications/specification-building-part.service';
import { SpecificationNenScoreCardService } from '../services/specifications/specification-nen-score-card.service';
import { SpecificationNen2767ScoreService } from '../services/specifications/specification-nen2767-score.service';
import { SpecificationSectionService } from '../services/specifications/specification-section.service';
import { SpecificationService } from '../services/specifications/specification.service';
import { SpecificationSurfaceService } from '../services/specifications/surfaces/specification-surface.service';
import type { RemoteModelService } from '../sync/remote-model.service';
import type { BaseModel } from '../data/base.model';
import { JobQueueService } from '../sync/job-queue/job-queue.service';
import { joinDemo, startDemo } from './testing';

vi.setConfig({ testTimeout: 60_000 });

/** Times are kept in seconds: what happens later must not share one with the last sync. */
const later = () => void vi.setSystemTime(Date.now() + 3500);

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(() => void vi.useRealTimers());

async function startAdviser() {
  const app = await startDemo('crm', 'adviser');
  await app.sync.synchroniseP();
  await later();
  const specifications = app.get(SpecificationService);
  const me = (await specifications.getAuthenticatedUserP())!.id!;
  const change = (uuid: string, values: object) =>
    app.switches.put({ resource: 'specifications', rows: [{ uuid, ...values }] });
  return { ...app, specifications, me, change };
}

test('a specification that a colleague hands over arrives with everything in it', async () => {
  const { sync, switches, get, me, change } = await startAdviser();
  const { uuid, id, project_id } = switches
    .rows('specifications')
    .find(row => row.owner_id !== me && row['is_open'] && (row['type_ids'] as number[]).includes(2300002))!;
  change(uuid, { owner_id: me });
  await sync.synchroniseP();
  const filesOfType = (type: number) =>
    switches.rows('attachments').filter(row => row['type_id'] === type && row['entity_uuid'] === uuid).length;
  const below = (resource: string) => switches.rows(resource).filter(row => row['specification_id'] === id).length;
  const here = { specification_id: id };
  const arrived = {
    parts: (await get(SpecificationBuildingPartService).findLocalP(here)).length,
    sections: (await get(SpecificationSectionService).findLocalP(here)).length,
    scores: (await get(SpecificationNen2767ScoreService).findLocalP(here)).length,
    photos: (await get(SpecificationPhotoService).findLocalP({ related_model_uuid: uuid, type_id: 220041 })).length,
    reports: (await get(SpecificationReportService).findLocalP(here)).length,
    projects: (await get(ProjectService).findLocalP({ id: project_id as number })).length,
  };
  expect(arrived).toEqual({
    parts: below('specification-building-parts'),
    sections: below('specification-sections'),
    scores: below('specification-nen2767-scores'),
    photos: filesOfType(220041),
    reports: filesOfType(220040),
    projects: 1,
  });
  expect(arrived.parts * arrived.sections * arrived.scores).toBeGreaterThan(0);
});

test('a reopened specification shows what was changed while it was closed', async () => {
  const { sync, switches, get, specifications, change } = await startAdviser();
  const [{ uuid, id }] = await specifications.findLocalP();
  const [section] = await get(SpecificationSectionService).findLocalP({ specification_id: id });
  change(uuid, { is_open: 0 });
  await sync.synchroniseP();
  switches.put({ resource: 'specification-sections', rows: [{ uuid: section.uuid, name: 'Changed meanwhile' }] });
  await later();
  await sync.synchroniseP();
  await later();
  change(uuid, { is_open: 1 });
  await sync.synchroniseP();
  const stored = await get(SpecificationSectionService).findOneLocalP({ uuid: section.uuid });
  expect(stored!.name).toBe('Changed meanwhile');
});

test('a specification that a colleague has now stays his, whatever the old copy says', async () => {
  const { sync, jobs, server, specifications, me, change } = await startAdviser();
  const [given, edited, open] = await specifications.findLocalP();
  const theirs = { owner_id: me + 1, name: 'Renamed by the colleague' };
  for (const { uuid } of [given, edited, open]) change(uuid, theirs);
  expect(await specifications.checkForRemoteDeletedSpecification(open.uuid)).toMatchObject({ owner_id: me + 1 });
  await specifications.updateLocal(edited.uuid, { visit_notes: 'Written without a network' });
  await jobs.singleEntitySync({ table: 'specifications', uuid: edited.uuid });
  expect(server('specifications', edited.uuid)).toMatchObject({ ...theirs, visit_notes: 'Written without a network' });

  await sync.synchroniseP();
  const here = (await specifications.findLocalP()).map(({ uuid }) => uuid);
  expect(here).not.toContain(given.uuid);
  expect(here).not.toContain(edited.uuid);
  await sync.synchroniseP();
  expect(server('specifications', given.uuid)).toMatchObject({ ...theirs, deleted_at: null });
});

test('a page that is open while its specification is handed over saves for the colleague', async () => {
  const { sync, jobs, server, specifications, me, change, get } = await startAdviser();
  const [{ uuid }] = await specifications.findLocalP();
  change(uuid, { owner_id: me + 1 });
  await sync.synchroniseP();
  await later();
  await get(JobQueueService).update(specifications, uuid, { maintenance_start_year: 2031 });
  await jobs.singleEntitySync({ table: 'specifications', uuid });
  expect(server('specifications', uuid)).toMatchObject({
    ...{ owner_id: me + 1, maintenance_start_year: 2031 },
    deleted_at: null,
  });
  await sync.synchroniseP();
  expect((await specifications.findLocalP()).map(row => row.uuid)).not.toContain(uuid);
});

const IN_IT = ['specification-sections', 'specification-building-parts', 'specification-nen2767-scores'];

/** The office deletes a specification with all that is in it; `contents` tells what the server has of it. */
async function startDeleted({ isTraceless = false } = {}) {
  const app = await startAdviser();
  const { switches, get, specifications, server } = app;
  const { specification_id: id } = (await get(SpecificationSectionService).findLocalP())[0];
  const [{ uuid }] = await specifications.findLocalP({ id });
  const contents = () => {
    const of = (resource: string, column: string, values: unknown[]) =>
      switches.rows(resource).filter(row => !row.deleted_at && values.includes(row[column]));
    const rows = IN_IT.map(resource => ({
      resource,
      rows: of(resource, 'specification_id', [server('specifications', uuid)!.id]),
    }));
    const parts = rows[1]!.rows.map(part => part.uuid);
    const surfaces = of('specification-surfaces', 'specification_building_part_uuid', parts);
    return [...rows, { resource: 'specification-surfaces', rows: surfaces }].map(({ resource, rows }) => ({
      resource,
      uuids: rows.map(row => row.uuid).sort(),
    }));
  };
  const before = contents();
  expect(before.every(({ uuids }) => uuids.length)).toBe(true);
  const deleted_at = new Date().toISOString().slice(0, 19).replace('T', ' ');
  for (const { resource, uuids } of [...before, { resource: 'specifications', uuids: [uuid] }]) {
    if (isTraceless) for (const each of uuids) switches.remove({ resource, uuid: each });
    else switches.put({ resource, rows: uuids.map(each => ({ uuid: each, deleted_at })) });
  }
  later();
  const syncTwice = async () => {
    for (let round = 0; round < 2; round++) {
      later();
      await app.sync.synchroniseP();
    }
  };
  return { ...app, id, uuid, before, contents, syncTwice };
}

test.each([
  ['its notes', SpecificationService, 'visit_notes', false],
  ['its notes', SpecificationService, 'visit_notes', true],
  ['a section', SpecificationSectionService, 'description', false],
  ['a section', SpecificationSectionService, 'description', true],
  ['the order of its sections', SpecificationSectionService, 'weight', false],
  ['the order of its sections', SpecificationSectionService, 'weight', true],
] as const)(
  'what is written without a network in a specification that the office deletes brings it back whole: %s',
  async (_about, type, column, isSyncFirst) => {
    const { jobs, get, server, id, uuid, before, contents, syncTwice } = await startDeleted();
    const service = get(type as never) as RemoteModelService<BaseModel>;
    const entered = column === 'weight' ? 77 : 'Typed';
    const [written] = await service.findLocalP(type === SpecificationService ? { id } : { specification_id: id });
    await service.updateLocal(written.uuid, { [column]: entered } as never);
    if (!isSyncFirst) await jobs.singleEntitySync({ table: service.getTableName(), uuid: written.uuid });
    await syncTwice();
    expect(server(service.modelApiPath, written.uuid)).toMatchObject({ [column]: entered, deleted_at: null });
    expect(server('specifications', uuid)).toMatchObject({ deleted_at: null });
    expect(contents()).toEqual(before);
    expect(await get(SpecificationSectionService).findLocalP({ specification_id: id, deleted_at: null })).toHaveLength(
      before[0]!.uuids.length,
    );
  },
);

test.each([false, true])(
  'a section that was deleted on one device stays deleted when the other one puts it in order; first comes a sync: %s',
  async isSyncFirst => {
    const { get, jobs, sync, switches, server } = await startAdviser();
    const sections = get(SpecificationSectionService);
    const [{ uuid }] = await sections.findLocalP();
    const deleted_at = new Date().toISOString().slice(0, 19).replace('T', ' ');
    switches.put({ resource: 'specification-sections', rows: [{ uuid, deleted_at }] });
    later();
    await get(JobQueueService).together(step => step.updateKnown(sections, [{ uuid, weight: 77 }]));
    if (!isSyncFirst) await jobs.singleEntitySync({ table: 'specification_section', uuid });
    later();
    await sync.synchroniseP();
    expect(server('specification-sections', uuid)).toMatchObject({ deleted_at });
    expect(await sections.findLocalP({ uuid, deleted_at: null })).toEqual([]);
  },
);

test('so does a new photo of it', async () => {
  const { get, jobs, switches, uuid, before, contents, syncTwice } = await startDeleted();
  await get(DeviceFiles).write('file:///data/front.png', new Blob(['the front']));
  const photos = get(SpecificationPhotoService);
  const photo = { type_id: photos.attachmentType, related_model_uuid: uuid, file_path: 'front.png' };
  const taken = await get(JobQueueService).create(photos, photo);
  await jobs.singleEntitySync({ table: 'attachments', uuid: taken.uuid });
  await syncTwice();
  expect(switches.rows('attachments').at(-1)).toMatchObject({ entity_uuid: uuid, path: 'front.png' });
  expect(contents()).toEqual(before);
});

test.each([false, true])(
  'so does a new section from a page that was open while a sync took it away; gone without a trace: %s',
  async isTraceless => {
    const { get, jobs, sync, id, before, contents, syncTwice } = await startDeleted({ isTraceless });
    await sync.synchroniseP();
    later();
    const section = { specification_id: id, section_id: 1, description: 'Typed' };
    const { uuid } = await get(JobQueueService).create(get(SpecificationSectionService), section);
    await jobs.singleEntitySync({ table: 'specification_section', uuid });
    await syncTwice();
    const [sections, ...others] = before;
    expect(contents()).toEqual([{ ...sections, uuids: [...sections!.uuids, uuid].sort() }, ...others]);
  },
);

test('what can never be sent does not bring it back', async () => {
  const { get, sync, specifications, server, change } = await startAdviser();
  const [{ uuid }] = await specifications.findLocalP();
  const photos = get(SpecificationPhotoService);
  await photos.upsertLocalP({ type_id: photos.attachmentType, related_model_uuid: uuid, file_path: 'lost.png' });
  await sync.synchroniseP();
  change(uuid, { deleted_at: '2030-01-01 00:00:00' });
  later();
  await sync.synchroniseP();
  expect(server('specifications', uuid)).toMatchObject({ deleted_at: '2030-01-01 00:00:00' });
});

test.each([
  ['nor does a look at the defects of a building', false],
  ['a defect that was graded does', true],
])('%s', async (_, isGraded) => {
  const { get, server, id, uuid, syncTwice } = await startDeleted();
  const [score] = await get(SpecificationNen2767ScoreService).findLocalP({ specification_id: id });
  const cards = get(SpecificationNenScoreCardService);
  const [card] = await cards.createNenScoreAndNenScoreCards(score);
  if (isGraded) await cards.updateLocal(card.uuid, { begin_score: 3 });
  await syncTwice();
  expect(!server('specifications', uuid)!.deleted_at).toBe(isGraded);
  if (isGraded) expect(server('specification-nen-score-cards', card.uuid)).toMatchObject({ begin_score: 3 });
});

test.each([
  [SpecificationService, 'visit_notes'],
  [SpecificationSectionService, 'description'],
] as const)('all of it is back before a report is made of it: %#', async (type, column) => {
  const { get, jobs, id, before, contents } = await startDeleted();
  const [queue, service] = [get(JobQueueService), get(type as never) as SpecificationService];
  const [{ uuid }] = await service.findLocalP(type === SpecificationService ? { id } : { specification_id: id });
  await queue.update(service, uuid, { [column]: 'Typed' });
  await queue.push({ name: 'report', event: 'generateSpecificationReport', priority: QueueJobPriority.LAST });
  const reported = new Promise(resolve => {
    vi.spyOn(jobs, 'generateSpecificationReport').mockImplementation(async () => resolve(contents()));
  });
  await queue.boot(jobs);
  expect(await reported).toEqual(before);
  await queue.destroy();
});

test('a completed specification stays until the report that was ordered of it is made', async () => {
  const { get, sync, specifications, change } = await startAdviser();
  const [{ id, uuid }] = await specifications.findLocalP();
  const queue = get(JobQueueService);
  await queue.boot({ processAppHooks: async () => undefined });
  queue.pause();
  await queue.push({ name: 'report', event: 'generateSpecificationReport', eventParams: { specificationId: id } });
  change(uuid, { is_open: 0 });
  await sync.synchroniseP();
  expect(await specifications.findOneLocalP({ id })).toMatchObject({ is_open: 0 });
  await queue.destroy();
  await sync.synchroniseP();
  expect(await specifications.findOneLocalP({ id })).toBeNull();
});

test('open pages hear at once of the id that it has got anew', async () => {
  const { get, specifications, uuid, server } = await startDeleted({ isTraceless: true });
  await specifications.updateLocal(uuid, { visit_notes: 'Typed' });
  const ids: unknown[] = [];
  get(Events).subscribe('view:update', async () => ids.push((await specifications.findOneLocalP({ uuid }))?.id));
  await specifications.singleEntitySync((await specifications.findOneLocalP({ uuid }))!);
  await vi.waitFor(() => expect(ids).toEqual([server('specifications', uuid)!.id]));
});

test('a report that was ordered before is made of the one that it has become', async () => {
  const { get, jobs, specifications, id, uuid, switches } = await startDeleted({ isTraceless: true });
  const eventParams = { specificationId: id, template: { url: '' }, reportChapters: [], attachments: [] };
  const queue = get(JobQueueService);
  await queue.push({ name: 'report', event: 'generateSpecificationReport', eventParams });
  await specifications.updateLocal(uuid, { visit_notes: 'Typed' });
  await specifications.singleEntitySync((await specifications.findOneLocalP({ uuid }))!);
  const [{ payload_value }] = await queue.findLocalP({});
  await jobs.generateSpecificationReport(payload_value.eventParams as never);
  expect(switches.received('/dgs/*')).toMatchObject([{ body: { document: { entity_uuid: uuid } } }]);
});

test('saving its page before they are sent does not take them away either', async () => {
  const { get, specifications, id, uuid, before, contents, syncTwice } = await startDeleted();
  const [section] = await get(SpecificationSectionService).findLocalP({ specification_id: id });
  await get(SpecificationSectionService).updateLocal(section.uuid, { description: 'Typed' });
  expect(await specifications.checkForRemoteDeletedSpecification(uuid)).toMatchObject({ uuid });
  await syncTwice();
  expect(contents()).toEqual(before);
});

test('a painting system that is chosen after the office has chosen another one keeps its own warranty', async () => {
  const { get, jobs, switches, server } = await startAdviser();
  const surfaces = get(SpecificationSurfaceService);
  const [{ uuid, warranty }] = await surfaces.findLocalP();
  switches.put({ resource: 'specification-surfaces', rows: [{ uuid, painting_system_id: 1, warranty: 99 }] });
  later();
  await surfaces.updateLocal(uuid, { painting_system_id: 2, warranty });
  await jobs.singleEntitySync({ table: 'specification_surfaces', uuid });
  expect(server('specification-surfaces', uuid)).toMatchObject({ painting_system_id: 2, warranty });
});

test('a photo that is put in another place keeps the caption that somebody else has given it meanwhile', async () => {
  const { get, jobs, switches } = await startAdviser();
  const photos = get(SpecificationSurfacePhotoService);
  const [{ uuid, remote_uuid, metadata }] = await photos.findAllOfType();
  const [{ caption }] = metadata;
  switches.put({
    resource: 'attachments',
    rows: [{ uuid: remote_uuid!, meta: [{ caption: 'Cracked sill' }, { weight: 1 }] }],
  });
  await photos.updateLocal(uuid, { meta: JSON.stringify([{ caption }, { weight: 9 }]) });
  await jobs.singleEntitySync({ table: 'attachments', uuid });
  const merged = [{ caption: 'Cracked sill' }, { weight: 9 }];
  expect(switches.rows('attachments').find(row => row.uuid === remote_uuid)!['meta']).toEqual(merged);
  expect(await photos.findOneLocalP({ uuid })).toMatchObject({ metadata: merged });
  expect((await photos.findOneLocalP({ uuid }))!.needsSync()).toBe(false);
});

test('a new photo without a caption comes back with its surface', async () => {
  const { get, jobs, sync, switches } = await startAdviser();
  const [photos, surfaces] = [get(SpecificationSurfacePhotoService), get(SpecificationSurfaceService)];
  const [{ uuid: related_model_uuid }] = await surfaces.findLocalP();
  await get(DeviceFiles).write('file:///data/sill.png', new Blob(['the sill']));
  const photo = { type_id: photos.attachmentType, related_model_uuid, file_path: 'sill.png' };
  const { uuid } = await get(JobQueueService).create(photos, photo);
  await jobs.singleEntitySync({ table: 'attachments', uuid });
  switches.remove({ resource: 'specification-surfaces', uuid: related_model_uuid });
  later();
  await surfaces.updateLocal(related_model_uuid, { warranty: 7 });
  await jobs.singleEntitySync({ table: 'specification_surfaces', uuid: related_model_uuid });
  await sync.synchroniseP();
  expect((await photos.findOneLocalP({ uuid }))!.needsSync()).toBe(false);
});

test('what is deleted or renamed on one device is so on the other one', async () => {
  const tablet = await startAdviser();
  const phone = await joinDemo(tablet, 'adviser');
  await phone.sync.synchroniseP();
  await later();
  const sections = tablet.get(SpecificationSectionService);
  const [section] = await sections.findLocalP();
  await sections.deleteP(section);
  await tablet.jobs.singleEntitySync({ table: 'specification_section', uuid: section.uuid });
  const photos = tablet.get(SpecificationSurfacePhotoService);
  const [gone, renamed] = await photos.findAllOfType();
  await photos.deleteP(gone);
  await tablet.jobs.singleEntitySync({ table: 'attachments', uuid: gone.uuid });
  await photos.updateLocal(renamed.uuid, { meta: '[{"caption":"Cracked sill"},{"weight":1}]' });
  await tablet.jobs.singleEntitySync({ table: 'attachments', uuid: renamed.uuid });

  await phone.sync.synchroniseP();
  expect(await phone.get(SpecificationSectionService).findLocalP({ uuid: section.uuid, deleted_at: null })).toEqual([]);
  const onPhone = (await phone.get(SpecificationSurfacePhotoService).findAllOfType()).filter(row => !row.deleted_at);
  expect(onPhone.map(row => row.remote_uuid)).not.toContain(gone.remote_uuid);
  expect(onPhone.find(row => row.remote_uuid === renamed.remote_uuid)!.meta).toContain('Cracked sill');
  phone.writes();
  await phone.sync.synchroniseP();
  expect(phone.writes()).toEqual([]);
});
