import { type EnvironmentProviders, makeEnvironmentProviders, type Provider } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { BrowserFiles } from './browser/browser-files';
import { BrowserInformation } from './browser/browser-information';
import { BrowserLinks } from './browser/browser-links';
import { BrowserNetwork } from './browser/browser-network';
import { BrowserCamera, BrowserPicturePicker } from './browser/browser-pictures';
import { BrowserPosition } from './browser/browser-position';
import { FetchFileTransfer } from './browser/fetch-file-transfer';
import { NoPermissions, NoSystemBars } from './browser/no-device';
import { PopupBrowser } from './browser/popup-browser';
import { BrowserStorage } from './browser-storage';
import { AndroidCamera } from './device/android-camera';
import { DeviceHttpClient } from './device/device-http-client';
import { DeviceNetwork } from './device/device-network';
import { DeviceStorage } from './device/device-storage';
import { DeviceSystemBars } from './device/device-system-bars';
import { InstalledInformation } from './device/installed-information';
import { LauncherLinks } from './device/launcher-links';
import { PluginFileTransfer } from './device/plugin-file-transfer';
import { PluginFiles } from './device/plugin-files';
import { PluginPermissions } from './device/plugin-permissions';
import { PluginPosition } from './device/plugin-position';
import { PluginCamera, PluginPicturePicker } from './device/plugin-pictures';
import { WebViewBrowser } from './device/web-view-browser';
import { DeviceCamera } from './device-camera';
import { DeviceFiles } from './device-files';
import { DeviceInformation } from './device-information';
import { DevicePermissions } from './device-permissions';
import { DevicePosition } from './device-position';
import { EmailComposer } from './email-composer';
import { FileTransfer } from './file-transfer';
import { FetchHttpClient, NativeHttpClient } from './http-client';
import { InAppBrowser } from './in-app-browser';
import { KeepAwake } from './keep-awake';
import { KeyValueStorage } from './key-value-storage';
import { KeyboardControl } from './keyboard-control';
import { LinkOpener } from './link-opener';
import { NavigationLauncher } from './navigation-launcher';
import { Network } from './network';
import { PhoneDialler } from './phone-dialler';
import { PicturePicker } from './picture-picker';
import { ScreenOrientation } from './screen-orientation';
import { PluginKeepAwake } from './common/plugin-keep-awake';
import { BrowserSqlStore } from './sqlite/browser-sql-store';
import { DeviceSqlStore } from './sqlite/device-sql-store';
import { SqlStore } from './sqlite/sql-store';
import { SystemBars } from './system-bars';

const everywhere: Provider[] = [
  { provide: KeepAwake, useClass: PluginKeepAwake },
  ScreenOrientation,
  KeyboardControl,
  PhoneDialler,
  EmailComposer,
  NavigationLauncher,
];

const device: Provider[] = [
  { provide: KeyValueStorage, useClass: DeviceStorage },
  { provide: Network, useClass: DeviceNetwork },
  { provide: NativeHttpClient, useClass: DeviceHttpClient },
  { provide: SqlStore, useClass: DeviceSqlStore },
  { provide: DeviceInformation, useClass: InstalledInformation },
  { provide: DevicePermissions, useClass: PluginPermissions },
  { provide: DevicePosition, useClass: PluginPosition },
  { provide: SystemBars, useClass: DeviceSystemBars },
  { provide: LinkOpener, useClass: LauncherLinks },
  { provide: InAppBrowser, useClass: WebViewBrowser },
  { provide: DeviceFiles, useClass: PluginFiles },
  { provide: FileTransfer, useClass: PluginFileTransfer },
  { provide: DeviceCamera, useClass: Capacitor.getPlatform() === 'android' ? AndroidCamera : PluginCamera },
  { provide: PicturePicker, useClass: PluginPicturePicker },
];

const browser: Provider[] = [
  { provide: KeyValueStorage, useClass: BrowserStorage },
  { provide: Network, useClass: BrowserNetwork },
  { provide: NativeHttpClient, useClass: FetchHttpClient },
  { provide: SqlStore, useClass: BrowserSqlStore },
  { provide: DeviceInformation, useClass: BrowserInformation },
  { provide: DevicePermissions, useClass: NoPermissions },
  { provide: DevicePosition, useClass: BrowserPosition },
  { provide: SystemBars, useClass: NoSystemBars },
  { provide: LinkOpener, useClass: BrowserLinks },
  { provide: InAppBrowser, useClass: PopupBrowser },
  { provide: DeviceFiles, useClass: BrowserFiles },
  { provide: FileTransfer, useClass: FetchFileTransfer },
  { provide: DeviceCamera, useClass: BrowserCamera },
  { provide: PicturePicker, useClass: BrowserPicturePicker },
];

export function providePlatform(): EnvironmentProviders {
  return makeEnvironmentProviders([...everywhere, ...(Capacitor.isNativePlatform() ? device : browser)]);
}
