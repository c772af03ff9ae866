// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { deviceToken } from '#/platform/device';
import { createFakeDevice } from '#/platform/fake_device';
import { sl } from '#/toolkit/locator';
import { SnackBars, snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { shareText } from './share_text';

const view = document.createElement('button');
let device = createFakeDevice();
let snackBars = new SnackBars();

beforeEach(() => {
  // A new device for each test, since tests change the answer of its share sheet and one compares
  // the whole list of requests.
  device = createFakeDevice();
  snackBars = new SnackBars();
  sl.registerSingleton(deviceToken, device);
  sl.registerSingleton(snackBarsToken, snackBars);
  document.body.append(view);
});

afterEach(() => sl.reset());

test('the sheet opens at the control that asked; blank texts open none', async () => {
  // The anchor is left out for a view without width or height, so the test gives the button a size
  // of its own.
  vi.spyOn(view, 'getBoundingClientRect').mockReturnValue(new DOMRect(1, 2, 30, 40));
  // Trimming leaves nothing of this text, so the list below holds just the second request.
  await shareText(' \n', view);
  await shareText('Zx12', view, 'My address');
  expect(device.shareSheet.requests).toEqual([
    { text: 'Zx12', subject: 'My address', anchor: { x: 1, y: 2, width: 30, height: 40 } },
  ]);
});

test('a failure is kept from the caller', async () => {
  // The await below would throw if the failure got through. It is only logged, so no message
  // appears either.
  device.shareSheet.answer = new Error('no sheet');
  await shareText('Zx12', view);
  expect(snackBars.current).toBeNull();
});

test('the user learns that the text was copied where there is no sheet', async () => {
  device.shareSheet.answer = 'copied';
  await shareText('Zx12', view);
  expect(snackBars.current?.message).toBe('Copied to clipboard');
});
