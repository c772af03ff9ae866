/*
 * Builds a host for a private Monero chain and lets the app pay from coins mined to its wallet.
 * One test follows a payment to its last confirmation and then kills the app during a second one;
 * the other hands a new wallet to the shared steps for a lost payment. The build has to come
 * first, as the started program is its output.
 */
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { build } from 'vite';
import { beforeAll, expect, onTestFinished, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { AmountFormatter } from '#/core/money/amount_formatter';
import { timeLastTapTo } from '../bench/time_last_tap_to';
import { PrivateMonerod } from '../host/engines/monero/testing/private_monerod';
import { startMoneroChain } from './chains/monero';
import type { App } from './driver/app';
import { enterPayee } from './driver/enter_payee';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';
import { orderLostPaymentAgain } from './driver/test_lost_payment';

/** Beside the app's own build, because the page is looked for from there. */
const outDir = fileURLToPath(new URL('../dist/host_of_private_chain', import.meta.url));
const payee =
  '44M6yTo8r7E4L9eK7NKsCZ4PsQpATSpBHB34FWAFnhtDP9dUvottBJTKxnGA8yHG5zdHrFFP8kUEudXZnvZs7Qo55JaWZwj';
const minute = { timeout: 60_000 };

beforeAll(async () => {
  // Vite merges this over the config file, so the entry of that name is built from the regtest
  // thread.
  const input = { monero_thread: 'host/engines/monero/testing/regtest_thread.ts' };
  await build({
    configFile: 'vite.host.config.ts',
    logLevel: 'error',
    build: { outDir, rolldownOptions: { input } },
  });
});

async function confirmPayment(app: App, coins: number): Promise<void> {
  await enterPayee(app, payee);
  await app.key(`keypad_${coins}`).tap();
  const review = app.key('send_review_amount').filter({ hasText: `${coins}` });
  // Not awaited yet, so that the timer is already being set up in the page before the button is
  // tapped.
  const tapToReview = app.page.evaluate(timeLastTapTo, '[data-key="send_review_amount"]');
  // Until its coins are old enough, which a wallet learns every 10 s.
  await Promise.all([review.waitFor(minute), app.key('send_review').tap(minute)]);
  expect(await tapToReview).toBeLessThan(3_000);
  await app
    .key('send_review_fee')
    .filter({ hasText: /0\.\d+ XMR/ })
    .waitFor();
  expect(await app.overflow()).toEqual([]);
  await app.key('send_confirm').tap();
}

/** Of the first blocks, as the app shows it. */
async function rewardsOf(daemon: PrivateMonerod, blocks: number): Promise<string> {
  // Block 0 is the genesis block, which was not mined for this wallet. With 80 blocks the heights
  // 1 to 80 are summed, both ends included.
  const range = { start_height: 1, end_height: blocks };
  const { headers } = (await daemon.call('get_block_headers_range', range)) as {
    headers: readonly { reward: number }[];
  };
  // Amounts are in atomic units, 10^12 to one XMR, so a sum kept as a number could grow beyond
  // what it holds exactly.
  const sum = headers.reduce((total, { reward }) => total + BigInt(reward), 0n);
  return AmountFormatter.format(sum, CoinType.monero, { group: true });
}

/** A new wallet, which nobody has paid yet. */
async function startWallet(daemon: PrivateMonerod): Promise<App> {
  const program = join(outDir, 'main.js');
  const app = await startApp({ program, settings: { XMR_NODES: `http://${daemon.address}` } });
  await app.key('chain_row_monero').tap();
  await app.key('wallets_create').tap();
  await app.choosePin(readyPin);
  // The wallet asks for a backup of its new funds, and tells of them unless it found them by its first sync.
  for (const key of ['incoming_payment_done', 'backup_prompt_close']) {
    // Playwright runs such a handler when the element turns up in the way of an action, so it
    // doesn't matter at which step a prompt appears.
    await app.page.addLocatorHandler(app.key(key), (close) => close.tap());
  }
  return app;
}

test('a payment is followed until it is final, and one whose sender was killed is in the activity', async () => {
  const daemon = await PrivateMonerod.start();
  onTestFinished(() => daemon.stop());
  const app = await startWallet(daemon);
  // Monero locks a block's reward for 60 blocks, so after 80 blocks about the first 20 rewards can
  // be spent.
  await daemon.mine(80, await app.addressOf('Monero'));
  // While the wallet has read only some of the blocks, none of their coins may be old enough.
  await app.shows('home_assets', `${await rewardsOf(daemon, 80)} XMR`, minute.timeout);

  await app.key('home_send').tap();
  await confirmPayment(app, 5);
  const status = app.key('send_success_status');
  await status.filter({ hasText: 'Pending' }).waitFor();
  // The blocks pay the payee, so no new rewards reach the wallet meanwhile. These 4 and the 6
  // below make the 10 confirmations.
  await daemon.mine(4, payee);
  await status.filter({ hasText: '4/10 confirmations' }).waitFor(minute);
  await daemon.mine(6, payee);
  await status.filter({ hasText: 'Fully confirmed' }).waitFor(minute);

  await app.text('Send another').tap();
  daemon.keepSendersWaiting();
  await confirmPayment(app, 7);
  // The first payment has been mined, so a pool of 1 means that the second has arrived. The short
  // interval lets the kill follow quickly, before the app has learned how the payment ended.
  await expect
    .poll(() => daemon.call('get_info'), { ...minute, interval: 20 })
    .toMatchObject({ tx_pool_size: 1 });
  await app.kill();
  await app.start();
  await app.enterPin(readyPin);
  await app.text('whether it went through').waitFor();
  await app.page.locator('[data-key^="tx_row_"]').filter({ hasText: '-7 XMR' }).waitFor(minute);
});

test('when nobody answers a payment and the app is killed, it was made once, and told truthfully', async () => {
  const { daemon, monero } = await startMoneroChain();
  await orderLostPaymentAgain(await startWallet(daemon), monero, minute);
});
