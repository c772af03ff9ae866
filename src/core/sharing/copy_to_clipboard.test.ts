// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { deviceToken } from '#/platform/device';
import { createFakeDevice } from '#/platform/fake_device';
import { sl } from '#/toolkit/locator';
import { SnackBars, snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { copyToClipboard } from './copy_to_clipboard';

/**
 * All tests here share this one device, so a copied text outlasts its test. The last one therefore
 * copies "Zx34" and not "Zx12", which could still be there from before.
 */
const device = createFakeDevice();
const view = document.createElement('button');
let snackBars = new SnackBars();

beforeEach(() => {
  snackBars = new SnackBars();
  sl.registerSingleton(deviceToken, device);
  sl.registerSingleton(snackBarsToken, snackBars);
  document.body.append(view);
});

afterEach(() => {
  sl.reset();
  vi.restoreAllMocks();
});

test('a copy is reported in place of an older message', async () => {
  // The clock is faked before the first message appears, so what the snack bars schedule from then
  // on runs within the 1000 ms below, without a real wait.
  vi.useFakeTimers();
  snackBars.show('Older');
  await copyToClipboard(view, 'Zx12', 'Address copied');
  vi.advanceTimersByTime(1000);
  vi.useRealTimers();
  expect(device.clipboard.text).toBe('Zx12');
  expect(snackBars.current?.message).toBe('Address copied');
});

test('a failed copy is never reported as done', async () => {
  // The rejection must both reach the caller and leave the error message on screen.
  vi.spyOn(device.clipboard, 'writeText').mockRejectedValue(new Error('no focus'));
  await expect(copyToClipboard(view, 'Zx12', 'Address copied')).rejects.toThrow('no focus');
  expect(snackBars.current?.message).toBe('Something went wrong. Please try again.');
});

test('a view that has gone says nothing', async () => {
  // Only the message depends on the view being in the document; the text is still copied.
  view.remove();
  await copyToClipboard(view, 'Zx34', 'Address copied');
  expect(device.clipboard.text).toBe('Zx34');
  expect(snackBars.current).toBeNull();
});
