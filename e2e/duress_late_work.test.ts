/*
 * Checks what goes on behind the screen when the app locks or changes between real wallets and
 * decoys. One test listens to the messages from the page to the phone and counts those that name
 * an address; the other locks the app in the middle of a set-up. Both need the real address first,
 * to compare with it later.
 */
import { expect, test } from 'vitest';
import { startTron } from '../practice/tron/start_tron';
import type { App } from './driver/app';
import { beginDuressSetUp, duressPin, lock, longestDecoyWorkMs, setUpDuress } from './driver/duress';
import { readyPin as realPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

/** All that the page asks of the phone from now on: requests, sounds and what it stores. */
async function listen(app: App): Promise<string[]> {
  const asked: string[] = [];
  // Listening begins before the reload, so the connection that the page then opens is heard from
  // its first message.
  app.page.on('websocket', (bridge) => {
    // Latin-1 turns every byte into one character, so an address is found in a binary message too.
    bridge.on('framesent', ({ payload }) => asked.push(Buffer.from(payload as Buffer).toString('latin1')));
  });
  await app.reload();
  return asked;
}

test('while decoys are open, nothing is asked, stored or told of the real wallets', async () => {
  const { chain, settings } = await startTron();
  const app = await startApp({ wallets: ['tron'], settings, width: 360, reducesMotion: true });
  const asked = await listen(app);
  const mentions = (address: string) => asked.filter((message) => message.includes(address)).length;
  await app.enterPin(realPin);
  const real = await app.addressOf('TRON');
  await setUpDuress(app);
  // Proves that the real address can be heard at all. Without this, the zero at the end would mean
  // nothing.
  expect(mentions(real)).toBeGreaterThan(0);

  await lock(app);
  await chain.pay(real, 7_000_000n);
  await chain.mine();
  await app.enterPin(duressPin);
  const decoy = await app.addressOf('TRON');
  // Emptied in place, because the listener goes on adding to this same list.
  asked.length = 0;
  await chain.pay(decoy, 3_000_000n);
  await chain.mine();
  await app.advanceClock(15_000);
  await app.key('incoming_payment_done').tap({ timeout: 30_000 });
  await app.shows('home_assets', '3 TRX');
  expect([mentions(decoy) > 0, mentions(real)]).toEqual([true, 0]);
});

test('a set-up goes on while the app locks, and its owner comes back to the real wallets', async () => {
  const app = await startApp({
    network: 'none',
    wallets: ['bitcoin', 'monero', 'zano'],
    width: 360,
    reducesMotion: true,
  });
  await app.enterPin(realPin);
  const real = await app.addressOf('Zano');
  await beginDuressSetUp(app);
  await lock(app);
  await app.enterPin(realPin);
  expect(await app.addressOf('Zano')).toBe(real);
  await app.key('home_header_settings').tap();
  // The set-up has to end by itself after the lock, so this waits as long as the work on decoys
  // may take.
  await app.shows('settings_duress', 'On', longestDecoyWorkMs);
  await lock(app);
  await app.enterPin(duressPin);
  expect(await app.addressOf('Zano')).not.toBe(real);
});
