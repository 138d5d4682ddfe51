import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { type BrowserContext, chromium, type Page } from 'playwright-core';
import { loadDemo } from '../backend/load-demo';
import { type RunningBackend, startBackend } from '../backend/server';
import { findBrowser } from '../scripts/tools.mjs';

export const PHONE = { width: 390, height: 844 };
export const TABLET = { width: 1024, height: 768 };

export interface RunningApp {
  backend: RunningBackend;
  context: BrowserContext;
  page: Page;
  /** What the page reported as errors. */
  errors: string[];
  close(): Promise<void>;
}

/** The built app on its stand-in back ends, in a browser of its own. */
export async function openApp(edition: 'sfa' | 'crm', viewport = PHONE): Promise<RunningApp> {
  const version = edition === 'sfa' ? 'sfa-1.0.0' : '1.0.0';
  const backend = await startBackend({ data: loadDemo(edition, 'demo'), app: { folder: resolve('www'), version } });
  // An ordinary profile: the private one writes to its file system many times slower.
  const profile = mkdtempSync(join(tmpdir(), 'browser-'));
  const context = await chromium.launchPersistentContext(profile, {
    executablePath: findBrowser(),
    viewport,
    locale: 'en-GB',
    args: ['--disable-background-networking', '--disable-component-update', '--disable-sync', '--no-first-run'],
  });
  const errors: string[] = [];
  const page = context.pages()[0] ?? (await context.newPage());
  page.on('pageerror', error => errors.push(error.message));
  await page.goto(backend.url);
  return {
    backend,
    context,
    page,
    errors,
    async close() {
      await context.close();
      await backend.close();
      rmSync(profile, { recursive: true, force: true });
    },
  };
}

export async function signIn(page: Page, username: string, password = 'demo1234'): Promise<void> {
  await page.getByPlaceholder('Username').fill(username);
  await page.getByPlaceholder('Password').fill(password);
  await page.getByRole('button', { name: 'Login', exact: true }).click();
}

/** Screenshots to look at, when SCREENSHOTS names a folder. */
export async function show(page: Page, name: string): Promise<void> {
  const folder = process.env['SCREENSHOTS'];
  if (folder) await page.screenshot({ path: join(folder, `${name}.png`) });
}
