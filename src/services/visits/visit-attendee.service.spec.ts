import { Attendee } from '../../data/entities/visits';
import { ModelClassName } from '../common/model-classes';
import { UserService } from '../users/user.service';
import { AttendeeService } from './attendee.service';
import { startVisits } from './testing';
import { VisitAttendeeService } from './visit-attendee.service';
import { VisitService } from './visit.service';

const { CONTACT, USER, VISIT } = ModelClassName;
const visit = { uuid: 'v', id: 9 };
const attendee = (attendable_id: number) => ({
  targetable_type: VISIT,
  targetable_id: 9,
  attendable_type: USER,
  attendable_id,
});

const users = ['ann', 'ben'].map((username, index) => ({
  uuid: `user-${username}`,
  id: index + 1,
  username,
  email: '',
  firstname: '',
  lastname: '',
  fullname: username,
  country_id: 152,
  permissions: [],
  roles: [],
}));

test('in the CRM edition a person takes part once, and comes back when added again', async () => {
  const visits = [{ ...visit, owner_id: 1 }];
  const { get, rows, backend } = await startVisits({ users, visits, attendees: [{ uuid: 'server', ...attendee(2) }] });
  await get(VisitService).upsertLocalP(visit);
  const service = get(VisitAttendeeService);
  const add = (id: number) => service.storeAndLog(attendee(id));
  const added = await add(2);
  await service.synchroniseP();
  await service.synchroniseP();
  expect((await rows(Attendee)).map(({ uuid }) => uuid)).toEqual([added.uuid]);
  expect(backend.store.get('attendees', added.uuid)).toMatchObject({ attendable_id: 2 });

  await service.deleteP(added);
  expect(await service.getVisitAttendeesP({ visit })).toEqual([]);
  expect(await service.getVisitAttendeesP({ visit, ingnoreDeleted: false })).toHaveLength(1);
  expect(await add(2)).toMatchObject({ uuid: added.uuid, deleted_at: null });
  await service.synchroniseP();
  expect(await service.getVisitAttendeesP({ visit })).toHaveLength(1);
  expect(backend.store.get('attendees', added.uuid)!.deleted_at ?? null).toBeNull();
  await backend.close();
});

test('in a visit that the server does not know, too, nobody takes part twice', async () => {
  const { get, rows, backend } = await startVisits();
  const service = get(VisitAttendeeService);
  for (const targetable_uuid of ['new', 'new', 'another']) {
    await service.storeAndLog({ ...attendee(2), targetable_id: null, targetable_uuid });
  }
  expect((await rows(Attendee)).map(({ targetable_uuid }) => targetable_uuid).sort()).toEqual(['another', 'new']);
  await backend.close();
});

test('downloaded attendees bring their users along', async () => {
  const visits = [{ ...visit, owner_id: 1 }];
  const { get, backend } = await startVisits({ users, visits, attendees: [{ uuid: 'server', ...attendee(2) }] });
  await get(VisitService).upsertLocalP(visit);
  await get(VisitAttendeeService).synchroniseP();
  const found = await get(AttendeeService).findLocalUserAttendeesByVisit({ visitUuid: 'v' });
  expect(found).toMatchObject([{ uuid: 'server', user_username: 'ben' }]);
  await backend.close();
});

test('attendees are found by whichever key of their visit they know', async () => {
  const { get, backend } = await startVisits({}, 'sfa');
  const service = get(VisitAttendeeService);
  await service.upsertLocalP([
    { uuid: 'a', targetable_type: VISIT, targetable_id: 9 },
    { uuid: 'b', targetable_type: VISIT, targetable_uuid: 'v' },
    { uuid: 'c', targetable_type: VISIT, targetable_uuid: 'other' },
  ]);
  const uuids = async (query: { uuid: string; id: number | null }) =>
    (await service.getVisitAttendeesP({ visit: query })).map(({ uuid }) => uuid).sort();
  expect(await uuids(visit)).toEqual(['a', 'b']);
  expect(await uuids({ uuid: 'v', id: null })).toEqual(['b']);

  await get(VisitService).upsertLocalP(visit);
  await service.upsertLocalP(['a', 'b', 'c'].map(uuid => ({ uuid, attendable_type: USER })));
  const shown = await get(AttendeeService).findLocalUserAttendeesByVisit({ visitUuid: 'v' });
  expect(shown.map(({ uuid }) => uuid).sort()).toEqual(['a', 'b']);
  await backend.close();
});

test('in the sales-force edition contacts come down, and of the colleagues those who report to the user', async () => {
  const attendees = [
    { uuid: 'contact', ...attendee(77), attendable_type: CONTACT },
    { uuid: 'report', ...attendee(3) },
    { uuid: 'stranger', ...attendee(4) },
  ];
  const { get, rows, backend } = await startVisits({ users, visits: [{ ...visit, owner_id: 1 }], attendees }, 'sfa');
  await get(UserService).upsertLocalP({ ...users[1], uuid: 'user-cas', id: 3, manager_id: 1 } as never);
  await get(VisitService).upsertLocalP(visit);
  await get(VisitAttendeeService).synchroniseOneWayP();
  expect((await rows(Attendee)).map(({ uuid }) => uuid).sort()).toEqual(['contact', 'report']);
  await backend.close();
});
