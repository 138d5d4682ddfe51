import { Injectable } from '@angular/core';
import { LinkOpener } from '../link-opener';

@Injectable()
export class LauncherLinks extends LinkOpener {
  async open(url: string): Promise<void> {
    const { AppLauncher } = await import('@capacitor/app-launcher');
    const { completed } = await AppLauncher.openUrl({ url });
    if (!completed) throw new Error('No app on this device opens such an address');
  }
}
