/*
 * Follows one user with two wallets through locking and unlocking: a short absence, a long one, a
 * row of wrong PINs and a restart. The addresses read at the start are the measure afterwards,
 * since they show which wallet is open.
 */
import { expect, test } from 'vitest';
import { readyPin as pin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

const wrongPin = '135791';

test('a returning user switches wallets, is locked out after two minutes away, and pauses after wrong PINs', async () => {
  const app = await startApp({ network: 'none', wallets: ['zano', 'monero'] });
  await app.enterPin(pin);
  const monero = await app.addressOf('Monero');

  await app.key('floating_tab_1').tap();
  await app.key('chain_row_zano').tap();
  await app.text('Zano Wallet').tap();
  const zano = await app.addressOf('Zano');

  await app.background();
  // One second short of the two minutes, so the app must still be open.
  await app.advanceClock(119_000);
  await app.resume();
  // Going through the tabs shows that the app still obeys, not just that its old picture is there.
  await app.key('floating_tab_1').tap();
  await app.key('floating_tab_0').tap();
  expect(await app.addressOf('Zano')).toBe(zano);
  await app.background();
  // Whoever comes to the phone sees nothing of what was open.
  const inSight = () => document.elementFromPoint(innerWidth / 2, innerHeight / 2)?.id;
  expect(await app.page.evaluate(inSight)).toBe('app');
  // Exactly two minutes are enough to lock.
  await app.advanceClock(120_000);
  await app.resume();
  await app.text('Welcome back').waitFor();

  // The first four cost nothing, the next ones one and two seconds.
  for (let tries = 1; tries <= 6; tries += 1) {
    await app.enterPin(wrongPin);
  }
  await app.key('pin_message').filter({ hasText: 'Try again in' }).waitFor();
  await app.enterPin(pin);
  // The lock must not change the wallet that was chosen.
  expect(await app.addressOf('Zano')).toBe(zano);

  await app.stop();
  await app.start();
  // The other wallet is picked while the app is still locked, and the PIN then opens that one.
  await app.key('unlock_switch_wallet').tap();
  await app.key('chain_row_monero').tap();
  await app.text('Monero Wallet').tap();
  await app.enterPin(pin);
  expect(await app.addressOf('Monero')).toBe(monero);
});
