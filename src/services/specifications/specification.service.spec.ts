import { firstValueFrom } from 'rxjs';
import { demoData } from '../../../backend/testing';
import { type Project } from '../../data/entities/projects';
import { StandardListItem } from '../../data/entities/system';
import { noteReplacedUuid } from '../../data/replaced-uuids';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { startSignedIn, storeRows } from '../testing';
import { ProjectByCountryService } from './project-by-country.service';
import { ProjectService } from './project.service';
import { SpecificationService } from './specification.service';

const CHANGED = '2020-01-01 00:00:00';

const specification = (uuid: string, values: object) => ({
  uuid,
  id: uuid.length,
  owner_id: 1,
  project_id: 7,
  is_open: 1,
  version: 2,
  type_ids: [2300001, 2300003],
  created_at: CHANGED,
  updated_at: CHANGED,
  ...values,
});

const project = (id: number, country_id: number) => ({
  uuid: `project-${id}`,
  id,
  country_id,
  status_id: 5,
  region_of_sales_id: 1,
  total_paint_value: 0,
  owner_id: 2,
  created_at: CHANGED,
  updated_at: CHANGED,
});

async function start() {
  const specifications = [
    specification('a', {}),
    specification('bb', { version: null, project_id: 8 }),
    specification('ccc', { version: 1 }),
    specification('dddd', { owner_id: 2 }),
    specification('eeeee', { is_open: 0, project_id: 9 }),
  ];
  const projects = [project(7, 152), project(8, 21), project(9, 152), project(10, 152)];
  const engine = await startSignedIn(demoData({ specifications, projects } as never));
  await engine.openDatabase('ann');
  await engine.get(SpecificationService).synchroniseP();
  return { ...engine, service: engine.get(SpecificationService), ...engine.backend };
}

it('keeps the open specifications of the user that this app may edit', async () => {
  const { service, store, close } = await start();
  expect((await service.findLocalP({})).map(({ uuid }) => uuid).sort()).toEqual(['a', 'bb']);

  store.put('specifications', { ...store.get('specifications', 'a')!, is_open: 0, updated_at: '2090-01-01 00:00:00' });
  await service.synchroniseP();
  expect((await service.findLocalP({})).map(({ uuid }) => uuid)).toEqual(['bb']);
  expect(store.get('specifications', 'a')!.deleted_at ?? null).toBeNull();
  await close();
});

it('sends the types as a list of texts', async () => {
  const { service, switches, close } = await start();
  const stored = (await service.findOneLocalP({ uuid: 'a' }))!;
  stored.setTypeIds([2300001, 2300002]);
  await service.upsertLocalP(stored);
  await service.singleEntitySync((await service.findOneLocalP({ uuid: 'a' }))!);
  const sent = switches.received('/api/specifications/a').find(({ method }) => method === 'PATCH')!;
  expect((sent.body as Record<string, unknown>)['type_ids']).toEqual(['2300001', '2300002']);
  await close();
});

it('removes a specification only when the server says that it is gone', async () => {
  const { service, store, switches, close } = await start();
  switches.fault({ path: '/api/specifications/a', status: 503 });
  expect(await service.checkForRemoteDeletedSpecification('a')).toMatchObject({ uuid: 'a' });
  switches.clear();
  store.put('specifications', { ...store.get('specifications', 'a')!, deleted_at: CHANGED });
  expect(await service.checkForRemoteDeletedSpecification('a')).toBeNull();
  expect(await service.findOneLocalP({ uuid: 'a' })).toBeNull();
  await close();
});

it('does not take one for deleted that an open page names by its old uuid', async () => {
  const { service, close } = await start();
  noteReplacedUuid('used-up', 'a');
  expect(await service.checkForRemoteDeletedSpecification('used-up')).toMatchObject({ uuid: 'a' });
  await close();
});

it('reads one that was completed, and has left the device, from the server again', async () => {
  const { service, switches, close } = await start();
  expect(await service.findOneLocalP({ uuid: 'eeeee' })).toBeNull();
  switches.offline();
  await expect(service.findOrFetch('eeeee')).rejects.toMatchObject({ status: -1 });
  switches.offline(false);
  await service.findOrFetch('eeeee');
  expect(await service.findOneLocalP({ uuid: 'eeeee' })).toMatchObject({ is_open: 0, type_ids: '[2300001,2300003]' });
  await close();
});

it('names the types and the coded values of a project, and leaves unknown ones empty', async () => {
  const engine = await start();
  const projects = engine.get(ProjectService);
  await storeRows(engine, StandardListItem, [
    { uuid: '1', id: 2300001, type: 'SelectionSpecificationTypes', value: 'KIS' },
    { uuid: '2', id: 5, type: 'SelectionProjectFunding', value: 'Private' },
    { uuid: '3', id: 152, type: 'SelectionCountries', value: 'Netherlands' },
  ]);
  const [first] = await firstValueFrom(engine.service.attachSpecificationTypes(await engine.service.findLocalP()));
  expect(first.types).toBe('KIS,');
  await projects.synchroniseOneWayP();
  const [named] = await firstValueFrom(projects.attachRelations([(await projects.findOneLocalP({ id: 7 }))!]));
  expect(named).toMatchObject({ country: 'Netherlands', status: null, owner: null });
  await engine.close();
});

it('downloads the projects of the specifications, and those of the country also right after', async () => {
  const { get, close } = await start();
  const ids = async () => (await get(ProjectService).findLocalP()).map(({ id }: Project) => id);
  await get(ProjectService).synchroniseOneWayP();
  expect(await ids()).toEqual([7, 8]);
  await get(ProjectByCountryService).synchroniseOneWayP();
  expect(await ids()).toEqual([7, 8, 9, 10]);
  expect(await get(KeyValueStorage).get('ann.synchronisation.projects.date')).toBeTruthy();
  await close();
});
