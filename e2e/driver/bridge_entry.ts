/*
 * Connects the page to the host, then leaves on `window` the link, a device built on it and a way
 * to call services in bytes. One codec reads the call and writes its answer.
 */
import { connectHost } from '#/platform/connect_host';
import type { Device } from '#/platform/device';
import type { HostLink } from '#/platform/host_link';
import { createPageDevice } from '#/platform/page_device';
import { WireCodec } from '#/platform/wire/wire_codec';

declare global {
  interface Window {
    hostLink?: HostLink;
    device?: Device;
    /** `hostLink` for the test's process: Playwright itself passes on neither a Map nor an error's class. */
    callHost?(call: Uint8Array): Promise<Uint8Array>;
  }
}

type Services = Record<string, Record<string, (...values: unknown[]) => Promise<unknown>>>;

const link = await connectHost((loss) => console.warn(`Host: ${loss}`));
const services = link.services as unknown as Services;
const codec = new WireCodec();

window.hostLink = link;
window.device = await createPageDevice(link);
window.callHost = async (call) => {
  const [service = '', method = '', values] = codec.decode(call) as [string, string, unknown[]];
  try {
    // Awaited inside the try, so a rejected call also comes back as an answer: [false, error]
    // instead of [true, result].
    return codec.encode([true, await services[service]?.[method]?.(...values)]);
  } catch (error) {
    return codec.encode([false, error]);
  }
};
