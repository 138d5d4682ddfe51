export abstract class NavigationLauncher {
  /** Opens the device's navigation app towards this place. */
  abstract navigate(destination: [latitude: number, longitude: number]): Promise<void>;
}
