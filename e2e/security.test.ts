/*
 * Checks what opens the app after its security settings change: a new PIN, a change cut short by a
 * kill, and a fingerprint that is allowed and taken back. The tests reload or restart the app
 * after a change, because only a locked app shows which PIN or finger it accepts.
 */
import { expect, test } from 'vitest';
import type { App } from './driver/app';
import { readyPin as pin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

const newPin = '246801';

async function openSecurity(app: App): Promise<void> {
  await app.key('home_header_settings').tap();
  await app.key('settings_security').tap();
}

/**
 * Changing the PIN asks for the current one, the new one and the new one again, so the order of
 * the arguments matters.
 */
async function enterPins(app: App, ...pins: readonly string[]): Promise<void> {
  for (const entered of pins) {
    await app.enterPin(entered);
  }
}

test('the PIN is changed after some mistakes, and from then on only the new one opens the app', async () => {
  const app = await startApp({ network: 'none', wallets: ['zano'], width: 360 });
  await app.enterPin(pin);
  await openSecurity(app);
  await app.key('security_change_pin').tap();
  // The repetition differs in its last digit only.
  await enterPins(app, pin, newPin, '246802');
  await app.shows('pin_message', 'PINs do not match');
  for (let mistakes = 1; mistakes <= 5; mistakes += 1) {
    // The new PIN stands in for the current one, which is the mistake here; the other two entries
    // agree.
    await enterPins(app, newPin, newPin, newPin);
    await app.shows('pin_message', 'Current PIN is incorrect'); // The last time after a wait.
  }
  expect(await app.overflow()).toEqual([]);
  await enterPins(app, pin, newPin, newPin);
  await app.text('PIN changed successfully').waitFor();
  await app.key('security_change_pin').waitFor();

  await app.reload();
  // The old PIN is tried first, as it has to be refused before the new one is let in.
  await app.enterPin(pin);
  await app.shows('pin_message', 'Incorrect PIN');
  await app.enterPin(newPin);
  await app.key('home_header_menu').waitFor();
});

test('a host killed while the PIN is being changed leaves the old one or the new one, and what was told holds', async () => {
  const app = await startApp({ network: 'none', wallets: ['zano'], reducesMotion: true });
  const home = app.key('home_header_menu');
  const refusal = app.key('pin_message').filter({ hasText: 'Incorrect PIN' });
  let [current, next] = [pin, newPin];
  // Two rounds kill the host 100 and 250 ms after the last digit, wherever the change has got to;
  // the last waits for the word of success.
  for (const killAfterMs of [100, 250, null]) {
    await app.enterPin(current);
    await openSecurity(app);
    await app.key('security_change_pin').tap();
    await enterPins(app, current, next, next);
    await (killAfterMs === null
      ? app.text('PIN changed successfully').waitFor()
      : app.page.waitForTimeout(killAfterMs));
    await app.kill();

    await app.start();
    // The new PIN goes first: if it opens the app, the change was kept, and if not, the old one
    // has to work in the next round or after the loop.
    await app.enterPin(next);
    await home.or(refusal).waitFor();
    if (await home.isVisible()) {
      [current, next] = [next, current];
      // Locks the app again, so that the next round starts at the PIN just as it does after a
      // refusal.
      await app.reload();
    } else {
      // Once success was told, a refused new PIN would break the promise, so only the rounds with
      // an early kill may end here.
      expect(killAfterMs).not.toBeNull();
    }
  }
  await app.enterPin(current);
  await home.waitFor();
});

test('a fingerprint opens the app once its owner allows it, and no more when that is taken back', async () => {
  const app = await startApp({ network: 'none', wallets: ['zano'], sensor: true });
  await app.enterPin(pin);
  await openSecurity(app);
  const toggle = app.key('security_biometrics');
  await app.page.getByText('Biometric unlock', { exact: true }).tap();
  await expect.poll(() => toggle.getAttribute('aria-checked')).toBe('true');

  await app.reload();
  // No PIN is entered after the reload, so the settings can be reached only if the fingerprint
  // opened the app.
  await openSecurity(app);
  await toggle.tap();
  await expect.poll(() => toggle.getAttribute('aria-checked')).toBe('false');
  await app.reload();
  // The sensor is still there, but with the switch off the PIN is needed again.
  await app.enterPin(pin);
  await app.key('home_header_menu').waitFor();
});
