import { firstValueFrom } from 'rxjs';
import { resources } from '../../backend/resources';
import { Nen2767Classification } from '../data/entities/catalog';
import { Attachment, TaskStatus } from '../data/entities/tasks';
import { VisitStatus } from '../data/entities/visits';
import { writeColumns } from '../data/record-writer';
import { DeviceFiles } from '../platform/device-files';
import { AccountContactService } from '../services/accounts/account-contact.service';
import { SpecificationSurfacePhotoService } from '../services/attachments/specification-surface-photo.service';
import { OpportunityService } from '../services/crm/opportunity.service';
import { TaskService } from '../services/crm/task.service';
import { conditionOf } from '../services/specifications/defect-classes';
import { SpecificationBuildingPartService } from '../services/specifications/specification-building-part.service';
import { SpecificationNen2767ScoreService } from '../services/specifications/specification-nen2767-score.service';
import { SpecificationNenScoreCardService } from '../services/specifications/specification-nen-score-card.service';
import { SpecificationService } from '../services/specifications/specification.service';
import { SpecificationSurfaceService } from '../services/specifications/surfaces/specification-surface.service';
import { SpecificationSurfacePreTreatmentService } from '../services/specifications/surfaces/specification-surface-pre-treatment.service';
import { SurfaceWriter } from '../services/specifications/surfaces/surface-writer.service';
import { CalendarEventService } from '../services/visits/calendar-event.service';
import { VisitService } from '../services/visits/visit.service';
import { JobQueueService } from '../sync/job-queue/job-queue.service';
import { RecordDraft } from '../ui/base/record-draft';
import { joinDemo, startDemo } from './testing';
import { UnsentRecords } from './unsent-records';

vi.setConfig({ testTimeout: 60_000 });

const later = () => vi.setSystemTime(Date.now() + 60_000);

/** The back end refuses to use the uuids of deleted records again. */
function keepUuids(resource: string): void {
  const before = resources[resource]!;
  resources[resource] = { ...before, uuidOnce: true };
  onTestFinished(() => void (resources[resource] = before));
}

async function start(edition: 'crm' | 'sfa') {
  const app = await startDemo(edition, edition === 'sfa' ? 'khoa' : 'demo');
  await app.sync.synchroniseP();
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const visits = app.get(VisitService);
  const { id: me } = (await visits.getAuthenticatedUserP())!;
  const visit = (await visits.findLocalP({ owner_id: me, visit_plan_uuid: null })).find(({ id }) => id)!;
  /** Jobs send the changes of the sales-force edition. */
  const send = async () => {
    if (edition === 'sfa') await app.jobs.singleEntitySync({ table: 'visits', uuid: visit.uuid });
    await app.sync.synchroniseP();
  };
  const colleague = (values: object, resource = 'visits', uuid = visit.uuid) =>
    app.switches.put({ resource, rows: [{ uuid, ...values }] });
  return { ...app, visits, visit, send, colleague };
}

test.each([
  ['crm', 'the check-in'],
  ['crm', 'the note'],
  ['sfa', 'the check-in'],
  ['sfa', 'the note'],
] as const)('%s: a check-in and a note of a colleague both stay, whichever comes first: %s', async (edition, first) => {
  const { get, visits, visit, send, colleague, server, writes, sync } = await start(edition);
  const checkIn = { status_id: VisitStatus.IN_PROGRESS, checkin_latitude: '9' };
  const steps = [
    () => get(JobQueueService).update(visits, visit.uuid, checkIn),
    async () => colleague({ visit_notes: 'Ring twice', activity_type_ids: [1, 2] }),
  ];
  for (const step of first === 'the note' ? steps.reverse() : steps) {
    later();
    await step();
  }
  later();
  // The download comes first, as it does when the app was closed.
  if (edition === 'sfa') await sync.synchroniseP();
  await send();
  const both = { ...checkIn, visit_notes: 'Ring twice' };
  expect(server('visits', visit.uuid)).toMatchObject({ ...both, activity_type_ids: [1, 2] });
  expect(await visits.findOneLocalP({ uuid: visit.uuid })).toMatchObject({ ...both, activity_type_ids: '[1,2]' });
  writes();
  await send();
  expect(writes()).toEqual([]);
});

