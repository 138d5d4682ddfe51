import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { chromium, type Page } from 'playwright-core';
import { loadDemo } from '../../backend/load-demo.ts';
import { startBackend } from '../../backend/server.ts';
import { findBrowser } from '../../scripts/tools.mjs';

const USER = 'large';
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
    await page.locator('ion-menu-button').first().waitFor();
    times.push(performance.now() - start);
  }
  return times.sort((a, b) => a - b)[2];
}

const backend = await startBackend({
  data: loadDemo('sfa', 'large'),
  app: { folder: resolve('www'), version: 'sfa-1.0.0' },
});
const profile = mkdtempSync(join(tmpdir(), 'bench-'));
const context = await chromium.launchPersistentContext(profile, {
  executablePath: findBrowser(),
  viewport: { width: 390, height: 844 },
  args: ['--disable-background-networking', '--disable-component-update', '--disable-sync', '--no-first-run'],
});
try {
  const page = context.pages()[0] ?? (await context.newPage());
  page.on('pageerror', error => console.error(error.message));
  const initial = await initialKilobytes(page, backend.url);
  await page.goto(`${backend.url}/bench/index.html`);
  await page.waitForFunction(() => 'measure' in globalThis);
  const result = await page.evaluate(
    ([user, password]) =>
      (globalThis as unknown as { measure(user: string, password: string): Promise<Record<string, number>> }).measure(
        user!,
        password!,
      ),
    [USER, PASSWORD],
  );
  const { rows, syncSeconds, bareSeconds, list, search, stall, tables } = result as Required<typeof result>;
  console.log(`${rows} rows in ${syncSeconds!.toFixed(1)} s: ${String(tables)}`);
  const open = await openMilliseconds(page, backend.url);
  const round = (value: number) => Math.round(value * 10) / 10;
  console.log(
    JSON.stringify({
      first_sync_rows_per_s: Math.round(rows! / syncSeconds!),
      bulk_rows_per_s: Math.round(rows! / bareSeconds!),
      list_ms: round(list!),
      search_ms: round(search!),
      open_ms: round(open),
      main_thread_stall_ms: round(stall!),
      initial_kb: round(initial),
    }),
  );
} finally {
  await context.close();
  await backend.close();
  rmSync(profile, { recursive: true, force: true });
}
