import { Injectable, inject } from '@angular/core';
import { filter, type Observable } from 'rxjs';
import { environment } from '../../core/environment';
import { LoggerService } from '../../core/logger.service';
import { serializeError } from '../../core/serialize-error';
import type { User } from '../../data/entities/accounts';
import { DeviceInformation } from '../../platform/device-information';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { Network } from '../../platform/network';
import { StateStore } from './state-store';
import { readStoredUser } from './stored-user';

/** The edition; its text is also its display name. */
export enum AppName {
  SFA = 'Tarvik SFA',
  BRC = 'Brisco',
}

export enum DevicePlatform {
  IOS = 'ios',
  ANDROID = 'android',
}

export enum DeviceType {
  PHONE = 'phone',
  TABLET = 'tablet',
}

export enum AppEnvironment {
  QA = 'qa',
  PROD = 'prod',
}

export interface AppInfo {
  name: AppName;
  version: string;
  env: AppEnvironment;
}

export interface DeviceInfo {
  platform: DevicePlatform;
  type: DeviceType;
}

export interface AppState {
  hasInternetConnection: boolean;
  appInfo: AppInfo | null;
  deviceInfo?: DeviceInfo;
  authenticatedUser?: User | null;
}

/** One build serves both editions; its version number says which one runs. */
export const readVersion = (version: string): Pick<AppInfo, 'name' | 'version'> => ({
  name: version.includes('sfa') ? AppName.SFA : AppName.BRC,
  version: version.replace('sfa-', ''),
});

@Injectable({ providedIn: 'root' })
export class AppStateService {
  private readonly storage = inject(KeyValueStorage);
  private readonly device = inject(DeviceInformation);
  private readonly network = inject(Network);
  private readonly logger = inject(LoggerService);
  private readonly store = new StateStore<AppState>({
    hasInternetConnection: this.network.online,
    appInfo: null,
  });

  readonly appState$: Observable<AppState> = this.store.select(state => state);
  readonly appInfo$: Observable<AppInfo> = this.store
    .select(({ appInfo }) => appInfo)
    .pipe(filter(appInfo => appInfo !== null));
  readonly hasInternetConnection$: Observable<boolean> = this.store.select(state => state.hasInternetConnection);

  constructor() {
    void this.setAuthenticatedUser();
    void this.setAppAndDeviceInfo();
    this.setNetworkConnectionInfo();
  }

  get state(): AppState {
    return this.store.state;
  }

  async setAuthenticatedUser(): Promise<void> {
    this.store.setState({ authenticatedUser: await readStoredUser(this.storage) });
  }

  async setAppAndDeviceInfo(): Promise<void> {
    await this.device.ready();
    const env = environment.environment === 'prod' ? AppEnvironment.PROD : AppEnvironment.QA;
    const appInfo = { ...readVersion(await this.readVersionNumber()), env };
    const deviceInfo = {
      platform: this.device.platform === 'ios' ? DevicePlatform.IOS : DevicePlatform.ANDROID,
      type: this.device.isTablet ? DeviceType.TABLET : DeviceType.PHONE,
    };
    this.store.setState({ deviceInfo, appInfo });
  }

  setNetworkConnectionInfo(): void {
    this.network.changes.subscribe(connected => {
      void this.logger.info(
        connected ? 'Internet connection reestablished.' : 'No internet connection. You were disconnected.',
      );
      this.store.setState({ hasInternetConnection: connected });
    });
  }

  /** Without a version number the app still has to run as some edition, else nobody could sign in. */
  private async readVersionNumber(): Promise<string> {
    try {
      return await this.device.appVersion();
    } catch (error) {
      void this.logger.error({ section: 'app-state', error: serializeError(error) }, 'App version cannot be read.');
      return '';
    }
  }
}
