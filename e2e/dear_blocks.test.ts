/*
 * Plays a payment that a dearer block passes over, on an Ethereum chain whose blocks the test
 * mines itself. The second order of the same sum isn't sent but answered with a notice about the
 * first, and confirming from there sends that one again. Balance and history then have to show a
 * single payment.
 */
import { expect, test } from 'vitest';
import { startEthereumChain } from './chains/ethereum';
import { orderThree } from './driver/order_three';
import { pullDown } from './driver/pull_down';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

const patience = { timeout: 20_000 };

test('a payment that has become too cheap is named once, and goes out again at a fee of today', async () => {
  const { chain, of, settings } = await startEthereumChain();
  const { coin, fund, payee } = of();
  const three = 3n * 10n ** BigInt(coin.decimals);
  const app = await startApp({ wallets: [coin.name], settings, width: 360, reducesMotion: true });
  await app.enterPin(readyPin);
  await app.putAwayPayments();
  // Nine ETH would cover both orders, so the second can't be held up by lack of money.
  await fund(await app.addressOf(coin.displayName), 3n * three);
  await app.overflow();
  await pullDown(app);
  await app.shows('home_assets', /9 ETH/, patience.timeout);
  await orderThree(app, payee);
  await app.key('send_confirm').tap(patience);
  await app.text('Sent!').waitFor(patience);
  await app.key('send_success_done').tap();
  await chain.mine(1, 100_000_000_000n);

  await orderThree(app, payee);
  await app.key('send_confirm').tap(patience);
  await app.text("so your payment of 3 ETH to 0x5aaeb605…1beaed hasn't got through").waitFor(patience);
  expect(await app.overflow()).toEqual([]);
  await app.key('send_review').tap();
  await app.key('send_confirm').tap(patience);
  await app.text('Sent!').waitFor(patience);
  await app.key('send_success_done').tap();
  await chain.mine(1, 100_000_000_000n);
  // Three and not six: the renewed payment took the place of the first.
  expect(await chain.balanceOf(payee)).toBe(three);
  await app.key('home_view_all').tap();
  const rows = app.page.locator('[data-route="history"] [data-key^="tx_row_"]');
  await rows.filter({ hasText: '-3 ETH' }).waitFor(patience);
  // A minus before a digit marks money going out; the replaced payment must not keep a row of its
  // own.
  expect(await rows.filter({ hasText: /-\d/ }).count()).toBe(1);
});
