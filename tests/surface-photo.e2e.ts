import type { Page } from 'playwright-core';
import { openApp, type RunningApp, show, shown, signIn, synced, TABLET, told } from './app';

const SURFACE_PHOTO = 220042;
const [WIDTH, HEIGHT] = [4000, 3000];
const UPRIGHT = { width: TABLET.height, height: TABLET.width };
/** Half of a new rectangle of 300 by 240 points on the screen, in pixels of the photo. */
const HALF = [300, 240].map(points => (points * WIDTH) / UPRIGHT.width / 2);
type Point = [x: number, y: number];

let app: RunningApp;
afterEach(async () => {
  await show(app.page, 'photo-end');
  await app.close();
});

/** One finger that is put down, moved and lifted. */
async function drag(page: Page, from: Point, to: Point): Promise<void> {
  const device = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: Point[]) =>
    device.send('Input.dispatchTouchEvent', { type, touchPoints: points.map(([x, y]) => ({ x, y })) });
  await touch('touchStart', from);
  for (const part of [0.3, 0.6, 1]) {
    await touch('touchMove', [from[0] + (to[0] - from[0]) * part, from[1] + (to[1] - from[1]) * part]);
  }
  await touch('touchEnd');
  await device.detach();
}

const tool = (page: Page, name: string) => page.locator('app-photo-editor').getByRole('button', { name, exact: true });

/** A point of the photo, which shows as large as its area allows, in the middle. */
async function place(page: Page, right: number, down: number): Promise<Point> {
  const { x, y, width, height } = (await page.locator('app-photo-editor .area').boundingBox())!;
  const scale = Math.min(width / WIDTH, height / HEIGHT);
  return [x + width / 2 + (right - WIDTH / 2) * scale, y + height / 2 + (down - HEIGHT / 2) * scale];
}

/** As large as the pictures of a good camera. */
const largePicture = (page: Page) =>
  page.evaluate(
    ([width, height]) => {
      const canvas = Object.assign(document.createElement('canvas'), { width, height });
      const context = canvas.getContext('2d')!;
      context.fillStyle = 'silver';
      context.fillRect(0, 0, width!, height!);
      return canvas.toDataURL('image/jpeg').split(',')[1]!;
    },
    [WIDTH, HEIGHT],
  );

/** The size of a picture, and where a row of it is red for the first and the last time. */
const readRow = (page: Page, content: string | Uint8Array, row: number) =>
  page.evaluate(
    async ([base64, row]) => {
      const image = await createImageBitmap(await (await fetch(`data:image/jpeg;base64,${base64}`)).blob());
      const { width, height } = image;
      const context = Object.assign(document.createElement('canvas'), { width, height }).getContext('2d')!;
      context.drawImage(image, 0, 0);
      const { data } = context.getImageData(0, row, width, 1);
      const red = Array.from({ length: width }, (_, x) => x).filter(x => data[x * 4]! - data[x * 4 + 1]! > 150);
      return { width, height, from: red[0], to: red.at(-1) };
    },
    [Buffer.from(content).toString('base64'), row] as const,
  );

test('a drawing stays on its place of the photo when the device is turned, and arrives in full size', async () => {
  app = await openApp('crm', UPRIGHT);
  const { backend, page } = app;
  const { store } = backend;
  const photo = store.rows('attachments').find(({ type_id }) => type_id === SURFACE_PHOTO)!;
  store.setFile(photo.uuid, { mime: 'image/jpeg', content: Buffer.from(await largePicture(page), 'base64') });
  const surface = store.get('specification-surfaces', String(photo['entity_uuid']))!;
  const part = store.get('specification-building-parts', String(surface['specification_building_part_uuid']))!;
  const building = store.rows('specifications').find(({ id }) => id === part['specification_id'])!;
  const adviser = store.rows('users').find(({ id }) => id === building['owner_id'])!;
  await signIn(page, String(adviser['username']));
  await synced(page);
  await page.goto(`${backend.url}/specifications/detail/${building.uuid}/surfaces/${surface.uuid}/photos`);
  await shown(page).locator('figure img').first().click();

  await tool(page, 'Outline color').click();
  await tool(page, 'Red').click();
  await tool(page, 'Shapes').click();
  await tool(page, 'Rectangle').click();
  await show(page, 'photo-drawn');
  await drag(page, await place(page, 2000, 1500), await place(page, 1200, 1050));
  await show(page, 'photo-moved');
  await page.setViewportSize(TABLET);
  await show(page, 'photo-turned');
  await drag(page, await place(page, 1200 + HALF[0], 1050 + HALF[1]), await place(page, 2700, 2400));
  await show(page, 'photo-resized');
  // As a keyboard does with large text on a phone that lies on its side.
  await page.setViewportSize({ ...TABLET, height: 120 });
  await page.locator('app-photo-editor .area').waitFor({ state: 'hidden' });
  await tool(page, 'Save').click();
  await told(page, 'Image was successfully saved.');

  const sent = () =>
    store.rows('attachments').find(row => row['entity_uuid'] === surface.uuid && row.uuid !== photo.uuid);
  await expect.poll(sent).toBeTruthy();
  await expect.poll(() => store.get('attachments', photo.uuid)?.deleted_at).toBeTruthy();
  const { width, height, from, to } = await readRow(page, store.file(sent()!.uuid)!.content, 1050);
  expect([width, height]).toEqual([WIDTH, HEIGHT]);
  expect(from).toBeCloseTo(1200 - HALF[0], -2);
  expect(to).toBeCloseTo(2700, -2);
});
