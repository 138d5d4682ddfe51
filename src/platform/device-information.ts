export interface DeviceDetails {
  platform: string;
  model: string;
  uuid: string;
  osVersion: string;
  isVirtual: boolean;
}

export abstract class DeviceInformation {
  /** Resolves once the device's facilities can be used. */
  abstract ready(): Promise<void>;
  abstract readonly platform: 'ios' | 'android' | 'web';
  abstract readonly isTablet: boolean;
  abstract appName(): Promise<string>;
  abstract appVersion(): Promise<string>;
  abstract details(): Promise<DeviceDetails>;
}
