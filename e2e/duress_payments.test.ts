/*
 * Pays decoys and lets them pay on one phone with a wallet of every coin, then looks whether a
 * real wallet shows any of it. The app is ended between the two sets of wallets, so what was
 * stored has to keep them apart as well.
 */
import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { startBitcoinChain } from './chains/bitcoin';
import { startEthereumChain } from './chains/ethereum';
import { startSolanaChain } from './chains/solana';
import { startTronChain } from './chains/tron';
import { zanoOf } from './chains/zano';
import { zcashOf } from './chains/zcash';
import { duressPin, setUpDuress } from './driver/duress';
import { openWallet } from './driver/open_wallet';
import { payThree } from './driver/pay_three';
import { pullDown } from './driver/pull_down';
import { readyPin as realPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

// Payments of Monero need a program that few computers have.
test('decoys are paid and pay on every chain, and the real wallets know nothing of it', async () => {
  const chains = await Promise.all([
    startBitcoinChain('bitcoin'),
    startBitcoinChain('bitcoinCash'),
    startEthereumChain(),
    startTronChain(),
    startSolanaChain(),
  ]);
  const app = await startApp({
    wallets: CoinType.values.map(({ name }) => name),
    settings: Object.assign({}, ...chains.map(({ settings }) => settings)),
    width: 360,
    reducesMotion: true,
  });
  await app.enterPin(realPin);
  await app.putAwayPayments();
  const real = await app.addressOf('Solana');
  await setUpDuress(app);
  // Ends the app instead of locking it, so the decoys are opened from what was stored.
  await app.stop();
  await app.start();
  await app.enterPin(duressPin);
  expect(await app.addressOf('Solana')).not.toBe(real);

  for (const of of [zanoOf, zcashOf, ...chains.map((chain) => chain.of)]) {
    const chain = of(app);
    const { decimals, ticker } = chain.coin;
    // Amounts are in the smallest unit: with 8 decimals, 5 coins are 500000000.
    await chain.fund(await openWallet(app, chain.coin), 5n * 10n ** BigInt(decimals));
    await app.overflow(); // Waits until the page has come to rest.
    await pullDown(app);
    await app.shows('home_assets', `5 ${ticker}`, 20_000);
    await payThree(app, chain);
  }

  await app.stop();
  await app.start();
  await app.enterPin(realPin);
  expect(await app.addressOf('Solana')).toBe(real);
  // The lookbehind refuses a zero that ends a longer number, such as "10 SOL" or "5.0 SOL".
  await app.shows('home_assets', /(?<![.\d])0 SOL/);
  await app.key('home_view_all').tap();
  // The Solana decoy has been paid and has paid, so a single row here would be a payment that got
  // over to the real wallet.
  expect(await app.page.locator('[data-key^="tx_row_"]').count()).toBe(0);
});
