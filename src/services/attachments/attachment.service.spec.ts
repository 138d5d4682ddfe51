/*
 * Runs the attachment services against a demo backend and files held in memory, to show that a
 * file ends up once on each side whatever happens on the way. Most tests store a record and its
 * file, make the server or the transfer fail in one chosen way, and sync again. They then compare
 * the rows on the server, the records and files on the device, and the requests that were sent.
 * The last two tests cover photos of specifications and files of survey answers, whose route
 * differs from that of visit photos.
 */
import { demoData } from '../../../backend/testing';
import type { DemoData } from '../../../backend/demo/types';
import { Specification } from '../../data/entities/projects';
import { Survey, SurveyAnswer, SurveyResponse } from '../../data/entities/surveys';
import { AttachmentType } from '../../data/entities/tasks';
import { Visit } from '../../data/entities/visits';
import { DeviceFiles } from '../../platform/device-files';
import { FileTransfer } from '../../platform/file-transfer';
import type { MemoryFiles } from '../../platform/testing';
import { startSignedIn, storeRows } from '../testing';
import { SpecificationPhotoService } from './specification-photo.service';
import { SurveyAnswerAttachmentService } from './survey-answer-attachment.service';
import { VisitAttachmentService } from './visit-attachment.service';

type Engine = Awaited<ReturnType<typeof start>>;

const VISITS = ['visit-1', 'visit-2'].map((uuid, index) => ({ uuid, id: index + 1, owner_id: 1 }));
const PHOTOS = '/api/visits/*/attachments';

/**
 * Kept outside the tests so that the hook below can close it also after a failed assertion.
 */
let backend: Engine['backend'] | undefined;

/**
 * Puts the same visits on the server and on the device, since a photo refers to its visit by uuid
 * on both. A test that passes its own visits replaces those of the server only.
 */
async function start(resources: DemoData['resources'] = {}, files: DemoData['files'] = {}) {
  const engine = await startSignedIn(demoData({ visits: VISITS, ...resources }, { files }));
  ({ backend } = engine);
  await engine.openDatabase('ann');
  await storeRows(engine, Visit, VISITS);
  return { ...engine, files: engine.get(DeviceFiles) as MemoryFiles, photos: engine.get(VisitAttachmentService) };
}

afterEach(() => backend?.close());

async function takePhoto({ files, photos }: Engine, name: string, related_model_uuid = 'visit-1') {
  await files.write(`file:///data/${name}`, new Blob([`picture ${name}`]));
  return photos.upsertLocalP({ type_id: AttachmentType.PHOTO, related_model_uuid, file_path: name });
}

/**
 * Leaves out rows marked as deleted, so a photo that was removed gives an empty list. The content
 * is added as text to show that the right bytes arrived.
 */
const onServer = ({ backend }: Engine) =>
  backend.switches
    .rows('attachments')
    .filter(row => !row.deleted_at)
    .map(row => ({ ...row, content: Buffer.from(backend.store.file(row.uuid)!.content).toString() }));

/**
 * Lists the methods in the order of arrival. The pattern covers the upload below a visit as well
 * as changes to a single attachment.
 */
const changesSent = ({ backend }: Engine) =>
  backend.switches
    .received('/api/*attachments*')
    .filter(({ method }) => method !== 'GET')
    .map(({ method }) => method);

test('a photo goes up, then its caption, then its deletion, each once', async () => {
  const engine = await start();
  const { photos, files } = engine;
  const { uuid } = await takePhoto(engine, 'door.PNG');
  await photos.synchroniseP();
  const [copy] = onServer(engine);
  expect(copy).toMatchObject({ entity_uuid: 'visit-1', content: 'picture door.PNG', type_id: AttachmentType.PHOTO });
  // The ending is compared in lower case, so door.PNG is sent as image/png and not as image/jpg.
  expect(engine.backend.store.file(copy!.uuid)!.mime).toBe('image/png');
  expect(await photos.findOneLocalP({ uuid })).toMatchObject({ remote_uuid: copy!.uuid, id: copy!.id });

  await photos.synchroniseP();
  // The second sync had nothing to send, so the list still holds the one POST.
  expect(changesSent(engine)).toEqual(['POST']);

  // Read again because the upload has added remote_uuid and id to the stored record, and saving
  // must keep them.
  const photo = (await photos.findOneLocalP({ uuid }))!;
  photo.metadata = [{ caption: 'Door' }, { weight: 1 }];
  await photos.upsertLocalP(photo);
  await photos.synchroniseP();
  expect(onServer(engine)).toMatchObject([{ uuid: copy!.uuid, meta: [{ caption: 'Door' }, { weight: 1 }] }]);

  await photos.deleteP(photo);
  // Deleting leaves the file in place for now. It goes with the sync that tells the server: one
  // file here, none after it.
  expect(files.contents.size).toBe(1);
  await photos.synchroniseP();
  expect([onServer(engine), await photos.findAllOfType(), files.contents.size]).toEqual([[], [], 0]);
  await photos.synchroniseP();
  expect(changesSent(engine)).toEqual(['POST', 'PATCH', 'DELETE']);
});

