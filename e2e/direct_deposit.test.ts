/*
 * Follows money from a bitcoin address to tdUSD on the home, with the chain, the swap service and
 * the app all run by the test. The first test takes the service away once the addresses are shown,
 * pays meanwhile, and expects the app to keep its address through a crash and through being turned
 * off and on. Instead of waiting for the app's timers, the tests move its clock and look again.
 * The second leaves out the `DIRECT_DEPOSIT` setting and expects silence.
 */
import { expect, test } from 'vitest';
import { addressRules } from '#/core/address/address_rules';
import type { CoinName } from '#/core/coins/coin_type';
import { ElectrumServer } from '../practice/bitcoin/electrum_server';
import { LocalChain } from '../practice/bitcoin/local_chain/local_chain';
import { startServer } from '../practice/servers/start_server';
import { startSwaps } from '../practice/swaps/start_swaps';
import { readCode } from './driver/read_code';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

const pollMs = 60_000;
/**
 * BTC has to stay last: the loop leaves its address in `address`, and the rest of the test pays
 * there.
 */
const coins: readonly (readonly [string, CoinName])[] = [
  ['ETH', 'ethereum'],
  ['USDT', 'ethereum'],
  ['USDC', 'ethereum'],
  ['BCH', 'bitcoinCash'],
  ['BTC', 'bitcoin'],
];

test('bitcoins that are sent to a deposit address arrive as tdUSD, whatever becomes of the service', async () => {
  const { chain } = await startServer(new ElectrumServer(new LocalChain()));
  const { swaps, settings } = await startSwaps({ bitcoin: chain });
  const app = await startApp({
    wallets: ['zano'],
    settings: { ...settings, DIRECT_DEPOSIT: 'on' },
    width: 360,
    reducesMotion: true,
  });
  swaps.follow(app.dataFolder);
  await app.enterPin(readyPin);
  await app.putAwayPayments();
  await app.key('home_receive').tap();
  await app.key('dd_enable').tap();

  let address = '';
  for (const [ticker, coin] of coins) {
    await app.key('dd_dropdown_button').tap();
    await app.key(`dd_menu_item_${ticker}`).tap();
    await app.shows('dd_dropdown_button', ticker);
    address = await app.key('dd_address').innerText();
    expect((await addressRules[coin]()).canonical(address), ticker).not.toBeNull();
    await expect.poll(() => readCode(app.key('dd_qr'))).toBe(address);
    expect(await app.overflow()).toEqual([]);
  }
  await app.key('dd_copy').tap();
  await app.shows('dd_copy', 'Copied');
  expect(await app.page.evaluate(() => navigator.clipboard.readText())).toBe(address);

  // The addresses stay in sight while nobody answers, and go on working.
  await swaps.stop();
  // Paid while the service is down, so it can learn of the money only after its return.
  chain.pay(address, 100_000n);
  chain.mine();
  await app.advanceClock(pollMs);
  await app.shows('dd_address', address);
  await app.kill();
  await app.start();
  await app.enterPin(readyPin);
  await app.key('home_receive').tap();
  // With the service still down, this can only come from what the phone kept.
  await app.shows('dd_address', address);
  await app.key('dd_turn_off').tap();
  await app.key('dd_turn_off_confirm').tap();
  await app.key('dd_offline').waitFor();
  expect(await app.key('dd_enable').isEnabled()).toBe(false);

  await swaps.start();
  await expect
    .poll(async () => {
      await app.advanceClock(pollMs);
      return app.key('dd_enable').isEnabled();
    })
    .toBe(true);
  await app.key('dd_enable').tap();
  await app.shows('dd_address', address);
  await app.back();
  await expect
    .poll(async () => {
      // Service and app take turns, one step each, until an amount shows. '0 tdUSD' doesn't match
      // the pattern below, which asks for a digit from 1 to 9.
      await swaps.advance();
      await app.advanceClock(15_000);
      return app.key('home_assets').innerText();
    })
    .toMatch(/[1-9][\d.]* tdUSD/i);
  expect(swaps.latestOrder).toMatchObject({ deposit: { amount: 100_000n }, terms: { amount: 100_000n } });
});

test('without its switch nothing of it shows, and no request leaves', async () => {
  const { swaps, settings } = await startSwaps({});
  const app = await startApp({ wallets: ['zano'], settings });
  const loaded: string[] = [];
  // Listening starts after the first screen is there, so what counts is what unlocking and using
  // the app fetches.
  app.page.on('request', (request) => loaded.push(request.url()));
  await app.enterPin(readyPin);
  await app.addressOf('Zano');
  // Gives a poll its chance, or the empty lists below would prove little.
  await app.advanceClock(pollMs);
  expect(await app.key('dd_panel').count()).toBe(0);
  expect(swaps.requests.filter((name) => name.startsWith('partner/'))).toEqual([]);
  // The address book has a text of it.
  expect(loaded.filter((url) => /direct_deposit_(?!messages)/.test(url))).toEqual([]);
});
