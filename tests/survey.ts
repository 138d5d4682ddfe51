import type { Locator, Page } from 'playwright-core';
import { picture } from '../backend/demo/png';
import { shown } from './app';

const PHOTO = {
  name: 'shelf.png',
  mimeType: 'image/png',
  buffer: Buffer.from(picture([200, 120, 60], [90, 160, 200], 0.4)),
};

export const question = (page: Page, text: string) => shown(page).locator('app-survey-question', { hasText: text });

/** Presses what opens the camera or the library, and gives it pictures. */
export async function photograph(page: Page, opener: Locator, count = 1): Promise<void> {
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), opener.click()]);
  await chooser.setFiles(Array(count).fill(PHOTO));
}

async function pick(page: Page, text: string, choice: string | RegExp): Promise<void> {
  await question(page, text).locator('app-pick-field ion-item, .currency').click();
  const option = page.locator('ion-modal ion-item').filter({ hasText: choice }).first();
  await option.click();
  await page.locator('ion-modal').waitFor({ state: 'detached' });
}

/** All questions of the demo data's store survey but that for pictures and the last. */
export async function fillIn(page: Page): Promise<void> {
  const field = (text: string) => question(page, text).getByRole('textbox');
  await field('facings').fill('12');
  await field('share of the paint shelf').fill('35');
  await question(page, 'price tags').locator('ion-select').click();
  await page.locator('ion-select-popover').getByText('Yes', { exact: true }).click();
  await pick(page, 'sells best', /./);
  await question(page, 'does the store miss').getByRole('checkbox', { name: 'Putty' }).click();
  await question(page, 'does the store miss').getByRole('checkbox', { name: 'Wood care' }).click();
  await pick(page, '5 L can', 'EUR');
  await field('5 L can').fill('34.50');
  await pick(page, 'tinting machine', '4 to 8 years');
  await field('people work').fill('4');
  await question(page, 'satisfied').getByRole('radio', { name: 'Mostly' }).click();
  await question(page, 'last training').locator('app-pick-field ion-item').click();
  const wheels = page.locator('ion-popover:not(.overlay-hidden)');
  await wheels.getByRole('button', { name: 'OK' }).click();
  await wheels.waitFor({ state: 'detached' });
  await field('competitor').fill('Coloria');
}