test('a download that failed is fetched again, whatever the server calls its files', async () => {
  const photo = (uuid: string) => ({
    uuid,
    entity: 'visits',
    entity_uuid: 'visit-2',
    type_id: AttachmentType.PHOTO,
    path: '../../x.png',
    created_at: '2024-03-01 08:00:00',
    updated_at: '2024-03-01 08:00:00',
    meta: [{ caption: 'Shelf' }, { weight: 2 }],
  });
  // The second name contains dots, a backslash and an encoded slash, so it would be a path if it
  // were used as a file name.
  const names = ['plain', '..%2f..\\databases'];
  const contents = Object.fromEntries(names.map(name => [name, { mime: 'image/png', content: `bytes of ${name}` }]));
  const engine = await start({ attachments: names.map(photo) }, contents);
  const { photos, files } = engine;

  engine.backend.switches.fault({ path: '/api/attachments/plain/download', status: 503 });
  await photos.synchroniseP();
  // The failed download leaves no record behind, and the sync still resolves. It has not stored
  // its dates either, so the next one asks from the same date and finds the file again.
  expect((await photos.findAllOfType()).map(row => row.remote_uuid)).toEqual([names[1]]);
  // Only Date is replaced, moved on by 60 seconds. Real timers keep running, so the requests can
  // finish.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60_000 });
  onTestFinished(() => void vi.useRealTimers());
  await photos.synchroniseP();

  const stored = await photos.findAllOfType();
  const texts = stored.map(async row => [
    row.remote_uuid,
    await (await files.read(`file:///data/${row.file_path}`)).text(),
  ]);
  // Maps are compared without regard to order, as the two files arrive in different syncs.
  expect(new Map((await Promise.all(texts)) as [string, string][])).toEqual(
    new Map(names.map(name => [name, `bytes of ${name}`])),
  );
  expect(stored[0]).toMatchObject({ related_model_uuid: 'visit-2', metadata: [{ caption: 'Shelf' }, { weight: 2 }] });
  // Each path may have only word characters and hyphens after the folder, so nothing of the
  // server's names or paths, such as a dot or slash, can show in it.
  expect([...files.contents.keys()].filter(path => !/^file:\/\/\/data\/[\w-]+$/.test(path))).toEqual([]);

  // Also empties the list of received requests, so the checks below see only the third sync.
  engine.backend.switches.clear();
  await photos.synchroniseP();
  expect(engine.backend.switches.received('*/download')).toEqual([]);
  expect(changesSent(engine)).toEqual([]);
});

test.each([
  ['a sync', ({ photos }: Engine) => photos.synchroniseP()],
  [
    'its job',
    async ({ photos }: Engine) =>
      photos.singleEntitySync((await photos.findOneLocalP({ type_id: AttachmentType.PHOTO }))!),
  ],
])('an upload by %s whose answer was lost is neither repeated nor downloaded', async (_name, send) => {
  const engine = await start();
  const { uuid } = await takePhoto(engine, 'a.png');
  // The server takes the file and only its answer is lost, so the device cannot know that a copy
  // exists.
  engine.backend.switches.fault({ path: PHOTOS, method: 'POST', loseAnswer: true });
  await expect(send(engine)).rejects.toThrow('Error uploading local attachment');

  await send(engine);
  await engine.photos.synchroniseP();
  const [copy] = onServer(engine);
  expect(await engine.photos.findAllOfType()).toMatchObject([{ uuid, remote_uuid: copy!.uuid }]);
  expect(onServer(engine)).toHaveLength(1);
  // The second attempt recognises its copy on the server and sends a PATCH instead of another
  // POST. The sync after it adds nothing.
  expect(changesSent(engine)).toEqual(['POST', 'PATCH']);
});

