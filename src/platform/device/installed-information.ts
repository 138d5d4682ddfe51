import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { type DeviceDetails, DeviceInformation } from '../device-information';
import { hasTabletScreen, readDeviceDetails } from '../common/device-details';

@Injectable()
export class InstalledInformation extends DeviceInformation {
  readonly platform = Capacitor.getPlatform() as 'ios' | 'android';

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

  private async readApp() {
    const { App } = await import('@capacitor/app');
    return App.getInfo();
  }
}
