/*
 * Pays Bitcoin and Ethereum addresses from a Zano wallet through a local bridge and checks both
 * what the app says and what the payee gets. `startPaying` joins the app, three chains and the
 * bridge, and the returned `goOn` moves all of them one step. Nothing advances otherwise, so each
 * test repeats `goOn` until a payment is through. Lost answers, a kill and a repeated bill show
 * that the payee is still paid once.
 */
import { expect, test } from 'vitest';
import { fundAddress } from '../host/engines/zano/fund_address';
import { LocalChain } from '../practice/bitcoin/local_chain/local_chain';
import { startEthereum } from '../practice/ethereum/start_ethereum';
import { startSwaps } from '../practice/swaps/start_swaps';
import { unheldAddress } from '../practice/swaps/unheld_address';
import { zanoOf } from './chains/zano';
import type { App } from './driver/app';
import { cameraBefore } from './driver/code_video';
import { enterAmount } from './driver/enter_amount';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';
import { zanoLedgerOf } from './driver/zano_ledger';

const usdc = '0xa0b86991c6218b36c1d19d4a2e9eb0ce3606eb48';
const pollMs = 15_000;

interface World {
  /** Stands before the camera. */
  readonly code?: string;
}

/** A Zano wallet with 100 tdUSD, and the bridge, which pays out on both chains. */
async function startPaying({ code }: World = {}) {
  const { chain: ethereum } = await startEthereum();
  const bitcoin = new LocalChain();
  const { swaps, settings } = await startSwaps({ bitcoin, ethereum });
  const app = await startApp({
    wallets: ['zano'],
    settings,
    width: 360,
    reducesMotion: true,
    camera: code && (await cameraBefore(code)),
  });
  // The bridge needs the app's data folder, so it can follow only once the app has started, and it
  // does so before any money is there.
  swaps.follow(app.dataFolder);
  await app.enterPin(readyPin);
  await app.putAwayPayments();
  const address = await app.addressOf('Zano');
  await fundAddress(app.dataFolder, address, '5', 'ZANO');
  await fundAddress(app.dataFolder, address, '100', 'tdUSD');
  // Tests begin only when the wallet has seen its tdUSD; otherwise a payment could fail for want
  // of funds.
  await app.shows('home_assets', /100/, 20_000);
  /** Blocks come, and the bridge goes on. */
  const goOn = async () => {
    // The order carries news along: blocks come first, the bridge acts on them, and the clock then
    // moves by one poll so that the app asks afterwards.
    await zanoLedgerOf(app).mine();
    bitcoin.mine();
    await ethereum.mine();
    await swaps.advance();
    await app.advanceClock(pollMs);
  };
  return { app, bitcoin, ethereum, goOn, swaps };
}

/** Its label changes with each answer, so it is waited for until it can be pressed. */
const press = (app: App, key: string) => app.key(key).and(app.page.locator(':enabled')).tap();

/** Runs in the page: whether a tap reaches the button as soon as another total stands above it. */
function hitsNewTotal(): Promise<boolean> {
  const find = (key: string) => document.querySelector(`[data-key="private_pay_${key}"]`);
  // The total as it stands at the call. The review has to be open by then, or the first total to
  // appear would pass for a new one.
  const before = find('review_cost')?.textContent;
  return new Promise((resolve) => {
    const look = () => {
      const [cost, button] = [find('review_cost')?.textContent, find('confirm')];
      // Looks again at each frame until both elements are there and the total differs from the one
      // before.
      if (!cost || !button || cost === before) {
        requestAnimationFrame(look);
        return;
      }
      // Asks which element lies at the middle of the button: with x 20 and width 320 that is at
      // 180. Anything that covers this point makes the answer false.
      const { height, width, x, y } = button.getBoundingClientRect();
      resolve(button.contains(document.elementFromPoint(x + width / 2, y + height / 2)));
    };
    look();
  });
}

test('a shop’s code for 25 USDC is scanned and paid, and everything says the same', async () => {
  const shop = unheldAddress('ETH');
  const code = `ethereum:${usdc}@1/transfer?address=${shop}&uint256=25000000`;
  const { app, ethereum, goOn } = await startPaying({ code });
  await app.key('home_scan').tap();
  await app.shows('private_pay_amount_figure', '25 USDC');
  expect(await app.overflow()).toEqual([]);
  await press(app, 'private_pay_review');
  await app.shows('private_pay_review_amount', '25 USDC');
  expect(await app.overflow()).toEqual([]);

  // Back leads to the form as it was.
  await app.back();
  await press(app, 'private_pay_review');
  // Read from the second review, the one that is confirmed, and compared at the end with what the
  // app says was paid.
  const cost = await app.key('private_pay_review_cost').innerText();
  await press(app, 'private_pay_confirm');
  await app.shows('private_pay_status_title', 'Private Paying…');
  expect(await app.overflow()).toEqual([]);
  await expect
    .poll(async () => {
      // Each poll moves the chains and the bridge one step before it reads the title, so the
      // payment gets on only as long as the poll asks.
      await goOn();
      return app.key('private_pay_status_title').innerText();
    })
    .toBe('Paid');
  // The whole list is compared, so a second payment would fail here just as a wrong amount would.
  expect((await ethereum.received(shop)).map(({ amount }) => amount)).toEqual([25_000_000n]);
  await app.shows('private_pay_status_amount', '25 USDC');
  await app.shows('private_pay_status_paid', cost);
  expect(await app.overflow()).toEqual([]);
  await app.key('private_pay_done').tap();

  // The same payment has to be found in the history, on its own page and among the swaps.
  await app.key('home_view_all').tap();
  const payment = app.page
    .locator('[data-route="history"] [data-key^="tx_row_"]')
    .filter({ hasText: 'Private Pay' });
  await payment.filter({ hasText: '25 USDC on Ethereum' }).tap();
  await app.page.locator('[data-route="transactionDetail"]').filter({ hasText: '25 USDC' }).waitFor();
  // Once from the payment to the history and once more to the home screen, where the swap button
  // is.
  await app.back();
  await app.back();
  await app.key('home_swap').tap();
  await app.key('swap_history_open').tap();
  await app.text('Private Pay · 25 USDC').waitFor();
});

