import { inject, Injectable } from '@angular/core';
import { DeviceInformation } from './device-information';
import { LinkOpener } from './link-opener';

type Place = [latitude: number, longitude: number];

const links: Record<DeviceInformation['platform'], (place: string) => string> = {
  android: place => `geo:${place}?q=${place}`,
  ios: place => `https://maps.apple.com/?daddr=${place}`,
  web: place => `https://www.openstreetmap.org/directions?to=${place}`,
};

export const navigationLink = (platform: DeviceInformation['platform'], destination: Place) =>
  links[platform](destination.join(','));

@Injectable()
export class NavigationLauncher {
  private readonly device = inject(DeviceInformation);
  private readonly links = inject(LinkOpener);

  /** Opens the device's navigation app towards this place. */
  navigate(destination: Place): Promise<void> {
    return this.links.open(navigationLink(this.device.platform, destination));
  }
}
