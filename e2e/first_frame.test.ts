/*
 * Watches the earliest moments of the app: whether a known wallet's home is complete in its first
 * frame, whether the typeface is requested before any content is there, and whether anything
 * shifts between a start and the way back home. Practice chains and a price server with fixed
 * prices make the balances predictable. Whatever watches a first frame has to be running before
 * the step that brings it, or that frame is missed.
 */
import { expect, test } from 'vitest';
import { startServer } from '../practice/servers/start_server';
import { PriceServer } from '../practice/services/price_server';
import { startSolana } from '../practice/solana/start_solana';
import { startBitcoinChain } from './chains/bitcoin';
import { findJumps } from './driver/find_jumps';
import { payThree } from './driver/pay_three';
import { pullDown } from './driver/pull_down';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

/** Runs in the page: all that the home shows below its upper edge, and its colour, in the first frame that has it. */
async function firstHome(): Promise<readonly (string | undefined)[]> {
  // Looks once per frame, so the values are read in the frame in which the balance first exists.
  let total: HTMLElement | null = null;
  while (!total) {
    await new Promise(requestAnimationFrame);
    total = document.querySelector('[data-key="home_total_balance"]');
  }
  const { color } = getComputedStyle(document.querySelector('[data-key="home_view_all"]') ?? total);
  // Takes what follows the heading 'Total balance' in the page's main part; without that heading
  // the entry is undefined.
  return [total.textContent, total.closest('main')?.textContent.split('Total balance')[1], color];
}

test('the home of a wallet that was open before is complete in its first frame, and in its own colours', async () => {
  const { chain, settings } = await startSolana();
  const prices = await startServer(new PriceServer());
  prices.prices.set('solana', 150);
  const app = await startApp({
    wallets: ['solana'],
    settings: { ...settings, COINGECKO_API_URL: prices.url, COINPAPRIKA_API_URL: prices.url },
  });
  await app.putAwayPayments();
  // Not awaited here: the home appears only after the PIN, so waiting at this point would never
  // end.
  const first = app.page.evaluate(firstHome);
  await app.enterPin(readyPin);
  // This wallet has no earlier figures yet, hence the dash.
  expect((await first)[0]).toBe('–');
  // 12 SOL in lamports; at the price of 150 they make $1,800.00.
  chain.pay(await app.addressOf('Solana'), 12n * 1_000_000_000n);
  await app.shows('home_total_balance', '$1,800.00');
  await pullDown(app);
  await app.showsName('Solana Wallet');

  await app.reload();
  // Has to start after the reload, which ends whatever runs in the old page.
  const next = app.page.evaluate(firstHome);
  await app.enterPin(readyPin);
  const atFirst = await next;
  expect(atFirst[0]).toBe('$1,800.00');
  await app.showsName('Solana Wallet');
  // Read again from the open home, text and colour must be what the first frame had.
  expect(atFirst).toEqual(await app.page.evaluate(firstHome));
});

test('the typeface is on its way before the first text, which would be drawn in another one', async () => {
  const app = await startApp({ wallets: ['zano'] });
  // An init script runs before the page's own scripts, but only in documents loaded from now on,
  // hence the reload below.
  await app.page.addInitScript(() => {
    // A face stays 'unloaded' until something asks for it, so any other status means that its
    // loading has begun.
    const isOnItsWay = () => [...document.fonts].some(({ status }) => status !== 'unloaded');
    // The observer is called right after the first element enters #app, before that is painted. It
    // disconnects at once, so later changes can't overwrite the finding.
    new MutationObserver((_, observer) => {
      if (document.querySelector('#app > *')) {
        observer.disconnect();
        document.documentElement.dataset.typeface = `${isOnItsWay()}`;
      }
    }).observe(document, { subtree: true, childList: true });
  });
  await app.reload();
  expect(await app.page.evaluate(() => document.documentElement.dataset.typeface)).toBe('true');
});

test('nothing jumps from the start to a payment and back home, though the wallet was paid while it was closed', async () => {
  const prices = await startServer(new PriceServer());
  prices.prices.set('bitcoin', 150);
  const { of, settings } = await startBitcoinChain('bitcoin');
  const app = await startApp({
    wallets: ['bitcoin'],
    settings: { ...settings, COINGECKO_API_URL: prices.url, COINPAPRIKA_API_URL: prices.url },
  });
  const chain = of(app);
  await app.putAwayPayments();
  await app.enterPin(readyPin);
  const address = await app.addressOf('Bitcoin');
  await chain.fund(address, 900_000_000n);
  await app.shows('home_total_balance', '$1,350.00');
  await app.stop();

  // Paid while the app is stopped: 9 and 200 bitcoin at 150 make the $31,350.00 expected after the
  // start.
  await chain.fund(address, 20_000_000_000n);
  await app.start();
  await app.enterPin(readyPin);
  await app.shows('home_total_balance', '$31,350.00');
  await app.key('home_receive').tap();
  await app.back();
  await payThree(app, chain);
  await app.shows('home_total_balance', '$30,900.00');
  await app.overflow();
  expect(await findJumps(app.page)).toEqual([]);
});