test('a file that the device has sent twice by itself is on the server once', async () => {
  const engine = await start();
  await takePhoto(engine, 'a.png');
  const transfer = engine.get(FileTransfer);
  // Bound before the spy is set, otherwise the replacement would call itself without end.
  const upload = transfer.upload.bind(transfer);
  vi.spyOn(transfer, 'upload').mockImplementation(async request => {
    await upload(request);
    return upload(request);
  });
  await engine.photos.synchroniseP();
  await engine.photos.synchroniseP();
  // Checked on both sides after a second sync, because a spare copy on the server could come down
  // as another record.
  expect([onServer(engine).length, (await engine.photos.findAllOfType()).length]).toEqual([1, 1]);
});

test('a photo deleted after its answer was lost disappears from the server too', async () => {
  const engine = await start();
  const photo = await takePhoto(engine, 'a.png');
  engine.backend.switches.fault({ path: PHOTOS, method: 'POST', loseAnswer: true });
  // The upload error carries the status of its cause, here the -1 of a request without an answer.
  await expect(engine.photos.singleEntitySync(photo)).rejects.toMatchObject({ status: -1 });

  await engine.photos.deleteP(photo);
  // The deleted record can still be read, because it has to tell the server first. Only after this
  // sync is it gone on both sides.
  await engine.photos.singleEntitySync((await engine.photos.findOneLocalP({ uuid: photo.uuid }))!);
  expect([onServer(engine), await engine.photos.findAllOfType()]).toEqual([[], []]);
});

test('a photo waits while a gateway finds nothing at all', async () => {
  const engine = await start();
  const photo = await takePhoto(engine, 'a.png');
  engine.backend.switches.fault({ path: '/api/*', status: 404, times: 9 });
  // The status is -1 and not 404: when every path answers 404, that counts like a lost answer and
  // not as proof that the visit is gone.
  await expect(engine.photos.singleEntitySync(photo)).rejects.toMatchObject({ status: -1 });
});

test('a file that the server has lost is asked for once', async () => {
  const lost = { uuid: 'lost', entity: 'visits', entity_uuid: 'visit-2', type_id: AttachmentType.PHOTO, path: 'x.png' };
  const { photos, backend } = await start({ attachments: [{ ...lost, updated_at: '2024-03-01 08:00:00' }] });
  // The fault is set for two requests, so a second attempt would show up as another 404 in the
  // list below.
  backend.switches.fault({ path: '*/download', status: 404, times: 2 });
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60_000 });
  onTestFinished(() => void vi.useRealTimers());
  await photos.synchroniseP();
  await photos.synchroniseP();
  expect(backend.switches.received('*/download').map(({ status }) => status)).toEqual([404]);
});

test('a photo whose visit is gone stays on the device and holds up no sync', async () => {
  const engine = await start();
  // This visit is unknown to the server, so the upload finds no place for its file. The sync must
  // still resolve and send b.png.
  const { uuid } = await takePhoto(engine, 'a.png', 'unknown-visit');
  await takePhoto(engine, 'b.png');
  await engine.photos.synchroniseP();
  expect(onServer(engine)).toMatchObject([{ path: 'b.png' }]);
  // The refused photo stays due and keeps its file, which the second half of the test depends on.
  expect((await engine.photos.findOneLocalP({ uuid }))!.needsSync()).toBe(true);
  expect(engine.files.contents.has('file:///data/a.png')).toBe(true);

  // Once the visit exists, an ordinary sync sends the photo. Local changes are collected from the
  // initial date and not from the last sync, so an old record is not passed over.
  engine.backend.switches.put({ resource: 'visits', rows: [{ uuid: 'unknown-visit' }] });
  await engine.photos.synchroniseP();
  expect(onServer(engine)).toMatchObject([{ path: 'b.png' }, { path: 'a.png' }]);
});

test('a photo that the server could not take ends the sync after the others', async () => {
  const engine = await start();
  await takePhoto(engine, 'a.png');
  await takePhoto(engine, 'b.png');
  // Hits one of the two uploads. The other still goes up, and the error is thrown only after both
  // have been tried.
  engine.backend.switches.fault({ path: PHOTOS, method: 'POST', status: 500 });
  await expect(engine.photos.synchroniseP()).rejects.toThrow('Error uploading local attachment');
  expect(onServer(engine)).toHaveLength(1);
});

