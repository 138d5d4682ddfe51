export abstract class DevicePermissions {
  /** Asks the user only where the permission exists and is not granted yet. */
  abstract requestStorageRead(): Promise<void>;
}