test('when nobody answers a payment and the app is killed, the payee is paid once, and the payment is found again', async () => {
  const { app, bitcoin, goOn, swaps } = await startPaying();
  const zano = zanoOf(app);
  const payee = unheldAddress('BTC');
  await app.key('home_send').tap();
  await app.key('send_recipient_row').tap();
  await app.key('send_destination').fill(payee);
  // Nobody chose a coin: BTC follows from the address alone.
  await app.shows('private_pay_token', 'BTC');
  await enterAmount(app, '0.0005');
  await press(app, 'private_pay_review');
  await app.key('private_pay_confirm').waitFor();

  // Whoever taps in the moment in which the price rises has not read it.
  const isHit = app.page.evaluate(hitsNewTotal);
  // The page has been watching the total since the line above, which isn't awaited yet. Started
  // after the price change, it could miss the moment.
  swaps.prices.dollars.set('BTC', (swaps.prices.dollars.get('BTC') ?? 0) * 1.1);
  // Two polls of 15 seconds, so that the app asks for the price again.
  await app.advanceClock(30_000);
  expect(await isHit).toBe(false);
  await app.shows('private_pay_review_notice', 'The price changed.');

  // Set before the tap, so that the answer to this very payment is lost and the app can't tell
  // whether it was sent.
  await zano.loseAnswers();
  await press(app, 'private_pay_confirm');
  await app.shows('private_pay_status_title', 'Checking…', 30_000);
  expect(await app.overflow()).toEqual([]);
  await app.kill();
  // The answers return before the new start, so the app can find out what became of the payment.
  await zano.findAnswers();

  await app.start();
  await app.enterPin(readyPin);
  for (let step = 0; step < 4; step += 1) {
    await goOn();
  }
  // 0.0005 BTC is 50,000 satoshis, and the list has one entry: the restart did not pay again.
  expect((await bitcoin.received(payee)).map(({ amount }) => amount)).toEqual([50_000n]);
  await app.key('home_swap').tap();
  await app.key('swap_history_open').tap();
  await app.text('Private Pay · 0.0005 BTC').waitFor();
  await app.shows('swap_status', 'Complete');
  await app.back();
  await app.back();
  await app.key('home_view_all').tap();
  await app.page
    .locator('[data-route="history"] [data-key^="tx_row_"]')
    .filter({ hasText: '0.0005 BTC on Bitcoin' })
    .waitFor();
});

test('the same bill is paid once, although each of its orders has another address', async () => {
  const { app, bitcoin, goOn } = await startPaying();
  const zano = zanoOf(app);
  const payee = unheldAddress('BTC');
  // Goes from the home screen to the confirmation with the same payee and amount each time, which
  // makes it the same bill.
  const confirm = async () => {
    await app.key('home_send').tap();
    await app.key('send_recipient_row').tap();
    await app.key('send_destination').fill(payee);
    await app.shows('private_pay_token', 'BTC');
    await enterAmount(app, '0.0004');
    await press(app, 'private_pay_review');
    await press(app, 'private_pay_confirm');
  };
  await zano.loseAnswers();
  await confirm();
  await app.shows('private_pay_status_title', 'Checking…', 30_000);
  // The first payment is left in doubt just long enough to show "Checking…"; the rounds below then
  // let it go through.
  await zano.findAnswers();
  await app.key('private_pay_done').tap();
  for (let step = 0; step < 12; step += 1) {
    await goOn(); // The change of the first can be spent.
  }
  await confirm();
  await app.text('You have sent a payment for this before').waitFor();
  expect(await app.overflow()).toEqual([]);
  // Counted after the second confirmation, so the one payment is the first.
  expect(await bitcoin.received(payee)).toHaveLength(1);
});

test('codes that nobody can pay are refused in a sentence that says what to do', async () => {
  const { app } = await startPaying();
  // Goes through the real clipboard and the app's own button, as a user would.
  const paste = async (text: string) => {
    await app.page.evaluate((text) => navigator.clipboard.writeText(text), text);
    await app.page.getByRole('button', { name: 'Paste' }).tap();
  };
  await app.key('home_send').tap();
  await app.key('private_pay_switch').tap();
  await app.key('private_pay_intro_done').tap();
  const payee = unheldAddress('ETH');
  // Three kinds of fault: a chain id other than 1, a scheme that isn't accepted, and an address
  // without its last character. Each is matched with a part of its sentence.
  const refusals = {
    [`ethereum:${payee}@8453`]: 'Switch it to Ethereum, then scan the new code.',
    [`bnb:${payee}`]: "That isn't a payment code",
    [`bitcoin:${unheldAddress('BTC').slice(0, -1)}`]: "That isn't a valid Bitcoin address",
  };
  for (const [code, words] of Object.entries(refusals)) {
    await paste(code);
    await app.shows('private_pay_recipient_status', words);
    expect(await app.overflow()).toEqual([]);
    // Empties the field, so that the next status belongs to the next code.
    await app.page.getByRole('button', { name: 'Clear recipient' }).tap();
  }
  // An address on Zano is paid in the ordinary way.
  await paste('@alice');
  await app.key('send_recipient_row').waitFor();
});
