import { Document, DocumentFolder } from '../../data/entities/tasks';
import { InAppBrowser } from '../../platform/in-app-browser';
import { openScreen, rowsOf } from '../../testing/screen';
import { RetailStandardPage } from './retail-standard.page';

test('documents are found in their folders and open outside the app', async () => {
  const opened: string[] = [];
  const open = async (url: string) => void opened.push(url);
  const document = (uuid: string, name: string, mime: string) => ({
    ...{ uuid, name, mime, folder_id: 1, path: name, document_full_path: name, updated_at: '2024-05-15 14:07:00' },
  });
  const screen = await openScreen(RetailStandardPage, {
    providers: [{ provide: InAppBrowser, useValue: { open, openExternal: open } }],
    rows: [
      rowsOf(DocumentFolder, { uuid: 'f', id: 1, name: 'General' }, { uuid: 'g', id: 2, name: 'Empty' }),
      rowsOf(Document, document('d', 'Shelf Layout.pdf', 'application/pdf'), document('e', 'Prices.xls', 'text/csv')),
    ],
  });
  expect(screen.texts('ion-item')).toEqual([]);
  await screen.tap('General');
  await screen.tap('Empty');
  expect(screen.texts('ion-item')).toEqual([
    'Shelf Layout.pdf 05-15 14:07',
    'Prices.xls 05-15 14:07',
    'No standards found',
  ]);
  await screen.tap('Shelf Layout.pdf');
  await screen.tap('Prices.xls');
  const download = (uuid: string) => expect.stringMatching(new RegExp(`^http.*/api/documents/${uuid}/download$`));
  const viewer = expect.stringMatching(/op\/view\.aspx\?src=http%3A%2F%2F.*%2Fdocuments%2Fe%2Fdownload$/);
  expect(opened).toEqual([download('d'), viewer]);
  await screen.tap('General');
  await screen.fill('Search..', 'ELF la');
  expect(screen.texts('ion-item')).toEqual(['Shelf Layout.pdf 05-15 14:07', 'No standards found']);
  await screen.tap('General');
  await screen.fill('Search..', 'Ladder');
  expect(screen.texts('ion-item')).toEqual(['No standards found', 'No standards found']);
});
