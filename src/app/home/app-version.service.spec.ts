/*
 * Runs the version check against a stubbed HTTP service to settle which server answers count as an
 * offer and which address is asked for two pairs of edition and environment. The helper turns a
 * string into an answer and an Error into a failed request, and returns the result beside the
 * arguments of the first call.
 */
import { environment } from '../../core/environment';
import { HttpNativeService } from '../../core/http-native.service';
import { AppEnvironment, AppName, DevicePlatform } from '../../services/users/app-state.service';
import { createEngine } from '../../testing/engine';
import { AppVersionService } from './app-version.service';

async function check(body: string | Error, { name = AppName.SFA, env = AppEnvironment.PROD, version = '5.2.0' } = {}) {
  const get = vi.fn(async () => {
    if (body instanceof Error) throw body;
    return { data: body };
  });
  const engine = await createEngine({}, [{ provide: HttpNativeService, useValue: { get } }]);
  const installed = { appInfo: { name, env, version }, deviceInfo: { platform: DevicePlatform.ANDROID } };
  return { found: await engine.get(AppVersionService).checkForNewVersion(installed), asked: get.mock.calls[0] };
}

// The older 5.1.0 is still an offer against the installed 5.2.0: the two are compared for
// difference, not for order. 'sfa-5.2.0' equals 5.2.0 once its prefix is dropped, so it offers
// nothing.
test.each([
  ['newer', '{"version":"sfa-5.3.0"}', '5.3.0'],
  ['older', '{"version":"5.1.0"}', '5.1.0'],
  ['the same', '{"version":"sfa-5.2.0"}', undefined],
  ['without a number', '{"version":""}', undefined],
  ['empty', 'null', undefined],
  ['not JSON', '<html>', undefined],
  ['out of reach', new Error('offline'), undefined],
])('an offer that is %s', async (_, body, latest) => {
  const { found } = await check(body);
  expect(found?.parsedLatestVersion).toBe(latest);
  if (latest) expect(found?.parsedInstalledVersion).toBe('5.2.0');
});

test.each([
  [AppName.SFA, AppEnvironment.PROD, 'sfa/android'],
  [AppName.BRC, AppEnvironment.QA, 'brc/android/qa'],
])('%s in %s has a folder of its own', async (name, env, folder) => {
  // Version 6 differs from the default 5.2.0, so there is a result whose installUrl can be read.
  const { found, asked } = await check('{"version":"6"}', { name, env });
  expect(found?.installUrl).toBe(`${environment.deco.baseUrl}/${folder}`);
  expect(asked).toEqual([`${found?.installUrl}/latest-version.json`, {}, { 'Content-Type': 'application/json' }]);
});
