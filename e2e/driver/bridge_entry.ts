import { WebCamera } from '#/platform/camera/web_camera';
import { HostClock } from '#/platform/clock/host_clock';
import { connectHost } from '#/platform/connect_host';
import type { Device } from '#/platform/device';
import type { HostLink } from '#/platform/host_link';
import { WebAppLifecycle } from '#/platform/lifecycle/web_app_lifecycle';
import { WebLocalAuth } from '#/platform/local_auth/web_local_auth';
import { HostPreferences } from '#/platform/preferences/host_preferences';
import { WireCodec } from '#/platform/wire/wire_codec';

declare global {
  interface Window {
    hostLink?: HostLink;
    device?: Pick<Device, 'camera' | 'clock' | 'lifecycle' | 'localAuth'>;
    /** `hostLink` for the test's process: Playwright itself passes on neither a Map nor an error's class. */
    callHost?(call: Uint8Array): Promise<Uint8Array>;
  }
}

type Services = Record<string, Record<string, (...values: unknown[]) => Promise<unknown>>>;

const link = await connectHost((loss) => console.warn(`Host: ${loss}`));
const services = link.services as unknown as Services;
const codec = new WireCodec();

const clock = await HostClock.connect(link);
window.hostLink = link;
window.device = {
  camera: new WebCamera(),
  clock,
  lifecycle: new WebAppLifecycle(clock),
  localAuth: new WebLocalAuth(await HostPreferences.load(link)),
};
window.callHost = async (call) => {
  const [service = '', method = '', values] = codec.decode(call) as [string, string, unknown[]];
  try {
    return codec.encode([true, await services[service]?.[method]?.(...values)]);
  } catch (error) {
    return codec.encode([false, error]);
  }
};
