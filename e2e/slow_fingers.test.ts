import { expect, test } from 'vitest';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

/** How long a slow hand presses, and how soon it presses once more without wanting to. */
const pressMs = 200;
const pauseMs = 130;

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