test('of two changes of one column the later one stays, and a lost answer is no change of a colleague', async () => {
  const { visits, visit, send, colleague, server, switches } = await start('sfa');
  const note = async (location: string) => {
    later();
    await visits.updateLocal(visit.uuid, { location });
  };
  await note('mine');
  later();
  colleague({ location: 'later', visit_notes: 'Ring twice' });
  await send();
  expect(server('visits', visit.uuid)).toMatchObject({ location: 'later' });
  await note('later still');
  await send();
  expect(server('visits', visit.uuid)).toMatchObject({ location: 'later still', visit_notes: 'Ring twice' });

  // By the server's clock its copy of the lost upload is the later change.
  switches.clockOffset(3_600_000);
  await note('sent');
  switches.fault({ path: '/api/visits/*', method: 'PATCH', loseAnswer: true });
  await expect(send()).rejects.toThrow();
  expect(server('visits', visit.uuid)).toMatchObject({ location: 'sent' });
  await note('edited again');
  await send();
  expect(server('visits', visit.uuid)).toMatchObject({ location: 'edited again' });
});

test.each([
  ['visits', VisitService, 'visit_notes'],
  ['tasks', TaskService, 'notes'],
  ['specifications', SpecificationService, 'visit_notes'],
] as const)(
  'notes in %s of both stay, each once, however often they are edited and sent',
  async (resource, type, name) => {
    const { get, colleague, server, sync, writes, switches } = await start('crm');
    const service = get<VisitService>(type as never);
    const [row] = await service.findLocalWhereP((await service.getLocalRules()) ?? { condition: 'AND', rules: [] });
    const { uuid } = row;
    /** The page stays open all the time. */
    const form = new RecordDraft(row);
    const write = async (mine: string, theirs: string, last: 'mine' | 'theirs' = 'theirs') => {
      Object.assign(form.record, { [name]: mine });
      const steps = [() => form.save(service), async () => colleague({ [name]: theirs }, resource, uuid)];
      for (const step of last === 'mine' ? steps.reverse() : steps) {
        later();
        await step();
      }
      later();
    };
    const expectBoth = async (text: string) => {
      expect(server(resource, uuid)).toMatchObject({ [name]: text });
      expect(await service.findOneLocalP({ uuid })).toMatchObject({ [name]: text });
    };
    await write('Two orders', 'Ring twice', 'mine');
    await sync.synchroniseP();
    await expectBoth('Ring twice\nTwo orders');

    await write('Three orders', 'Ring twice\nTwo orders\nKey at the desk');
    switches.fault({ path: `/api/${resource}/*`, method: 'PATCH', loseAnswer: true });
    await sync.synchroniseP().catch(() => undefined);
    await write('Ring twice\nFour orders', 'Ring twice\nKey at the desk\nThree orders\nClosed on Monday');
    await sync.synchroniseP();
    await expectBoth('Ring twice\nKey at the desk\nClosed on Monday\nFour orders');
    writes();
    await sync.synchroniseP();
    expect(writes()).toEqual([]);
  },
);

test('what is edited while the upload runs goes up next, beside what a colleague changes then', async () => {
  const { visits, visit, send, colleague, server } = await start('sfa');
  later();
  await visits.updateLocal(visit.uuid, { location: 'first' });
  const update = visits.updateRemoteP.bind(visits);
  vi.spyOn(visits, 'updateRemoteP').mockImplementationOnce(async (uuid, row) => {
    await visits.updateLocal(visit.uuid, { location: 'second' });
    return update(uuid, row);
  });
  await send();
  expect(server('visits', visit.uuid)).toMatchObject({ location: 'first' });
  later();
  colleague({ visit_notes: 'Ring twice' });
  later();
  await send();
  expect(server('visits', visit.uuid)).toMatchObject({ location: 'second', visit_notes: 'Ring twice' });
});

