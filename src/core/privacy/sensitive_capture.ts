import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { withTimeLimit } from '#/toolkit/timers';
import { type CaptureReport, readCaptureReport } from './capture_report';

type ExposureListener = (isExposed: boolean) => void;

const longestWaitMs = 2_000;

const listeners = new Map<number, ExposureListener>();
/** How to give up the wait for the device's answer, by owner. */
const pending = new Map<number, () => void>();
let revision = -1;
let isExposed = false;

/** Asks the device to keep the window from being recorded, for as long as any owner wants it. */
export const SensitiveCapture = {
  /** Whether the device protects the window now. From then on the listener hears whether it is exposed. */
  async acquire(owner: number, onExposure: ExposureListener): Promise<boolean> {
    listeners.set(owner, onExposure);
    channel().setHandler((method, value) => {
      if (method === 'captureChanged') {
        apply(readCaptureReport(value));
      }
    });
    const report = readCaptureReport(await askDevice(owner));
    if (!report?.isProtected) {
      return false;
    }
    apply(report);
    listeners.get(owner)?.(isExposed);
    return true;
  },

  async release(owner: number): Promise<void> {
    listeners.delete(owner);
    pending.get(owner)?.();
    pending.delete(owner);
    // The window stays protected when the device did not hear this: no harm to anyone.
    await channel()
      .invoke('release', { owner })
      .catch(() => {});
  },
};

/** Null when the device fails, takes too long, or the owner asks again or releases meanwhile. */
async function askDevice(owner: number): Promise<unknown> {
  pending.get(owner)?.();
  const given = Promise.withResolvers<unknown>();
  const giveUp = () => given.resolve(null);
  pending.set(owner, giveUp);
  channel().invoke('acquire', { owner }).then(given.resolve, giveUp);
  const reply = await withTimeLimit(given.promise, longestWaitMs, () => null);
  if (pending.get(owner) === giveUp) {
    pending.delete(owner);
  }
  return reply;
}

/** Reports can overtake each other; one older than the newest known is void. */
function apply(report: CaptureReport | null): void {
  if (!report || report.revision < revision) {
    return;
  }
  revision = report.revision;
  isExposed = report.isCaptured || !report.isProtected;
  for (const listener of [...listeners.values()]) {
    listener(isExposed);
  }
}

function channel() {
  return sl.get(deviceToken).channels.channel('doz.iredarezavovi.ziv/sensitive_capture');
}
