import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { DevicePermissions } from '../device-permissions';

@Injectable()
export class PluginPermissions extends DevicePermissions {
  async requestStorageRead(): Promise<void> {
    if (Capacitor.getPlatform() !== 'android') return;
    const { Filesystem } = await import('@capacitor/filesystem');
    const { publicStorage } = await Filesystem.checkPermissions();
    if (publicStorage !== 'granted') await Filesystem.requestPermissions();
  }
}
