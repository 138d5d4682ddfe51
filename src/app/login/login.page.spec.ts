import { TestBed } from '@angular/core/testing';
import { MenuController } from '@ionic/angular';
import { provideTranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { Feedback } from '../../core/feedback';
import { SystemBars } from '../../platform/system-bars';
import { AppStateService } from '../../services/users/app-state.service';
import { UtilityService } from '../../ui/feedback/utility.service';
import { AppStarter } from '../app-starter';
import { LoginPage } from './login.page';
import { SignInService } from './sign-in.service';

test('signs in once, and says what a form that is not complete lacks', async () => {
  const login = vi.fn(() => new Promise<void>(resolve => setTimeout(resolve, 50)));
  const presentI18nToast = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: MenuController, useValue: { enable: async () => undefined } },
      { provide: SystemBars, useValue: {} },
      { provide: AppStarter, useValue: { start: async () => undefined } },
      { provide: Feedback, useValue: {} },
      { provide: UtilityService, useValue: { presentI18nToast } },
      { provide: AppStateService, useValue: { appInfo$: of({ name: 'Brisco', version: '3.4.0', env: 'qa' }) } },
      { provide: SignInService, useValue: { login } },
    ],
  });
  const fixture = TestBed.createComponent(LoginPage);
  await fixture.whenStable();
  const element: HTMLElement = fixture.nativeElement;
  const [username, password] = element.querySelectorAll('ion-input');
  const button = element.querySelector<HTMLIonButtonElement>('ion-button[type=submit]')!;
  const type = async (input: HTMLIonInputElement, value: string) => {
    input.value = value;
    input.dispatchEvent(new CustomEvent('ionInput', { detail: { value }, bubbles: true }));
    await fixture.whenStable();
  };

  await type(username, 'ann');
  await type(password, '12345');
  password.scrollIntoView = vi.fn();
  button.click();
  expect(presentI18nToast).toHaveBeenCalledWith('common.completeMarked', 'warning', false);
  expect([...element.querySelectorAll('[data-missing]')]).toEqual([password]);
  await type(password, '123456');
  expect(element.querySelector('[data-missing]')).toBeNull();
  for (let tap = 0; tap < 2; tap++) element.querySelector('form')!.dispatchEvent(new Event('submit'));
  await vi.waitFor(() => expect(login).toHaveBeenCalledWith('ann', '123456'));
  await new Promise(resolve => setTimeout(resolve, 20));
  expect(login).toHaveBeenCalledOnce();
  expect(element.textContent).toContain('3.4.0 (qa)');
});
