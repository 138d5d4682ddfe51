import { ModalController } from '@ionic/angular';
import { type SyncInfo, SyncType } from '../../background/sync-info';
import { Events } from '../../core/events';
import { createEngine } from '../../testing/engine';
import { UtilityService } from '../feedback/utility.service';
import { BasePage } from './base-page';

const idle: SyncInfo = { is_syncing: false, type: null };

class Page extends BasePage {
  loads = 0;
  override synchronisationService: { getSyncInfo(): SyncInfo } = { getSyncInfo: () => idle };

  override ionViewWillEnter(): void {
    this.loads++;
    super.ionViewWillEnter();
  }
}

async function setUp(picked?: object) {
  const modal = {
    addEventListener: () => undefined,
    present: async () => undefined,
    dismiss: async () => true,
    onDidDismiss: async () => ({ data: picked }),
  };
  const { get, run } = await createEngine({}, [
    { provide: ModalController, useValue: { create: async () => modal } },
    { provide: UtilityService, useValue: {} },
  ]);
  return { page: run(() => new Page()), events: get(Events) };
}

test('a page that was entered often reloads once for each announcement that asks for it', async () => {
  const { page, events } = await setUp();
  for (let entry = 0; entry < 3; entry++) page.ionViewWillEnter();
  events.publish('view:update', { updateView: false });
  expect(page.loads).toBe(3);
  events.publish('view:update');
  events.publish('view:update', { sync_type: 'full-sync' });
  expect(page.loads).toBe(5);
});

test('a picked record is copied, a closed picker changes nothing', async () => {
  const target = { owner_id: 1, subject: 'Call' };
  await (await setUp({ owner_id: 7 })).page.onListItemSelect(class {}, {}, target);
  await (await setUp()).page.onListItemSelect(class {}, {}, target);
  const item = { id: 350001, uuid: 'u', type: 'Status', value: 'Planned', i18n_key: 'k' };
  await (await setUp(item)).page.onListItemStdListItemSelect(class {}, {}, 'status', target);
  expect(target).toEqual({
    ...{ owner_id: 7, subject: 'Call', status_id: 350001, status_uuid: 'u', status_type: 'Status' },
    ...{ status_value: 'Planned', status_i18n_key: 'k' },
  });
});

const visit = (uuid: string) => ({ uuid, table: 'visits' });
const single = { is_syncing: true, type: SyncType.SINGLE_ENTITY, entity_being_synced: visit('x') };

test.each<[SyncInfo, object, boolean]>([
  [idle, visit('x'), true],
  [{ is_syncing: true, type: SyncType.FULL }, visit('x'), false],
  [single, visit('x'), false],
  [single, visit('y'), true],
  [single, { uuid: 'x', table: 'accounts' }, true],
])('during %j the record %j may be edited: %s', async (info, model, editable) => {
  const { page } = await setUp();
  page.synchronisationService = { getSyncInfo: () => info };
  expect(page.isEditable({ model: model as { uuid: string; table: string } })).toBe(editable);
});
