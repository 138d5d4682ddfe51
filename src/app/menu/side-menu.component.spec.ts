import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { MenuController, NavController } from '@ionic/angular';
import { provideTranslateService } from '@ngx-translate/core';
import { UnsentRecords } from '../../background/unsent-records';
import { UnsavedInput } from '../../ui/unsaved/unsaved-input';
import { AppConductor } from '../app-conductor';
import { LanguageService } from '../language.service';
import { salesForceMenu } from './menu-items';
import { SideMenuComponent } from './side-menu.component';

test('follows the connection and the sync, and leads to the pages', async () => {
  const conductor = {
    authenticatedUser: signal({ fullname: 'Ann Lee', username: 'ann' }),
    hasInternetConnection: signal(true),
    lockSyncButton: signal(false),
    appInfo: signal({ version: '3.4.0' }),
    menuItems: signal(salesForceMenu.slice(0, 1)),
    sync: vi.fn(),
  };
  const navigateRoot = vi.fn();
  const close = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: AppConductor, useValue: conductor },
      { provide: LanguageService, useValue: { appLanguageCode: signal('nl-NL') } },
      { provide: MenuController, useValue: { close } },
      { provide: NavController, useValue: { navigateRoot } },
      { provide: UnsentRecords, useValue: { count: signal(2), total: signal(3) } },
      { provide: UnsavedInput, useValue: {} },
    ],
  });
  const fixture = TestBed.createComponent(SideMenuComponent);
  await fixture.whenStable();
  const element: HTMLElement = fixture.nativeElement;
  const syncButton = () => element.querySelector<HTMLIonButtonElement>('.sync');

  syncButton()!.click();
  expect(syncButton()!.textContent).toContain('3');
  expect(conductor.sync).toHaveBeenCalledWith(true);
  conductor.lockSyncButton.set(true);
  await fixture.whenStable();
  expect(syncButton()!.disabled).toBe(true);
  conductor.hasInternetConnection.set(false);
  await fixture.whenStable();
  expect(syncButton()).toBeNull();

  conductor.menuItems.set(salesForceMenu);
  await fixture.whenStable();
  const entries = element.querySelectorAll<HTMLElement>('ion-item');
  expect(entries).toHaveLength(salesForceMenu.length);
  entries[3].click();
  await vi.waitFor(() =>
    expect(navigateRoot).toHaveBeenCalledWith('/sfa-quenta/agenda', { queryParams: { locale: 'nl-NL' } }),
  );

  // A tap while the menu slides in closes it once it is open.
  await vi.waitFor(() => expect(close).toHaveBeenCalledOnce());
  const menu = Object.assign(document.createElement('ion-menu'), { isOpen: async () => false });
  menu.append(element);
  entries[0].click();
  await vi.waitFor(() => expect(navigateRoot).toHaveBeenCalledTimes(2));
  expect(close).toHaveBeenCalledOnce();
  menu.dispatchEvent(new Event('ionDidOpen'));
  await vi.waitFor(() => expect(close).toHaveBeenCalledTimes(2));
});
