/*
 * Opens the swap screen with an empty RAMP setting while the practice ramp is running, and checks
 * that neither the tabs nor a request to the ramp appear.
 */
import { expect, test } from 'vitest';
import { startRamp } from '../practice/ramp/start_ramp';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

test('with its switch off nobody sees anything of buying and selling, and nothing is asked', async () => {
  const { observer, settings, site, swaps } = await startRamp({});
  // RAMP comes after the spread, so it overrides the value from `startRamp`.
  const app = await startApp({ wallets: ['bitcoin'], settings: { ...settings, RAMP: '' }, width: 360 });
  await app.enterPin(readyPin);
  await app.key('home_swap').tap();
  await app.key('swap_pick_to').waitFor();
  await app.overflow(); // Waits until all has come to rest.
  expect(await app.key('swap_mode_tabs').count()).toBe(0);
  // Shows that the app did reach this server, so the empty lists below mean something.
  expect(swaps.requests).toContain('currencies');
  expect(swaps.requests.filter((name) => name.startsWith('ramp/'))).toEqual([]);
  expect([...site.requests, ...(observer?.requests ?? [])]).toEqual([]);
});
