import { expect, test } from 'vitest';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { fundAddress } from '../host/engines/zano/fund_address';
import { unlockConfirmations } from '../host/engines/zano/ledger';
import { ElectrumServer } from '../practice/bitcoin/electrum_server';
import { LocalChain } from '../practice/bitcoin/local_chain/local_chain';
import { startEthereum } from '../practice/ethereum/start_ethereum';
import { startServer } from '../practice/servers/start_server';
import { startSwaps } from '../practice/swaps/start_swaps';
import { unheldAddress } from '../practice/swaps/unheld_address';
import type { App } from './driver/app';
import { enterAmount } from './driver/enter_amount';
import { readCode } from './driver/read_code';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';
import { zanoLedgerOf } from './driver/zano_ledger';

const { usdcOnEthereum } = VerifiedAssets;
const payee = '0x52908400098527886E0F7030069857D2E4169EE7';
const pollMs = 15_000;
/** For all steps of an order, each of which the app has to see. */
const longestSwapMs = 30_000;

/** A wallet with 0.05 BTC, and providers who swap between both chains. */
async function startSwapping() {
  const bitcoin = await startServer(new ElectrumServer(new LocalChain()));
  const { chain: ethereum } = await startEthereum();
  const { swaps, settings } = await startSwaps({ bitcoin: bitcoin.chain, ethereum });
  const app = await startApp({
    wallets: ['bitcoin'],
    settings: { ...settings, BTC_NODES: bitcoin.url },
    width: 360,
    reducesMotion: true,
  });
  await app.enterPin(readyPin);
  await app.putAwayPayments();
  bitcoin.chain.pay(await app.addressOf('Bitcoin'), 5_000_000n);
  bitcoin.chain.mine();
  await app.shows('home_assets', /0\.05/);
  await app.key('home_swap').tap();
  /** Blocks come, and the app looks again, until the swap has ended. */
  const waitForEnd = () =>
    expect
      .poll(
        async () => {
          bitcoin.chain.mine();
          await ethereum.mine();
          await swaps.advance();
          await app.advanceClock(pollMs);
          return app.key('swap_outcome_title').isVisible();
        },
        { timeout: longestSwapMs },
      )
      .toBe(true);
  return { app, bitcoin, ethereum, swaps, waitForEnd };
}

async function pick(app: App, side: 'from' | 'to', asset: string): Promise<void> {
  await app.key(`swap_pick_${side}`).tap();
  await app.key(`swap_asset_${asset}`).tap();
  await app.key('swap_asset_search').waitFor({ state: 'detached' });
}

/** Its label changes with each answer, so it is waited for until it can be pressed. */
async function goOn(app: App): Promise<void> {
  await app.key('swap_continue').and(app.page.locator(':enabled')).tap();
}

/** "0.5\nETH\n≈ $1,000.00" → "0.5" */
async function amountIn(app: App, key: string): Promise<string> {
  const [amount = ''] = (await app.key(key).innerText()).split('\n');
  return amount;
}

test('bitcoins of the wallet arrive as ether, and the history has the swap', async () => {
  const { app, waitForEnd } = await startSwapping();
  await enterAmount(app, '0.02');
  await app.key('swap_destination_field').fill(payee);
  expect(await app.overflow()).toEqual([]);
  await goOn(app);
  await app.shows('swap_review_pay', '0.02');
  expect(await app.overflow()).toEqual([]);

  // Back leads to the form as it was.
  await app.back();
  await app.shows('swap_amount_figure', '0.02');
  await goOn(app);
  const received = await amountIn(app, 'swap_review_receive');
  await app.key('swap_confirm').tap();
  await app.key('swap_deposit_tx').waitFor();
  await waitForEnd();
  await app.shows('swap_outcome_title', 'Swap complete');
  await app.shows('swap_order_received', received);
  expect(await app.overflow()).toEqual([]);

  await app.key('swap_deposit_reset').tap();
  await app.key('swap_history_open').tap();
  await app.shows('swap_status', 'Complete');
  await app.page.getByText(`${received} ETH`).tap();
  await app.key('swap_sheet_close').waitFor();
  expect(await app.overflow()).toEqual([]);
});

test('a deposit that may have left can’t be called off, also after a kill, and is made once', async () => {
  const { app, bitcoin, ethereum, waitForEnd } = await startSwapping();
  await enterAmount(app, '0.02');
  await app.key('swap_destination_field').fill(payee);
  await goOn(app);
  bitcoin.breaks = { method: 'blockchain.transaction.broadcast', when: 'asked' };
  await app.key('swap_confirm').tap();
  await app.key('swap_deposit_outcome_unknown').waitFor();
  await app.kill();
  await app.start();
  await app.enterPin(readyPin);
  await app.key('home_swap').tap();
  await app.key('swap_deposit_outcome_unknown').waitFor();
  expect(await app.key('swap_deposit_cancel').count()).toBe(0);
  expect(await app.overflow()).toEqual([]);
  bitcoin.breaks = null;
  await waitForEnd();
  await app.shows('swap_outcome_title', 'Swap complete');
  expect(await ethereum.received(payee)).toHaveLength(1);
});

