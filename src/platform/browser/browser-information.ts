import { Injectable } from '@angular/core';
import { type DeviceDetails, DeviceInformation } from '../device-information';
import { hasTabletScreen, readDeviceDetails } from '../common/device-details';

@Injectable()
export class BrowserInformation extends DeviceInformation {
  readonly platform = 'web';

  get isTablet(): boolean {
    return hasTabletScreen();
  }

  async ready(): Promise<void> {}

  async appName(): Promise<string> {
    return document.title;
  }

  /** The page states the version, and with it the edition, that a device reads from the installed app. */
  async appVersion(): Promise<string> {
    const version = document.querySelector<HTMLMetaElement>('meta[name="app-version"]')?.content;
    if (!version) throw new Error('The page states no app version');
    return version;
  }

  details(): Promise<DeviceDetails> {
    return readDeviceDetails();
  }
}