test.each([
  ['calendar-events', CalendarEventService, { subject: 'Mine' }, { location: 'Gate 2' }],
  ['tasks', TaskService, { subject: 'Mine' }, { description: 'Theirs' }],
  ['account-opportunities', OpportunityService, { phase_id: 7210004 }, { status_id: 7230002 }],
  ['contacts', AccountContactService, { phone: '555' }, { email: 'ann@example.com' }],
  ['specifications', SpecificationService, { visit_notes: 'Mine' }, { name: 'Theirs' }],
  ['specification-surfaces', SpecificationSurfaceService, { warranty: 3 }, { comments: 'Theirs' }],
  ['specification-nen-score-cards', SpecificationNenScoreCardService, { comment: 'Mine' }, { begin_score: 5 }],
] as const)('%s keep the changes of both', async (resource, type, mine, theirs) => {
  const { get, colleague, server, sync, writes } = await start('crm');
  const service = get<VisitService>(type as never);
  const [row] = await service.findLocalWhereP((await service.getLocalRules()) ?? { condition: 'AND', rules: [] });
  later();
  await service.updateLocal(row.uuid, mine);
  colleague(theirs, resource, row.uuid);
  later();
  writes();
  await sync.synchroniseP();
  expect(writes()).toHaveLength(1);
  expect(server(resource, row.uuid)).toMatchObject({ ...mine, ...theirs });
  expect(await service.findOneLocalP({ uuid: row.uuid })).toMatchObject({ ...mine, ...theirs });
});

test('a task that somebody else has finished is finished here too', async () => {
  const { get, colleague, sync } = await start('crm');
  const tasks = get(TaskService);
  const [{ uuid }] = await tasks.findLocalP({ status_id: TaskStatus.PLANNED, deleted_at: null });
  const finished = { status_id: TaskStatus.COMPLETED, notes: 'Sent' };
  later();
  colleague(finished, 'tasks', uuid);
  await sync.synchroniseP();
  expect(await tasks.findOneLocalP({ uuid })).toMatchObject(finished);
});

test.each([
  ['a status alone does not bring back', {}, false],
  ['notes bring back', { notes: 'All there' }, true],
])('%s a task that was deleted on the server', async (_, notes, comesBack) => {
  const { get, colleague, server, sync, feedback } = await start('crm');
  const tasks = get(TaskService);
  const [{ uuid }] = await tasks.findLocalP();
  later();
  colleague({ deleted_at: new Date().toISOString().slice(0, 19).replace('T', ' ') }, 'tasks', uuid);
  await firstValueFrom(tasks.startTask({ uuid, ...notes }));
  later();
  await sync.synchroniseP();
  expect(!server('tasks', uuid)!.deleted_at).toBe(comesBack);
  expect(await tasks.findLocalP({ uuid, deleted_at: null })).toHaveLength(comesBack ? 1 : 0);
  const told = 'synchronisation.message.error.deletedMeanwhile';
  expect(feedback.shown.filter(key => key === told)).toHaveLength(comesBack ? 0 : 1);
});

test('a meeting that is moved belongs to its visit when that is made anew under a new uuid', async () => {
  keepUuids('visits');
  const { get, jobs, colleague, server, visit } = await start('sfa');
  const events = get(CalendarEventService);
  const { uuid } = (await events.findOneLocalP({ eventable_uuid: visit.uuid }))!;
  const deleted_at = new Date().toISOString().slice(0, 19).replace('T', ' ');
  colleague({ deleted_at });
  colleague({ deleted_at }, 'calendar-events', uuid);
  later();
  await events.updateLocal(uuid, { start: '2027-04-05 08:00:00' });
  await jobs.singleEntitySync({ table: 'calendar_events', uuid });
  const { eventable_uuid, eventable_id } = server('calendar-events', uuid)!;
  expect(server('visits', eventable_uuid as string)).toMatchObject({ id: eventable_id, deleted_at: null });
});

