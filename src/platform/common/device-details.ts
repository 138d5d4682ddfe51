import type { DeviceDetails } from '../device-information';

export async function readDeviceDetails(): Promise<DeviceDetails> {
  const { Device } = await import('@capacitor/device');
  const [{ platform, model, osVersion, isVirtual }, { identifier }] = await Promise.all([
    Device.getInfo(),
    Device.getId(),
  ]);
  return { platform, model, uuid: identifier, osVersion, isVirtual };
}

/** The shorter side, so that turning the device changes nothing. */
export const hasTabletScreen = () => Math.min(screen.width, screen.height) >= 600;
