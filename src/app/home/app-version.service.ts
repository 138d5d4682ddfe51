/*
 * Reads a small JSON file from the install folder of the running edition, platform and
 * environment, and compares its version with the installed one. A difference yields both numbers
 * along with the folder's address, where the caller can send the user; equality or failure yields
 * null.
 */
import { Injectable, inject } from '@angular/core';
import { environment } from '../../core/environment';
import { HttpNativeService } from '../../core/http-native.service';
import {
  AppEnvironment,
  type AppInfo,
  AppName,
  type DeviceInfo,
  readVersion,
} from '../../services/users/app-state.service';

export interface NewVersionInfo {
  installUrl: string;
  parsedLatestVersion: string;
  parsedInstalledVersion: string;
}

interface Installed {
  appInfo: AppInfo;
  deviceInfo: Pick<DeviceInfo, 'platform'>;
}

/** Asks the server that hands out the app whether it offers another version. */
@Injectable({ providedIn: 'root' })
export class AppVersionService {
  private readonly httpNative = inject(HttpNativeService);

  /** Never rejects: an answer that cannot be had or read offers nothing. */
  async checkForNewVersion({ appInfo, deviceInfo }: Installed): Promise<NewVersionInfo | null> {
    const installUrl = folderOf({ appInfo, deviceInfo });
    try {
      const headers = { 'Content-Type': 'application/json' };
      const { data } = await this.httpNative.get(`${installUrl}/latest-version.json`, {}, headers);
      // The body is text: 'null' parses and falls through the optional chain, while an HTML page
      // throws and lands in the catch.
      const offered: unknown = JSON.parse(data)?.version;
      if (!offered || typeof offered !== 'string') return null;
      const parsedLatestVersion = readVersion(offered).version;
      const parsedInstalledVersion = readVersion(appInfo.version).version;
      // A server that goes back to 5.1.0 offers that to an installed 5.2.0 as well. Both sides
      // pass through readVersion first, which makes 'sfa-5.2.0' and '5.2.0' equal.
      return parsedLatestVersion === parsedInstalledVersion
        ? null
        : { installUrl, parsedLatestVersion, parsedInstalledVersion };
    } catch {
      return null;
    }
  }
}

/**
 * Names other than SFA share 'brc', and environments other than QA share the folder without a
 * suffix. BRC on Android in QA gives brc/android/qa under the base address.
 */
function folderOf({ appInfo, deviceInfo }: Installed): string {
  const edition = appInfo.name === AppName.SFA ? 'sfa' : 'brc';
  const folder = `${environment.deco.baseUrl}/${edition}/${deviceInfo.platform.toLowerCase()}`;
  return appInfo.env === AppEnvironment.QA ? `${folder}/qa` : folder;
}
