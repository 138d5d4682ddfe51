import { demoData } from '../../../../backend/testing';
import { startSignedIn } from '../../testing';
import { UserSectionService } from './user-section.service';

it('marks and unmarks with one record, which the server gets by POST', async () => {
  const { get, openDatabase, backend } = await startSignedIn(demoData({ 'user-sections': [] }));
  await openDatabase('ann');
  const service = get(UserSectionService);
  const marks = () => service.findLocalP({ deleted_at: null });
  const toggle = () => service.bookmarkSection({ id: 12 });

  await Promise.all([toggle(), toggle()]);
  expect(await service.findLocalP({})).toEqual([]);

  const { uuid } = await toggle();
  expect(await marks()).toMatchObject([{ uuid, user_id: 1, owner_id: 1, section_id: 12 }]);
  const upload = async () => service.singleEntitySync((await service.findOneLocalP({ uuid }))!);
  await upload();

  await toggle();
  expect(await marks()).toEqual([]);
  await toggle();
  expect(await marks()).toMatchObject([{ uuid }]);
  await upload();
  const sent = backend.switches.received('/api/user-sections*').map(({ method }) => method);
  expect(sent).toEqual(['POST', 'POST']);

  await toggle();
  await upload();
  expect(await service.findLocalP({})).toEqual([]);
  expect(backend.store.get('user-sections', uuid)?.deleted_at).toBeTruthy();
  await backend.close();
});

it('takes back every mark of a row: the server may know an early one under a uuid of its own', async () => {
  const { get, openDatabase, backend } = await startSignedIn(demoData({ 'user-sections': [] }));
  await openDatabase('ann');
  const service = get(UserSectionService);
  await service.upsertLocalP([1, 2].map(() => ({ user_id: 1, section_id: 12 })));
  await service.bookmarkSection({ id: 12 });
  expect(await service.findLocalP()).toEqual([]);
  await backend.close();
});
