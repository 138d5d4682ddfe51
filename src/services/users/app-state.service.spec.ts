import { environment } from '../../core/environment';
import { USER_KEY } from '../../core/signed-in-user';
import { MemoryStorage } from '../../platform/key-value-storage';
import { Network } from '../../platform/network';
import { DeviceInformation } from '../../platform/device-information';
import { TestDevice, type TestNetwork } from '../../platform/testing';
import { createEngine } from '../../testing/engine';
import { AppName, AppStateService, DevicePlatform, DeviceType, readVersion } from './app-state.service';
import { StateStore } from './state-store';

environment.apploggw.enabled = false;

test.each([
  ['sfa-3.4.0', AppName.SFA, '3.4.0'],
  ['3.4.0', AppName.BRC, '3.4.0'],
  ['3.4.0-sfa', AppName.SFA, '3.4.0-sfa'],
  ['SFA-3.4.0', AppName.BRC, 'SFA-3.4.0'],
])('version number %s runs %s', (number, name, version) => {
  expect(readVersion(number)).toEqual({ name, version });
});

test('app, device and user are known once the platform is ready', async () => {
  const device = Object.assign(new TestDevice('sfa-2.0.1'), { platform: 'ios', isTablet: true });
  const storage = new MemoryStorage();
  await storage.set(USER_KEY, { username: 'ann', permissions: { data: ['read_tasks'] } });
  const engine = await createEngine({ storage }, [{ provide: DeviceInformation, useValue: device }]);
  const appState = engine.get(AppStateService);
  expect(appState.state.appInfo).toBeNull();
  const names: AppName[] = [];
  appState.appInfo$.subscribe(({ name }) => names.push(name));
  await vi.waitFor(() => expect(appState.state.authenticatedUser).toBeDefined());
  await vi.waitFor(() => expect(names).toEqual([AppName.SFA]));
  expect(appState.state.deviceInfo).toEqual({ platform: DevicePlatform.IOS, type: DeviceType.TABLET });
  expect(appState.state.authenticatedUser!.hasPermissions(['read_tasks'])).toBe(true);
});

test('an unreadable version number leaves the CRM edition', async () => {
  const device = Object.assign(new TestDevice(), { appVersion: () => Promise.reject(new Error('no version')) });
  const engine = await createEngine({}, [{ provide: DeviceInformation, useValue: device }]);
  const appState = engine.get(AppStateService);
  await vi.waitFor(() => expect(appState.state.appInfo).toMatchObject({ name: AppName.BRC, version: '' }));
});

test('repeated network events are told once', async () => {
  const engine = await createEngine();
  const network = engine.get(Network) as TestNetwork;
  const values: boolean[] = [];
  engine.get(AppStateService).hasInternetConnection$.subscribe(value => values.push(value));
  for (const online of [false, true, true]) network.online = online;
  expect(values).toEqual([true, false, true]);
});

test('a subscriber that changes the state leaves nobody with the older value', () => {
  const store = new StateStore({ count: 0 });
  const seen: number[] = [];
  store.select(({ count }) => count).subscribe(count => count === 1 && store.setState({ count: 2 }));
  store.select(({ count }) => count).subscribe(count => seen.push(count));
  store.setState({ count: 1 });
  expect(seen).toEqual([0, 2]);
});
