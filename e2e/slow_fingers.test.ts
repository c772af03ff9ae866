import { expect, test } from 'vitest';
import { fundAddress } from '../host/engines/zano/fund_address';
import { walletKeysOf } from '../host/engines/zano/wallet_keys';
import { enterPayee } from './driver/enter_payee';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';
import { startFundedZano } from './driver/start_funded_zano';

/** How long a slow hand presses, and how soon it presses once more without wanting to. */
const pressMs = 200;
const pauseMs = 130;
/** What has just come can't be pressed for so long. */
const unreadMs = 500;

test('a slow finger that taps twice opens one page and turns a switch once', async () => {
  const app = await startApp({ network: 'none', wallets: ['bitcoin'] });
  const { page } = app;
  const session = await page.context().newCDPSession(page);
  const tapTwice = async (key: string) => {
    await app.key(key).tap({ trial: true }); // Waits until it can be reached.
    const { x, y, width, height } = (await app.key(key).boundingBox()) ?? expect.fail(key);
    const touchPoints = [{ x: x + width / 2, y: y + height / 2 }];
    for (const pause of [pauseMs, 0]) {
      await session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
      await page.waitForTimeout(pressMs);
      await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
      await page.waitForTimeout(pause);
    }
    await app.overflow();
  };
  await app.enterPin(readyPin);
  // In its place lies the code, which a tap enlarges.
  await tapTwice('home_receive');
  expect(await page.locator('[data-route=receive]:not([inert])').count()).toBe(1);
  await app.back();

  await app.key('home_header_settings').tap();
  expect(await app.key('settings_haptics').getAttribute('aria-checked')).toBe('true');
  await tapTwice('settings_haptics');
  expect(await app.key('settings_haptics').getAttribute('aria-checked')).toBe('false');
});

test('presses that go on or began before the review could be read send nothing, however late they end', async () => {
  const { app, address } = await startFundedZano();
  const { page } = app;
  await fundAddress(app.dataFolder, address, '10', 'tdUSD');
  const session = await page.context().newCDPSession(page);
  await app.key('home_send').tap();
  await enterPayee(app, walletKeysOf(new Uint8Array(32).fill(7)).address);
  await app.key('keypad_3').tap();
  // An impatient finger goes on where the next button comes.
  const review = (await app.key('send_review').boundingBox()) ?? expect.fail();
  for (let tap = 0; tap < 7; tap += 1) {
    await page.touchscreen.tap(review.x + review.width / 2, review.y + review.height / 2);
    await page.waitForTimeout(pressMs);
  }
  await app.shows('send_confirm', 'Confirm & send');
  await app.key('send_confirm').and(page.locator(':enabled')).waitFor();
  const { x, y, width, height } = (await app.key('send_confirm').boundingBox()) ?? expect.fail();
  const touchPoints = [{ x: x + width / 2, y: y + height / 2 }];
  await session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
  await page.waitForTimeout(unreadMs + pressMs);
  await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await page.waitForTimeout(pauseMs);
  await app.shows('send_confirm', 'Confirm & send');
  await app.key('send_confirm').tap();
  await app.text('Sent!').waitFor();
});