test('what a colleague deletes while it is edited is entered anew when it is saved', async () => {
  const { get, colleague, server, sync } = await start('crm');
  const deletedNow = () => ({ deleted_at: new Date().toISOString().slice(0, 19).replace('T', ' ') });
  const [contacts, surfaces] = [get(AccountContactService), get(SpecificationSurfaceService)];
  const contact = new RecordDraft((await contacts.findLocalP())[0]);
  const [specification] = await get(SpecificationService).findLocalP();
  const parts = await surfaces.getSpecificationBuildingPartSurfacesP(specification.id);
  const [surface] = parts.flatMap(part => part.surfaces);
  const ofSurface = { specificationSurfaceUuid: surface.uuid };
  const preTreatments = await get(SpecificationSurfacePreTreatmentService).getSpecificationSurfacePreTreatmentsP(
    ofSurface,
  );
  later();
  colleague(deletedNow(), 'contacts', contact.record.uuid);
  colleague(deletedNow(), 'specification-surfaces', surface.uuid);
  for (const { uuid } of preTreatments) colleague(deletedNow(), 'surface-pre-treatments', uuid);
  await sync.synchroniseP();
  await contacts.removeRemoteDeletedLocalData();

  contact.record.phone = '555';
  await contact.save(contacts);
  const changes = { comments: 'Rot' };
  Object.assign(surface, changes);
  const edited = { surface, changes, preTreatments, preTreatmentsBefore: preTreatments };
  await get(SurfaceWriter).save(edited, specification);
  later();
  await sync.synchroniseP();
  expect(server('contacts', contact.record.uuid)).toMatchObject({ phone: '555', deleted_at: null });
  expect(server('specification-surfaces', surface.uuid)).toMatchObject({ ...changes, deleted_at: null });
  for (const { uuid } of preTreatments) {
    expect(server('surface-pre-treatments', uuid)).toMatchObject({ deleted_at: null });
  }
});

test.each([
  ['its upload', false],
  ['a sync', false],
  ['its upload', true],
])(
  'a new surface keeps the building part that was taken out on another device; first comes %s; under a new uuid: %s',
  async (first, uuidOnce) => {
    if (uuidOnce) keepUuids('specification-building-parts');
    const tablet = await start('crm');
    const phone = await joinDemo(tablet, 'demo');
    await phone.sync.synchroniseP();
    const surfaces = tablet.get(SpecificationSurfaceService);
    const [old] = await surfaces.findLocalP();
    const { specification_building_part_uuid, painting_system_id } = old;
    const links = phone.get(SpecificationBuildingPartService);
    const part = (await links.findOneLocalP({ uuid: specification_building_part_uuid }))!;
    later();
    await surfaces.upsertLocalP({ uuid: 'new', name: 'New', specification_building_part_uuid, painting_system_id });
    await links.deleteP(part);
    await phone.jobs.singleEntitySync({ table: 'specification_building_part', uuid: part.uuid });
    later();
    if (first === 'a sync') await tablet.sync.synchroniseP();
    await tablet.jobs.singleEntitySync({ table: 'specification_surfaces', uuid: 'new' });
    const { specification_building_part_uuid: kept } = tablet.server('specification-surfaces', 'new')!;
    expect(tablet.server('specification-building-parts', kept as string)).toMatchObject({ deleted_at: null });
    later();
    for (const { sync, get } of [tablet, phone]) {
      await sync.synchroniseP();
      const parts = await get(SpecificationSurfaceService).getSpecificationBuildingPartSurfacesP(part.specification_id);
      const shown = parts.find(({ building_part_id }) => building_part_id === part.building_part_id);
      expect(shown?.surfaces.map(({ name }) => name)).toContain('New');
    }
  },
);

