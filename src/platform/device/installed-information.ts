import { Injectable } from '@angular/core';
import type { AppInfo } from '@capacitor/app';
import { Capacitor } from '@capacitor/core';
import { type DeviceDetails, DeviceInformation } from '../device-information';
import { hasTabletScreen, readDeviceDetails } from '../common/device-details';

@Injectable()
export class InstalledInformation extends DeviceInformation {
  readonly platform = Capacitor.getPlatform() as 'ios' | 'android';
  private app?: Promise<AppInfo>;

  get isTablet(): boolean {
    return hasTabletScreen();
  }

  /** The plugins can be called as soon as the page runs. */
  async ready(): Promise<void> {}

  async appName(): Promise<string> {
    return (await this.readApp()).name;
  }

  async appVersion(): Promise<string> {
    return (await this.readApp()).version;
  }

  details(): Promise<DeviceDetails> {
    return readDeviceDetails();
  }

  /** Every entry of the log names the app, which stays the same as long as it runs. */
  private readApp(): Promise<AppInfo> {
    return (this.app ??= import('@capacitor/app').then(({ App }) => App.getInfo()));
  }
}
