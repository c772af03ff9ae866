import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { pressTimes } from '#/toolkit/navigation/press_times';

let last = { url: '', at: Number.NEGATIVE_INFINITY, answer: Promise.resolve(false) };

/**
 * Opens an address in another app, and once where a hand taps twice without wanting to. False when the device does not open it;
 * `onError` hears when asking it failed.
 */
export function openLink(url: string, onError: (error: unknown) => void): Promise<boolean> {
  const now = performance.now();
  if (url !== last.url || now - last.at > pressTimes.pause) {
    last = { url, at: now, answer: open(url, onError) };
  }
  return last.answer;
}

async function open(url: string, onError: (error: unknown) => void): Promise<boolean> {
  try {
    return await sl.get(deviceToken).links.open(url);
  } catch (error) {
    onError(error);
    return false;
  }
}
