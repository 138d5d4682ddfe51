import { resolve } from 'node:path';
import type { Page } from 'playwright-core';
import { type RunningApp, signIn, synced } from './app';

/** Signs the adviser in and opens one of his specifications. */
export async function openBuilding(page: Page, username: string, name: string): Promise<void> {
  await signIn(page, username);
  await synced(page);
  await page.locator('ion-menu-button').first().click();
  await page.locator('ion-menu').getByText('Specification Management').click();
  await page.locator('page-specifications').getByText(name).first().click();
}

/** No network, as on a building site. On a device the app's own files are installed. */
export async function goOffline({ page, backend }: RunningApp): Promise<void> {
  await page.route(/\/(assets\/.+|[\w-]+\.(js|css))$/, (route, request) =>
    route.fulfill({ path: resolve('www', request.url().slice(backend.url.length + 1)) }),
  );
  await page.context().setOffline(true);
}

export const openTab = (page: Page, name: string) =>
  page.locator('tabs nav').getByRole('button', { name, exact: true }).click();
