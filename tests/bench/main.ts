import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { chromium, type Page } from 'playwright-core';
import { loadDemo } from '../../backend/load-demo.ts';
import type { DemoOptions } from '../../backend/demo/types.ts';
import { type RunningBackend, startBackend } from '../../backend/server.ts';
import { findBrowser } from '../../scripts/tools.mjs';
import { measureScreens, threeSlowest } from './screens.ts';

const PASSWORD = 'demo1234';

/** Bytes that travelled until the sign-in screen could be used. */
async function initialKilobytes(page: Page, url: string): Promise<number> {
  const network = await page.context().newCDPSession(page);
  await network.send('Network.enable');
  let bytes = 0;
  network.on('Network.loadingFinished', event => (bytes += event.encodedDataLength));
  await page.goto(url);
  await page.getByPlaceholder('Username').waitFor();
  await network.detach();
  return bytes / 1024;
}

async function openMilliseconds(page: Page, url: string): Promise<number> {
  const times: number[] = [];
  for (let run = 0; run < 5; run++) {
    await page.goto('about:blank');
    const start = performance.now();
    await page.goto(url, { waitUntil: 'commit' });
    // Locators look only now and then; this looks at every frame.
    const isShown = () =>
      !!document.querySelector('app-visit-row')?.checkVisibility({ visibilityProperty: true, opacityProperty: true });
    await page.waitForFunction(isShown, null, { polling: 'raf' });
    times.push(performance.now() - start);
  }
  return times.sort((a, b) => a - b)[2];
}

interface Result {
  rows: number;
  syncSeconds: number;
  bareSeconds: number;
  stall: number;
  list: number;
  search: number;
}

interface BenchPage {
  measure(username: string, password: string): Promise<Result>;
  synchroniseOnce(username: string, password: string): Promise<number>;
  synchroniseTwice(username: string, password: string, between: () => Promise<void>): Promise<number>;
}

async function inBrowser<T>(
  size: DemoOptions['size'],
  work: (page: Page, backend: RunningBackend) => Promise<T>,
  edition: 'sfa' | 'crm' = 'sfa',
): Promise<T> {
  const app = { folder: resolve('www'), version: edition === 'sfa' ? 'sfa-1.0.0' : '1.0.0' };
  const backend = await startBackend({ data: loadDemo(edition, size), app });
  const profile = mkdtempSync(join(tmpdir(), 'bench-'));
  const context = await chromium.launchPersistentContext(profile, {
    executablePath: findBrowser(),
    viewport: { width: 390, height: 844 },
    args: ['--disable-background-networking', '--disable-component-update', '--disable-sync', '--no-first-run'],
  });
  try {
    const page = context.pages()[0] ?? (await context.newPage());
    page.on('pageerror', error => console.error(error.message));
    // The debugger behind this run copies whatever the app logs; on a device nobody listens.
    await page.addInitScript(() => void (console.log = () => undefined));
    return await work(page, backend);
  } finally {
    await context.close();
    await backend.close();
    rmSync(profile, { recursive: true, force: true });
  }
}

async function openBench(page: Page, { url }: RunningBackend): Promise<void> {
  await page.goto(`${url}/bench/index.html`);
  await page.waitForFunction(() => 'measure' in globalThis);
}

const large = await inBrowser('large', async (page, backend) => {
  const initial = await initialKilobytes(page, backend.url);
  await openBench(page, backend);
  const result = await page.evaluate(
    password => (globalThis as unknown as BenchPage).measure('large', password),
    PASSWORD,
  );
  const open = await openMilliseconds(page, backend.url);
  return { ...result, initial, open, screens: await measureScreens(page, 'sfa') };
});

const crmScreens = await inBrowser(
  'large',
  async (page, backend) => {
    await openBench(page, backend);
    await page.evaluate(password => (globalThis as unknown as BenchPage).synchroniseOnce('large', password), PASSWORD);
    await page.goto(backend.url);
    return measureScreens(page, 'crm');
  },
  'crm',
);

/** An adviser with hundreds of buildings. Signing in by hand brings the catalogue too. */
const specifications = await inBrowser(
  'specifications',
  async (page, { url }) => {
    await page.goto(url);
    await page.getByPlaceholder('Username').fill('busy');
    await page.getByPlaceholder('Password').fill(PASSWORD);
    await page.getByRole('button', { name: 'Login', exact: true }).click();
    await page.getByText('Synced').first().waitFor({ timeout: 300_000 });
    await page.goto(url);
    return measureScreens(page, 'specifications');
  },
  'crm',
);
const search = specifications.later.find(([name]) => name === 'Sections, search')!;

/** The first sync of the user with most records over a phone network: every request takes 100 ms more. */
const slowSeconds = await inBrowser('large', async (page, backend) => {
  backend.switches.fault({ path: '/api/*', delay: 100, times: Infinity });
  await openBench(page, backend);
  return page.evaluate(password => (globalThis as unknown as BenchPage).synchroniseOnce('large', password), PASSWORD);
});

/** What an ordinary working day looks like: a representative's first sync, and one after which nothing has changed. */
const representative = await inBrowser('demo', async (page, backend) => {
  let requests = 0;
  const countFromHere = () => void (requests = backend.switches.received('/api/*').length);
  await page.exposeFunction('countFromHere', countFromHere);
  await openBench(page, backend);
  const seconds = await page.evaluate(password => {
    const { synchroniseTwice, countFromHere } = globalThis as unknown as BenchPage & { countFromHere(): Promise<void> };
    return synchroniseTwice('khoa', password, countFromHere);
  }, PASSWORD);
  return { seconds, idleRequests: backend.switches.received('/api/*').length - requests };
});

const slowest = (openings: 'first' | 'later') => ({
  sfa: threeSlowest(large.screens[openings]),
  crm: threeSlowest(crmScreens[openings]),
  specifications: threeSlowest(specifications[openings]),
});
const round = (value: number) => Math.round(value * 10) / 10;
console.log(
  JSON.stringify({
    first_sync_rows_per_s: Math.round(large.rows / large.syncSeconds),
    bulk_rows_per_s: Math.round(large.rows / large.bareSeconds),
    list_ms: round(large.list),
    search_ms: round(large.search),
    open_ms: round(large.open),
    main_thread_stall_ms: round(large.stall),
    initial_kb: round(large.initial),
    slow_sync_s: round(slowSeconds),
    full_sync_s: round(representative.seconds),
    idle_sync_requests: representative.idleRequests,
    section_search_ms: round(search[1]),
    slowest_screens_ms: slowest('later'),
    slowest_first_openings_ms: slowest('first'),
  }),
);
