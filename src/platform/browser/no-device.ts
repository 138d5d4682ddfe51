import { Injectable } from '@angular/core';
import { DevicePermissions } from '../device-permissions';
import { SystemBars } from '../system-bars';

@Injectable()
export class NoSystemBars extends SystemBars {
  async styleStatusBar(): Promise<void> {}
  async showSplash(): Promise<void> {}
  async hideSplash(): Promise<void> {}
}

@Injectable()
export class NoPermissions extends DevicePermissions {
  async requestStorageRead(): Promise<void> {}
}
