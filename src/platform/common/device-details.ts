import type { DeviceDetails } from '../device-information';

let details: Promise<DeviceDetails> | undefined;

/** Every entry of the log names them; they stay the same as long as the app runs. */
export const readDeviceDetails = (): Promise<DeviceDetails> => (details ??= askDevice());

async function askDevice(): Promise<DeviceDetails> {
  const { Device } = await import('@capacitor/device');
  const [{ platform, model, osVersion, isVirtual }, { identifier }] = await Promise.all([
    Device.getInfo(),
    Device.getId(),
  ]);
  return { platform, model, uuid: identifier, osVersion, isVirtual };
}

/** The shorter side, so that turning the device changes nothing. */
export const hasTabletScreen = () => Math.min(screen.width, screen.height) >= 600;
