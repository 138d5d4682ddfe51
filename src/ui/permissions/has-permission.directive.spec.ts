import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { User } from '../../data/entities/accounts';
import { CurrentUser } from '../../services/users/current-user';
import { HasPermissionDirective } from './has-permission.directive';

@Component({
  imports: [HasPermissionDirective],
  template: ` <p *hasPermission="keys(); op: op(); hideForCountry: countries(); hideForRole: roles()">secret</p> `,
})
class Screen {
  keys = signal<string[]>([]);
  op = signal<'AND' | 'OR'>('AND');
  countries = signal<string[]>([]);
  roles = signal<string[]>([]);
}

const user = Object.assign(new User(), {
  country_id: 152,
  permissions: { data: ['read_tasks'] },
  roles: { data: ['SELLER'] },
});

async function show(inputs: { keys: string[]; op?: 'OR'; countries?: string[]; roles?: string[] }) {
  TestBed.configureTestingModule({ providers: [{ provide: CurrentUser, useValue: { user: signal(user) } }] });
  const fixture = TestBed.createComponent(Screen);
  for (const [name, value] of Object.entries(inputs)) fixture.componentInstance[name as 'keys'].set(value as string[]);
  await fixture.whenStable();
  return fixture;
}

it.each([
  [{ keys: [] }, false],
  [{ keys: ['app_default'] }, true],
  [{ keys: ['read_tasks', 'read_cases'] }, false],
  [{ keys: ['read_cases', 'read_tasks'], op: 'OR' as const }, true],
  [{ keys: ['app_default'], countries: ['NL'] }, false],
  [{ keys: ['app_default'], countries: ['DE', 'BE'] }, true],
  [{ keys: ['read_tasks'], roles: ['SELLER'] }, false],
])('%j shows its content: %s', async (inputs, isShown) => {
  const { nativeElement } = await show(inputs);
  expect(nativeElement.textContent.includes('secret')).toBe(isShown);
});

it('keeps the same content while it stays allowed', async () => {
  const fixture = await show({ keys: ['read_tasks'] });
  const content = fixture.nativeElement.querySelector('p');
  fixture.componentInstance.keys.set(['read_tasks']);
  await fixture.whenStable();
  expect(fixture.nativeElement.querySelector('p')).toBe(content);
  fixture.componentInstance.keys.set(['read_cases']);
  await fixture.whenStable();
  expect(fixture.nativeElement.querySelector('p')).toBeNull();
});