test('a surface that is edited while its building part is taken out on another device still shows', async () => {
  const tablet = await start('crm');
  const phone = await joinDemo(tablet, 'demo');
  await phone.sync.synchroniseP();
  const surfaces = tablet.get(SpecificationSurfaceService);
  const [{ uuid, specification_building_part_uuid }] = await surfaces.findLocalP();
  const links = phone.get(SpecificationBuildingPartService);
  const part = (await links.findOneLocalP({ uuid: specification_building_part_uuid }))!;
  later();
  await surfaces.updateLocal(uuid, { comments: 'Rot' });
  await links.deleteP(part);
  await phone.sync.synchroniseP();
  later();
  await tablet.jobs.singleEntitySync({ table: 'specification_surfaces', uuid });
  later();
  await phone.sync.synchroniseP();
  const parts = await phone
    .get(SpecificationSurfaceService)
    .getSpecificationBuildingPartSurfacesP(part.specification_id);
  expect(parts.find(shown => shown.uuid === part.uuid)?.surfaces).toMatchObject([{ uuid, comments: 'Rot' }]);
});

test.each([
  ['the photo', false],
  ['a full sync', false],
  ['the photo', true],
])(
  'a surface that was deleted on another device comes back with a photo of it; first came %s; under a new uuid: %s',
  async (first, uuidOnce) => {
    if (uuidOnce) keepUuids('specification-surfaces');
    const tablet = await start('crm');
    const phone = await joinDemo(tablet, 'demo');
    await phone.sync.synchroniseP();
    const surfaces = phone.get(SpecificationSurfaceService);
    const preTreatments = phone.get(SpecificationSurfacePreTreatmentService);
    const [{ specification_surface_uuid: uuid }] = await preTreatments.findLocalP();
    const chosen = () => preTreatments.findLocalP({ specification_surface_uuid: uuid, deleted_at: null });
    const { length } = await chosen();
    const photos = tablet.get(SpecificationSurfacePhotoService);
    await tablet.get(DeviceFiles).write('file:///data/rot.jpg', new Blob(['rot']));
    later();
    const photo = { related_model_uuid: uuid, type_id: photos.attachmentType, file_path: 'rot.jpg' };
    await photos.upsertLocalP({ uuid: 'photo', ...photo });
    await surfaces.deleteP((await surfaces.findOneLocalP({ uuid }))!);
    await phone.sync.synchroniseP();
    later();
    if (first === 'a full sync') await tablet.sync.synchroniseP();
    await tablet.jobs.singleEntitySync({ table: 'attachments', uuid: 'photo' });
    later();
    for (const { sync, get } of [phone, tablet]) {
      await sync.synchroniseP();
      expect(await get(SpecificationSurfaceService).findOneLocalP({ uuid, deleted_at: null })).toBeTruthy();
      const ofSurface = get(SpecificationSurfacePhotoService).getSpecificationSurfacePhotos({
        specificationSurfaceUuid: uuid!,
      });
      expect((await firstValueFrom(ofSurface)).map(({ remote_uuid }) => !!remote_uuid)).toContain(true);
    }
    expect(await chosen()).toHaveLength(length);
  },
);

test.each([false, true])(
  'a surface that was deleted on another device comes back with its photos when it is edited; as new files: %s',
  async uuidOnce => {
    if (uuidOnce) keepUuids('attachments');
    const tablet = await start('crm');
    const phone = await joinDemo(tablet, 'demo');
    await phone.sync.synchroniseP();
    const photosOn = async ({ get }: Pick<typeof tablet, 'get'>) => {
      const found = await get(SpecificationSurfacePhotoService).findLocalP({ related_model_uuid: surface.uuid });
      return found.map(({ meta, remote_uuid }) => [meta, tablet.server('attachments', remote_uuid!)?.deleted_at]);
    };
    const photos = tablet.get(SpecificationSurfacePhotoService);
    const [photo] = await photos.findAllOfType();
    const surface = (await phone.get(SpecificationSurfaceService).findOneLocalP({ uuid: photo.related_model_uuid }))!;
    await tablet.get(DeviceFiles).write('file:///data/rot.jpg', new Blob(['rot']));
    await writeColumns(photos.getEntityManager().connection, Attachment, [{ uuid: photo.uuid, file_path: 'rot.jpg' }]);
    const before = await photosOn(tablet);
    later();
    await phone.get(SpecificationSurfaceService).deleteP(surface);
    await phone.sync.synchroniseP();
    later();
    await tablet.get(SpecificationSurfaceService).updateLocal(surface.uuid, { comments: 'Rot' });
    await tablet.jobs.singleEntitySync({ table: 'specification_surfaces', uuid: surface.uuid });
    expect(await tablet.get(UnsentRecords).findDue()).toEqual([]);
    for (const device of [tablet, phone]) {
      later();
      await device.sync.synchroniseP();
      expect(await photosOn(device)).toEqual(before);
    }
  },
);

