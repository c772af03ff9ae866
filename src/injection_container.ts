import { type Device, deviceToken } from './platform/device';
import { sl } from './toolkit/locator';

/** Registers the services of the app, once, before the root view. */
export async function init(device: Device): Promise<void> {
  sl.registerSingleton(deviceToken, device);
}