test('an order that brings half of what was reviewed is paid only when its figures were read', async () => {
  const { app, swaps } = await startSwapping();
  await enterAmount(app, '0.02');
  await app.key('swap_destination_field').fill(payee);
  await goOn(app);
  await app.key('swap_confirm').waitFor();
  swaps.prices.dollars.set('ETH', 2 * (swaps.prices.dollars.get('ETH') ?? 0));
  await app.key('swap_confirm').tap();
  await app.shows('swap_deposit_failure', /You would receive 0\.\d+ ETH\. You reviewed/);
  await app.key('swap_deposit_order_receive').waitFor();
  expect(await app.overflow()).toEqual([]);

  // Who comes back reads the same, and can still decide.
  await app.back();
  await app.key('home_swap').tap();
  await app.shows('swap_deposit_retry', 'Send 0.02 BTC');
  // The page before may still be on its way out.
  await app.key('swap_deposit_cancel').last().tap();
  await app.key('swap_continue').waitFor();
});

test('ether that somebody sends to the QR code arrives as bitcoins, also when the app is killed meanwhile', async () => {
  const { app, ethereum, swaps, waitForEnd } = await startSwapping();
  await app.key('swap_flip').tap();
  await app.key('swap_rate_fixed').tap();
  await enterAmount(app, '0.5');
  await app.shows('swap_continue', 'Add a refund address');
  // The form has moved to the field that is missing.
  const isFigureSeen = () =>
    app.key('swap_amount_figure').evaluate((figure) => {
      const { height, left, top, width } = figure.getBoundingClientRect();
      return figure.contains(document.elementFromPoint(left + width / 2, top + height / 4));
    });
  await expect.poll(isFigureSeen).toBe(true);
  await app.key('swap_refund_field').fill(payee);
  await app.page.keyboard.press('Enter');
  await app.key('keypad_1').waitFor();
  expect(swaps.requests).not.toContain('create');
  await goOn(app);
  await app.shows('swap_deposit_amount', '0.5 ETH');
  const address = (await readCode(app.key('swap_deposit_code'))) ?? '';
  expect(address).toMatch(/^0x/);
  await ethereum.pay(address, 5n * 10n ** 17n);

  await app.kill();
  await app.start();
  await app.enterPin(readyPin);
  await app.key('home_swap').tap();
  await waitForEnd();
  await app.shows('swap_outcome_title', 'Swap complete');
  expect(swaps.latestOrder?.payout?.amount).toBeGreaterThan(0n);
});

test('ZANO becomes tdUSD and back within one wallet', async () => {
  const { swaps, settings } = await startSwaps({});
  const app = await startApp({ wallets: ['zano'], settings, width: 360, reducesMotion: true });
  swaps.follow(app.dataFolder);
  await app.enterPin(readyPin);
  await app.putAwayPayments();
  await fundAddress(app.dataFolder, await app.addressOf('Zano'), '20', 'ZANO');
  await app.shows('home_assets', /20/);
  const swap = async () => {
    await goOn(app);
    await app.shows('swap_review_destination', 'This wallet');
    const received = await amountIn(app, 'swap_review_receive');
    await app.key('swap_confirm').tap();
    await app.shows('swap_outcome_title', 'Swap complete');
    expect(await app.overflow()).toEqual([]);
    await app.key('swap_deposit_done').tap();
    return received;
  };
  const chooseDollars = async () => {
    await app.key('home_swap').tap();
    await pick(app, 'to', 'TDUSD:ZANO');
  };
  await chooseDollars();
  await enterAmount(app, '5');
  await app.shows('home_assets', await swap());

  // They can be spent when enough blocks have followed.
  const ledger = zanoLedgerOf(app);
  for (let blocks = 0; blocks < unlockConfirmations; blocks += 1) {
    ledger.mine();
  }
  await app.advanceClock(pollMs);
  await chooseDollars();
  await app.key('swap_flip').tap();
  await app.shows('swap_balance', /[1-9]/);
  await app.key('swap_max').tap();
  await swap();
  await app.shows('home_assets', /19\.\d+ ZANO/);
});

test('dollars of an Ethereum wallet go over the bridge', async () => {
  const { chain, settings: ofEthereum } = await startEthereum();
  const { swaps, settings } = await startSwaps({ ethereum: chain });
  const app = await startApp({
    wallets: ['ethereum'],
    settings: { ...settings, ...ofEthereum },
    width: 360,
    reducesMotion: true,
  });
  swaps.follow(app.dataFolder);
  await app.enterPin(readyPin);
  await app.putAwayPayments();
  const own = await app.addressOf('Ethereum');
  await chain.pay(own, 10n ** 18n);
  await chain.mint(usdcOnEthereum.contract ?? '', own, 500_000_000n);
  await chain.mine();
  await app.advanceClock(pollMs);
  await app.shows('home_assets', '1 ETH');

  await app.key('home_swap').tap();
  await pick(app, 'to', 'TDUSD:ZANO');
  await pick(app, 'from', 'USDC:ETH');
  await app.shows('swap_balance', '500');
  await enterAmount(app, '100');
  await app.key('swap_destination_field').fill(unheldAddress('ZANO'));
  expect(await app.overflow()).toEqual([]);
  await goOn(app);
  const received = await amountIn(app, 'swap_review_receive');
  await app.key('swap_confirm').tap();
  await app.shows('swap_creating', 'Sending your deposit…');
  // Nothing leads away from a deposit that is on its way.
  await app.back();
  await app.key('swap_creating').waitFor();
  await expect
    .poll(
      async () => {
        await chain.mine();
        await swaps.advance();
        await app.advanceClock(pollMs);
        return app.key('swap_outcome_title').isVisible();
      },
      { timeout: longestSwapMs },
    )
    .toBe(true);
  await app.shows('swap_order_received', received);
  await app.key('swap_deposit_reset').tap();
  await pick(app, 'to', 'TDUSD:ZANO');
  await app.key('swap_pick_from').tap();
  await app.shows('swap_asset_USDC:ETH', '400');
});
