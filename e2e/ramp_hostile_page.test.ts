/*
 * Sells against the practice MoonPay page twice: once as it should be, where the camera shows an
 * ID, and once with `rampChanges.thief` in its place, where each trick must fail. The browser
 * grants the camera beforehand, so a NotAllowedError in the second sale comes from the app's own
 * rule.
 */
import { expect, test } from 'vitest';
import { rampChanges } from '../practice/ramp/ramp_changes';
import { continueWith } from './driver/ramp';
import { startSelling } from './driver/start_selling';

/** It shows every page a picture: there only the app keeps the others out. */
const cameraOfTests = ['--use-fake-ui-for-media-stream', '--use-fake-device-for-media-stream'];

test('MoonPay sees an ID through the camera; a hostile page in its place gets no picture, no other app and no coin', async () => {
  const { app, chain, own, ramp } = await startSelling(cameraOfTests);
  await app.page.context().grantPermissions(['camera']);
  await continueWith(app, '0.1');
  await app.webPage.tap('check');
  await app.webPage.says('outcome').toBe('We see your ID.');
  await app.webPage.tap('app');
  await app.text("Couldn't open that link.").waitFor();
  await app.back();

  ramp.swaps.changes = rampChanges.thief;
  await continueWith(app, '0.1');
  for (const trick of ['sounds', 'stranger', 'leave']) {
    await app.webPage.tap(trick);
    await app.webPage.says('outcome').toBe('NotAllowedError');
    // Empties the outcome, else the refusal of one trick would pass for that of the next.
    await app.webPage.inside("document.getElementById('outcome').textContent = ''");
  }
  // An earlier message would spoil the count of zero below.
  await app.key('snack_bar').waitFor({ state: 'detached' });
  await app.webPage.tap('apps');
  // Nothing tells that an app was not opened, so the page gets half a second to show otherwise.
  await app.webPage.inside('new Promise((later) => setTimeout(later, 500))');
  expect(await app.key('snack_bar').count()).toBe(0);
  await app.webPage.tap('thief');
  await app.text('Getting the deposit details').waitFor();
  // 21 steps of 3 seconds move the clock by 63 seconds, after which the waiting text has to give
  // way.
  for (let polls = 0; polls < 21; polls += 1) {
    await app.advanceClock(3_000);
  }
  await app.text("hasn't confirmed the deposit details yet").waitFor();
  expect(await chain.balanceOf(own)).toBe(2n * 10n ** 18n);
});