test('a refused caption is sent again by the next sync', async () => {
  const engine = await start();
  const { photos } = engine;
  const { uuid } = await takePhoto(engine, 'a.png');
  await photos.synchroniseP();
  const photo = (await photos.findOneLocalP({ uuid }))!;
  photo.metadata = [{ caption: 'Door' }, { weight: 1 }];
  await photos.upsertLocalP(photo);
  engine.backend.switches.fault({ path: '/api/attachments/*', method: 'PATCH', status: 500 });
  // Resolves although the PATCH fails, because the sync throws only for files that could not be
  // uploaded. The caption stays due for the next sync.
  await photos.synchroniseP();
  await photos.synchroniseP();
  expect(onServer(engine)).toMatchObject([{ meta: [{ caption: 'Door' }, { weight: 1 }] }]);
});

test('photos of specifications come without their files until one is shown', async () => {
  const specification = { uuid: 'spec-1', id: 5, project_id: 1, is_open: 1, owner_id: 1 };
  const photo = { uuid: 'p', entity: 'specifications', entity_uuid: 'spec-1', type_id: 220041, meta: [] };
  const engine = await start(
    { specifications: [specification], attachments: [photo] },
    { p: { mime: 'image/png', content: 'house' } },
  );
  await storeRows(engine, Specification, [specification]);
  const service = engine.get(SpecificationPhotoService);
  await service.synchroniseP();
  const [record] = await service.findLocalP();
  // The sync brings only the record; a file_path of null shows that its file has not been fetched.
  expect(record).toMatchObject({ remote_uuid: 'p', related_model_uuid: 'spec-1', file_path: null });

  const shown = await service.insertRemoteAttachmentInLocal({ attachment: record! });
  const [stored] = await service.findLocalP();
  expect(stored!.file_path).toBe(shown!.file_path);
  expect(await (await engine.files.read(`file:///data/${stored!.file_path}`)).text()).toBe('house');
  // Storing the path of a fetched file must not count as a local change, or the next sync would
  // send the record back.
  expect(stored!.needsSync()).toBe(false);
});

test('the file of an answer goes to its survey and comes back to its answer', async () => {
  // The chain that ties the file to its survey: answer-1 belongs to response-1, whose survey_id 7
  // is the id of survey-1.
  const survey = { uuid: 'survey-1', id: 7 };
  const answer = { uuid: 'answer-1', survey_response_uuid: 'response-1', survey_question_id: 1, answer: '[]' };
  const engine = await start({ surveys: [survey], 'survey-answers': [answer] });
  const service = engine.get(SurveyAnswerAttachmentService);
  await storeRows(engine, Survey, [survey]);
  await storeRows(engine, SurveyResponse, [{ uuid: 'response-1', survey_id: 7 }]);
  await storeRows(engine, SurveyAnswer, [answer]);
  await engine.files.write('file:///data/a.jpg', new Blob(['shelf']));
  // Names both the answer and the survey. The upload prefers survey_uuid, so the server files it
  // under survey-1.
  const row = { type_id: AttachmentType.OTHER, related_model_uuid: 'answer-1', survey_uuid: 'survey-1' };
  const stored = await service.upsertLocalP({ ...row, file_path: 'a.jpg' });
  await service.synchroniseP();
  expect(onServer(engine)).toMatchObject([{ entity: 'surveys', entity_uuid: 'survey-1', content: 'shelf' }]);
  const [copy] = engine.backend.switches.rows('attachments');
  // The server's row names only the survey. The way back to the answer is this list of attachment
  // uuids in the answer itself.
  const named = { uuid: answer.uuid, answer: JSON.stringify([copy!.uuid]) };
  engine.backend.switches.put({ resource: 'survey-answers', rows: [named] });

  await service.deleteLocalP(stored);
  // Without the stored date the sync starts from the initial date again, so the copy that was
  // already known comes down once more.
  await service.removeLatestSyncDate();
  await service.synchroniseOneWayP();
  expect(await service.findLocalP()).toMatchObject([{ related_model_uuid: 'answer-1' }]);
  expect(engine.files.contents.size).toBe(1);
});
