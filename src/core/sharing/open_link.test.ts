/*
 * Checks what `openLink` answers, when it calls `onError`, and how it treats repeated calls. The
 * last address and its answer are kept in the module, and resetting the locator doesn't clear
 * them. So calls that must reach the device anew use an address that differs from the one before.
 */
import { afterEach, expect, test } from 'vitest';
import { deviceToken } from '#/platform/device';
import { createFakeDevice } from '#/platform/fake_device';
import { sl } from '#/toolkit/locator';
import { openLink } from './open_link';

afterEach(() => sl.reset());

test('an address that no app takes is told apart from a system that can’t be asked', async () => {
  const device = createFakeDevice();
  sl.registerSingleton(deviceToken, device);
  const { links } = device;
  const errors: unknown[] = [];
  const open = (url: string) => openLink(url, (error) => errors.push(error));
  expect(await open('tel:1')).toBe(true);
  links.answer = false;
  expect([await open('tel:2'), errors]).toEqual([false, []]);
  links.answer = new Error('no system');
  expect([await open('tel:3'), errors]).toEqual([false, [links.answer]]);
});

test('a double tap opens an address once', async () => {
  const device = createFakeDevice();
  sl.registerSingleton(deviceToken, device);
  const urls = ['https://a.example', 'https://a.example', 'https://b.example'];
  // All three calls start before one is awaited. The second shares the first one's answer, hence
  // three times true but two opened addresses.
  expect(await Promise.all(urls.map((url) => openLink(url, () => {})))).toEqual([true, true, true]);
  expect(device.links.opened).toEqual(['https://a.example', 'https://b.example']);
});
