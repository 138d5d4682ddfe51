import type { SyncInfo } from '../../background/sync-info';
import { SyncService } from '../../background/sync.service';
import { Project, Specification } from '../../data/entities/projects';
import { Attachment } from '../../data/entities/tasks';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { openScreen, rowsOf } from '../../testing/screen';
import { SpecificationsPage } from './specifications.page';

const open = (id: number, values: Partial<Specification> = {}) => ({
  ...{ uuid: `s${id}`, id, name: `Building ${id}`, is_open: 1, project_id: 5 },
  ...values,
});
const photo = (uuid: string) => ({ uuid, related_model_uuid: 's3', type_id: 220041, file_path: `${uuid}.jpg` });

const openList = () =>
  openScreen(SpecificationsPage, {
    edition: 'crm',
    rows: [
      rowsOf(Project, { uuid: 'p5', id: 5, name: 'Harbour' }),
      rowsOf(Attachment, photo('a1'), photo('a2')),
      rowsOf(
        Specification,
        open(1),
        open(2, { date_due: '2030-03-05', version: 1 }),
        open(4, { date_due: '2029-01-01', version: 2 }),
        open(3, { date_due: '2029-01-01' }),
        open(5, { is_open: 0 }),
      ),
    ],
  });

test('open specifications, the most urgent first, each once; those of the old app stay closed', async () => {
  const screen = await openList();
  expect(screen.texts('h2')).toEqual(['Building 3', 'Building 4', 'Building 2', 'Building 1']);
  expect(screen.text('ion-card')).toContain('Due Date Mar 5, 2030');
  expect(screen.texts('ion-card').at(-1)).not.toContain('Due Date');
  await screen.tap('Building 2');
  expect([screen.visited, screen.toasts.at(-1)]).toEqual([[], expect.stringContaining('PS1')]);
  await screen.tap('Building 4');
  expect(screen.visited).toEqual(['/specifications/detail/s4']);
});

test('whoever wants a table finds one the next time', async () => {
  const screen = await openList();
  await screen.tap('Show as a table');
  expect(screen.texts('.cells.head span')).toContain('Due Date');
  expect(await screen.get(KeyValueStorage).get('ann.settings.specifications.showTable')).toBe(true);
});

test.each([
  { running: null, says: 'successfully requested', jobs: 1 },
  { running: 'full-sync', says: 'A full sync was requested', jobs: 0 },
  { running: 'spec-sync', says: 'already requested a sync', jobs: 0 },
  { running: 'single-sync', says: undefined, jobs: 0 },
])('a sync is asked for while $running runs', async ({ running, says, jobs }) => {
  const screen = await openList();
  const info = { is_syncing: !!running, type: running } as SyncInfo;
  vi.spyOn(screen.get(SyncService), 'getSyncInfo').mockReturnValue(info);
  await screen.tap('Synchronise specifications');
  expect(screen.toasts.at(-1)).toEqual(says && expect.stringContaining(says));
  expect(await screen.jobs()).toHaveLength(jobs);
});
