import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { basename, join, resolve } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { type BrowserContext, chromium, type Geolocation, type Locator, type Page } from 'playwright-core';
import { loadDemo } from '../backend/load-demo';
import { type RunningBackend, startBackend } from '../backend/server';
import { findBrowser } from '../scripts/tools.mjs';

export const PHONE = { width: 390, height: 844 };
export const TABLET = { width: 1024, height: 768 };

/** An app in a browser of its own. */
export interface Device {
  context: BrowserContext;
  page: Page;
  /** What the page reported as errors. */
  errors: string[];
  close(): Promise<void>;
}

export interface RunningApp extends Device {
  backend: RunningBackend;
}

/** The built app on its stand-in back ends. Closing it ends them too, so further devices close before. */
export async function openApp(edition: 'sfa' | 'crm', viewport = PHONE, position?: Geolocation): Promise<RunningApp> {
  const version = edition === 'sfa' ? 'sfa-1.0.0' : '1.0.0';
  const backend = await startBackend({ data: loadDemo(edition, 'demo'), app: { folder: resolve('www'), version } });
  const device = await openDevice(backend, viewport, position);
  return {
    ...device,
    backend,
    async close() {
      await device.close();
      await backend.close();
    },
  };
}

/** One more device on running back ends. */
export async function openDevice(backend: RunningBackend, viewport = PHONE, position?: Geolocation): Promise<Device> {
  // An ordinary profile: the private one writes to its file system many times slower.
  const profile = mkdtempSync(join(tmpdir(), 'browser-'));
  const context = await chromium.launchPersistentContext(profile, {
    executablePath: findBrowser(),
    viewport,
    locale: 'en-GB',
    timezoneId: 'UTC',
    ...(position ? { geolocation: position, permissions: ['geolocation'] } : {}),
    args: ['--disable-background-networking', '--disable-component-update', '--disable-sync', '--no-first-run'],
  });
  context.setDefaultTimeout(30_000);
  const errors: string[] = [];
  const page = context.pages()[0] ?? (await context.newPage());
  page.on('pageerror', error => errors.push(error.message));
  await page.goto(backend.url);
  return {
    context,
    page,
    errors,
    async close() {
      await context.close();
      rmSync(profile, { recursive: true, force: true });
    },
  };
}

export async function signIn(page: Page, username: string, password = 'demo1234'): Promise<void> {
  await page.getByPlaceholder('Username').fill(username);
  await page.getByPlaceholder('Password').fill(password);
  await page.getByRole('button', { name: 'Login', exact: true }).click();
}

/** The page in front; those below it stay in the document. */
export const shown = (page: Page) => page.locator('ion-router-outlet > .ion-page:not(.ion-page-hidden)');
export const button = (page: Page, name: string) => shown(page).getByRole('button', { name });
export const told = (page: Page, text: string) => page.locator('ion-toast', { hasText: text }).first().waitFor();

/** Opens a dialog and waits until it has moved in: before, a tap inside opens no further one. */
export async function openDialog(page: Page, open: () => Promise<void>): Promise<void> {
  const isOpen = page.evaluate(
    () => new Promise<void>(done => addEventListener('ionModalDidPresent', () => done(), { once: true })),
  );
  await Promise.all([isOpen, open()]);
}

/** A button that closes its dialog. */
export async function press(dialog: Locator, name: string): Promise<void> {
  await dialog.getByRole('button', { name, exact: true }).click();
  await dialog.waitFor({ state: 'detached' });
}

export const menuItem = (page: Page, name: string) => page.locator('ion-menu ion-item', { hasText: name });

export async function openFromMenu(page: Page, name: string): Promise<void> {
  // A sync leaves it open.
  if (!(await menuItem(page, name).isVisible())) await shown(page).locator('ion-menu-button').last().click();
  await menuItem(page, name).click();
}

/** Takes the day or time that a field's wheels offer, or another day ("YYYY-MM-DD"). */
export async function confirmWheels(page: Page, form: Locator, field: string, day?: string): Promise<void> {
  await form.locator('app-pick-field', { hasText: field }).click();
  const wheels = page.locator('ion-popover', { has: page.locator('ion-datetime') });
  if (day) {
    await wheels.locator('ion-datetime').evaluate((element, value) => {
      Object.assign(element, { value });
      element.dispatchEvent(new CustomEvent('ionChange', { detail: { value } }));
    }, day);
  }
  await press(wheels, 'OK');
}

/** Until a sync has ended, the long first one too: other files run at the same time. */
export const synced = (page: Page) => shown(page).getByText('Synced').first().waitFor({ timeout: 180_000 });

/** A full sync from the menu, to its end. */
export async function synchronise(page: Page): Promise<void> {
  await shown(page).locator('ion-menu-button').click();
  await page.getByRole('button', { name: 'Full Sync' }).click();
  await shown(page).getByText('Syncing').first().waitFor();
  await synced(page);
}

/** Screenshots to look at, when SCREENSHOTS names a folder. */
export async function show(page: Page, name: string): Promise<void> {
  const folder = process.env['SCREENSHOTS'];
  if (folder) await page.screenshot({ path: join(folder, `${name}.png`) });
}

/** Until the device keeps a text, while the app goes on. */
export async function stored(page: Page, text: string): Promise<void> {
  const isStored = () =>
    page.evaluate(async wanted => {
      const visit = async (folder: FileSystemDirectoryHandle): Promise<boolean> => {
        for await (const entry of folder.values()) {
          if (entry instanceof FileSystemDirectoryHandle) {
            if (await visit(entry)) return true;
          } else if ((await (await (entry as FileSystemFileHandle).getFile()).text()).includes(wanted)) return true;
        }
        return false;
      };
      return visit(await navigator.storage.getDirectory());
    }, text);
  await expect.poll(() => isStored().catch(() => false)).toBe(true);
  // The step that writes it may still have to end.
  await page.waitForTimeout(1000);
}

/** The bytes before the content of a file in the pool: its name, then what the pool needs. */
const POOL_HEADER = 4096;

/** Closes the app and opens a copy of the user's database as it lies on the device. */
export async function readDatabase({ page, backend }: RunningApp, username: string): Promise<DatabaseSync> {
  await page.goto(`${backend.url}/assets/logo.svg`);
  const files = await page.evaluate(async header => {
    const found: [name: string, content: string][] = [];
    const visit = async (folder: FileSystemDirectoryHandle): Promise<void> => {
      for await (const entry of folder.values()) {
        if (entry instanceof FileSystemDirectoryHandle) {
          await visit(entry);
          continue;
        }
        const bytes = new Uint8Array(await (await (entry as FileSystemFileHandle).getFile()).arrayBuffer());
        const name = new TextDecoder().decode(bytes.slice(0, 512)).split('\0')[0]!;
        const blob = new Blob([bytes.slice(header)]);
        const url = await new Promise<string>(resolve => {
          const reader = new FileReader();
          reader.onload = () => resolve(reader.result as string);
          reader.readAsDataURL(blob);
        });
        if (name) found.push([name, url.slice(url.indexOf(',') + 1)]);
      }
    };
    await visit(await navigator.storage.getDirectory());
    return found;
  }, POOL_HEADER);
  const folder = mkdtempSync(join(tmpdir(), 'database-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  for (const [name, content] of files) writeFileSync(join(folder, basename(name)), Buffer.from(content, 'base64'));
  return new DatabaseSync(join(folder, `kestrix.${username}.sqlite`));
}
