/*
 * Gives the component the menu items open to 'app_default' and checks that just Settings is left
 * as a button, then that tapping it leads to a route starting with /settings.
 */
import { signal } from '@angular/core';
import { openScreen } from '../../testing/screen';
import { AppConductor } from '../app-conductor';
import { crmMenu } from '../menu/menu-items';
import { MenuButtonsComponent } from './menu-buttons.component';

test('all pages of the menu but the home page itself are a tap away', async () => {
  const conductor = { menuItems: signal(crmMenu.filter(({ permissions }) => permissions.includes('app_default'))) };
  const screen = await openScreen(MenuButtonsComponent, {
    providers: [{ provide: AppConductor, useValue: conductor }],
  });
  expect(screen.texts('button')).toEqual(['Settings']);
  await screen.tap('Settings');
  expect(screen.visited).toEqual([expect.stringMatching(/^\/settings/)]);
});