test('two devices that open a new condition make one set of defects, with what is graded on both', async () => {
  const tablet = await start('crm');
  const phone = await joinDemo(tablet, 'demo');
  await phone.sync.synchroniseP();
  const [known] = await tablet.get(SpecificationNen2767ScoreService).findLocalP();
  const score = { uuid: 'new', base_id: known.base_id, specification_id: known.specification_id };
  const gradeFirstOf = async ({ get }: Pick<typeof tablet, 'get'>, at: number) => {
    await get(SpecificationNen2767ScoreService).upsertLocalP(score);
    const cards = get(SpecificationNenScoreCardService);
    await cards.createNenScoreAndNenScoreCards(score as typeof known);
    const made = await cards.findLocalP({ specification_nen2767_score_uuid: 'new' });
    await cards.updateLocal(made[at].uuid, { begin_score: at + 1 });
  };
  const onServer = () =>
    tablet.switches
      .rows('specification-nen-score-cards')
      .filter(row => row['specification_nen2767_score_uuid'] === 'new')
      .map(row => row['begin_score'])
      .sort();
  await gradeFirstOf(tablet, 0);
  later();
  await gradeFirstOf(phone, 1);
  later();
  await tablet.sync.synchroniseP();
  const { length } = onServer();
  await phone.sync.synchroniseP();
  await tablet.sync.synchroniseP();
  expect(onServer()).toEqual([...Array(length - 2).fill(0), 1, 2]);
  for (const { get } of [tablet, phone]) {
    const cards = await get(SpecificationNenScoreCardService).findLocalP({ specification_nen2767_score_uuid: 'new' });
    expect(cards.map(({ begin_score }) => begin_score).sort()).toEqual(onServer());
  }
});

test.each([
  { before: 0, onTablet: 4, condition: 4 },
  { before: 4, onTablet: 1, condition: 2 },
])(
  'one device grades a defect $onTablet that was $before, the other another one 2: the condition is $condition',
  async ({ before, onTablet, condition }) => {
    const tablet = await start('crm');
    const scoreOf = ({ get }: Pick<typeof tablet, 'get'>) => get(SpecificationNen2767ScoreService);
    const [{ uuid }] = await scoreOf(tablet).findLocalP();
    const grade = async (device: Pick<typeof tablet, 'get'>, at: number, end_score: number) => {
      later();
      const cards = device.get(SpecificationNenScoreCardService);
      const all = await firstValueFrom(cards.getSpecificationNenScoreCards(uuid));
      const minor = all.filter(({ classification_id }) => classification_id === Nen2767Classification.MINOR);
      await cards.updateLocal(minor[at].uuid, { begin_score: 0, advanced_score: 0, end_score });
      const others = minor.filter(card => card !== minor[at]).map(conditionOf);
      await scoreOf(device).updateLocal(uuid, { minor: Math.max(end_score, ...others) });
    };
    for (const at of [2, 1, 0]) await grade(tablet, at, at ? 0 : before);
    await tablet.sync.synchroniseP();
    const phone = await joinDemo(tablet, 'demo');
    await phone.sync.synchroniseP();

    await grade(tablet, 0, onTablet);
    await grade(phone, 1, 2);
    for (const { sync } of [phone, tablet, phone, tablet, phone]) {
      later();
      await sync.synchroniseP();
    }
    const shown = await Promise.all([tablet, phone].map(device => scoreOf(device).findOneLocalP({ uuid })));
    const onServer = tablet.server('specification-nen2767-scores', uuid);
    expect([onServer, ...shown].map(score => score?.['minor'])).toEqual([condition, condition, condition]);
  },
);
