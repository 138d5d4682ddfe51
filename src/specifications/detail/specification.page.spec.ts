import { User } from '../../data/entities/accounts';
import { Specification } from '../../data/entities/projects';
import { Attachment } from '../../data/entities/tasks';
import { StandardListItem } from '../../data/entities/system';
import { HttpFailure, NO_ANSWER } from '../../platform/http-client';
import { PictureService, type PicturesCallback } from '../../services/device/picture.service';
import { SpecificationService } from '../../services/specifications/specification.service';
import { openScreen, rowsOf } from '../../testing/screen';
import { SpecificationPage } from './specification.page';

const item = (id: number, type: string, value: string) => ({ uuid: `i${id}`, id, type, value, i18n_key: value });
const typeItem = (id: number, value: string) => item(id, 'SelectionSpecificationTypes', value);
const photo = { uuid: 'old', related_model_uuid: 's1', type_id: 220041, file_path: 'old.jpg', synced_at: '2024-01-01' };
const building = { uuid: 's1', id: 12, name: 'Harbour', is_open: 1, project_id: 5, owner_id: 7, visit_notes: 'Wet' };

const copy = vi.fn();
const addPictures = async (use: PicturesCallback) => void (await use(['file:///camera/new.jpg']));

async function openPage({ inUK = false } = {}) {
  const screen = await openScreen(SpecificationPage, {
    edition: 'crm',
    params: { uuid: 's1' },
    providers: [{ provide: PictureService, useValue: { addPictures, savePictureInLibrary: copy } }],
    user: { country_id: inUK ? 224 : 152 },
    rows: [
      rowsOf(Specification, { ...building, type_ids: '[2300001]' }),
      rowsOf(Attachment, photo),
      rowsOf(
        StandardListItem,
        item(224, 'SelectionCountries', 'United Kingdom'),
        ...[typeItem(2300001, 'KIS'), typeItem(2300002, 'NEN'), typeItem(2300003, 'Warranty')],
      ),
    ],
  });
  const check = vi.spyOn(screen.get(SpecificationService), 'checkForRemoteDeletedSpecification');
  const stored = async () => (await screen.read(Specification))[0];
  return { screen, check, stored };
}

test('only what was edited is stored, and goes up', async () => {
  const { screen, check, stored } = await openPage();
  check.mockResolvedValue({} as Specification);
  await screen.fill('Specification Name', 'Harbour II');
  await screen.get(SpecificationService).updateLocal('s1', { visit_notes: 'Dry by now' });
  await screen.tap('Save');
  expect(await stored()).toMatchObject({ name: 'Harbour II', visit_notes: 'Dry by now', type_ids: '[2300001]' });
  expect(screen.toasts).toEqual(['The specification was successfully updated.']);
  expect((await screen.jobs()).map(({ eventParams }) => eventParams?.['uuid'])).toEqual(['s1']);
});

test('"Save" shows that it was tapped while the server is slow to answer', async () => {
  const { screen, check } = await openPage();
  const canSave = () => !screen.element.querySelector<HTMLIonButtonElement>('app-footer-button ion-button')!.disabled;
  const answer = Promise.withResolvers<Specification>();
  check.mockReturnValue(answer.promise);
  await screen.tap('Save');
  expect(canSave()).toBe(false);
  answer.resolve({} as Specification);
  await vi.waitFor(async () => {
    await screen.settle();
    expect(canSave()).toBe(true);
  });
});

test('a specification that was deleted is not brought back', async () => {
  const { screen, check } = await openPage();
  check.mockResolvedValue(null);
  await screen.fill('Specification Name', 'Harbour II');
  await screen.tap('Save');
  expect(screen.toasts).toEqual(['Specification Harbour II (12) has been deleted in CRM']);
  expect([screen.visited, await screen.jobs()]).toEqual([['/specifications'], []]);
});

test('what is typed into one that a colleague has now goes to him, and the page says so', async () => {
  const { screen, check, stored } = await openPage();
  await screen.store(User, { uuid: 'joris', id: 8, fullname: 'Joris Bakker' });
  check.mockResolvedValue({ owner_id: 8 } as Specification);
  await screen.fill('Specification Name', 'Harbour II');
  await screen.tap('Save');
  expect(await stored()).toMatchObject({ name: 'Harbour II' });
  expect(screen.toasts).toEqual(['Saved. Joris Bakker is responsible for this specification now.']);
});

test('one that has left the device keeps the text on its page until the server answers', async () => {
  const { screen, stored } = await openPage();
  await screen.get(SpecificationService).getRepository().delete({ uuid: 's1' });
  const ask = vi.spyOn(screen.get(SpecificationService), 'findOneRemoteP');
  ask.mockRejectedValueOnce(new HttpFailure(NO_ANSWER, '', ''));
  await screen.fill('Specification Name', 'Harbour II');
  await screen.tap('Save');
  expect(screen.toasts).toEqual([expect.stringContaining('has left your device')]);
  expect([screen.visited, screen.field('Specification Name')?.value]).toEqual([[], 'Harbour II']);
  ask.mockResolvedValueOnce({ ...building, is_open: 0, visit_notes: 'Dry by now' });
  await screen.tap('Save');
  expect(await stored()).toMatchObject({ name: 'Harbour II', is_open: 0, visit_notes: 'Dry by now' });
  expect(screen.page.draft()!.record.is_open).toBe(0);
});

test('one that has left the device is read from the server when a page of it is entered', async () => {
  const { screen } = await openPage();
  await screen.get(SpecificationService).getRepository().delete({ uuid: 's1' });
  const ask = vi.spyOn(screen.get(SpecificationService), 'findOneRemoteP');
  ask.mockResolvedValueOnce({ ...building, is_open: 0, visit_notes: 'Dry by now' });
  await screen.enter();
  expect(screen.field('Visit Report Notes')?.value).toBe('Dry by now');
});

test('a new photo takes the place of all old ones at once, unless it cannot be copied', async () => {
  const { screen } = await openPage();
  const live = async () => (await screen.read(Attachment)).filter(row => !row.deleted_at).map(row => row.file_path);
  copy.mockResolvedValueOnce(undefined);
  await screen.tap('Photo of the building');
  expect(await live()).toEqual(['old.jpg']);
  // Two devices have each replaced it without a network.
  await screen.store(Attachment, { ...photo, uuid: 'other', file_path: 'other.jpg' });
  copy.mockResolvedValueOnce({ name: 'new.jpg', nativeURL: '' });
  await screen.tap('Photo of the building');
  expect(await live()).toEqual(['new.jpg']);
});

test.each([
  { inUK: false, types: ['2300001', '2300002', '2300003'] },
  { inUK: true, types: ['2300001'] },
])('types offered, in the United Kingdom: $inUK', async ({ inUK, types }) => {
  const { screen } = await openPage({ inUK });
  expect(screen.page.types().map(({ value }) => value)).toEqual(types);
});
