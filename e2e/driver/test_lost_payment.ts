import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { AmountFormatter } from '#/core/money/amount_formatter';
import type { StartedChain, WalletChain } from '../chains/wallet_chain';
import type { App } from './app';
import { orderThree } from './order_three';
import { pullDown } from './pull_down';
import { readyPin } from './ready_folder';
import { startApp } from './start_app';

/** The same walk on each chain. They are spread over files that run side by side. */
export function testLostPayment({ name }: CoinType, start: () => StartedChain | Promise<StartedChain>): void {
  test(`${name}: when nobody answers a payment and the app is killed, it was made once, and told truthfully`, async () => {
    const { of, settings } = await start();
    const app = await startApp({ wallets: [name], settings, width: 360, reducesMotion: true });
    await app.enterPin(readyPin);
    await app.putAwayPayments();
    await orderLostPaymentAgain(app, of(app));
  });
}

/**
 * The answer to a payment is lost, the host is killed, and the same is ordered again: that is stopped once, all agree that
 * there was one payment, and a second one that is really wanted goes through.
 */
export async function orderLostPaymentAgain(
  app: App,
  chain: WalletChain,
  patience = { timeout: 20_000 },
): Promise<void> {
  const { coin, looksForLost, payee } = chain;
  const { displayName, ticker } = coin;
  const three = 3n * 10n ** BigInt(coin.decimals);
  const payer = await app.addressOf(displayName);
  const showsBalance = async () => {
    const balance = AmountFormatter.format(await chain.held(payer), coin);
    await app.shows('home_assets', new RegExp(`(?<![.\\d])${balance} ${ticker}`), patience.timeout);
  };
  const order = async () => {
    await app.overflow(); // Waits until the page has come to rest.
    await orderThree(app, payee, coin === CoinType.zano ? ticker : undefined);
  };
  await chain.fund(payer, 3n * three);
  await app.overflow();
  await pullDown(app);
  await showsBalance();

  await order();
  await app.key('send_review_amount').waitFor(patience);
  await chain.loseAnswers();
  await app.key('send_confirm').tap();
  if (looksForLost) {
    await expect.poll(() => chain.received(), patience).toBe(three);
  } else {
    await app.text("it's unclear whether this transfer went through").waitFor(patience);
  }
  await app.kill();
  await chain.findAnswers();
  await chain.mine();

  await app.start();
  await app.enterPin(readyPin);
  if (looksForLost) {
    await app.text('whether it went through').waitFor(patience);
  }
  await order();
  if (coin === CoinType.zano) {
    await app.key('send_confirm').tap(); // It is built no sooner than it is sent.
  }
  await app.text('did go out after all').waitFor(patience);
  expect(await app.overflow()).toEqual([]);
  if (coin === CoinType.zano) {
    await app.back();
  }
  await app.back();
  await showsBalance();
  await app.key('home_view_all').tap();
  const rows = app.page.locator('[data-route="history"] [data-key^="tx_row_"]');
  await rows.filter({ hasText: `-3 ${ticker}` }).waitFor(patience);
  expect(await rows.filter({ hasText: /-\d/ }).count()).toBe(1);
  expect(await chain.received()).toBe(three);
  await app.back();

  await order();
  await app.key('send_confirm').tap(patience);
  await app.text('Sent!').waitFor(patience);
  await app.key('send_success_done').tap();
  await chain.mine();
  await showsBalance();
  expect(await chain.received()).toBe(2n * three);
}
