/*
 * Checks which addresses count as MoonPay's own and which capture requests are granted, against a
 * host set just for these tests.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { Env } from '#/config/env';
import { grantsCapture, isMoonPayPage } from './provider_urls';

// The capital letter is on purpose: URL gives host names in lower case, so the first rows pass
// only if the configured host is lowered too.
beforeAll(() => Env.load(async () => 'MOONPAY_HOST=Pay.test'));
afterAll(() => Env.load(async () => ''));

test.each([
  ['https://pay.test', true],
  ['https://BUY.pay.test:443/v2?apiKey=1', true],
  ['http://buy.pay.test', false],
  ['https://buy.pay.test:8443', false],
  ['https://me@buy.pay.test', false],
  ['https://notpay.test', false],
  ['https://pay.test.evil.test', false],
  ['about:blank', false],
  [null, false],
])('%s is MoonPay’s own: %s', (address, expected) => {
  expect(isMoonPayPage(address)).toBe(expected);
});

test('the camera is given alone, never with the microphone', () => {
  expect(grantsCapture(['camera'])).toBe(true);
  expect(grantsCapture(['camera', 'microphone'])).toBe(false);
  expect(grantsCapture([])).toBe(false);
});
