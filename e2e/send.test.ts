/*
 * Sends Zano payments through the whole app and counts on the practice ledger what really left.
 * One test, run in two ways, interrupts a payment that the ledger has but the app doesn't know of
 * yet; the other pays between two wallets on one phone, by alias and by address. `openReview`
 * prepares the first up to an enabled confirm button, and taps twice on the way to show that a
 * hasty second tap sends nothing.
 */
import { expect, test } from 'vitest';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { fundAddress } from '../host/engines/zano/fund_address';
import { walletKeysOf } from '../host/engines/zano/wallet_keys';
import { startServer } from '../practice/servers/start_server';
import { PracticeNode } from '../practice/zano/practice_node';
import type { App } from './driver/app';
import { enterPayee } from './driver/enter_payee';
import { readPhrase } from './driver/phrases';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';
import { zanoLedgerOf } from './driver/zano_ledger';

const { address: payee } = walletKeysOf(new Uint8Array(32).fill(7));

/** How often the payee was paid, whatever the app says. */
async function payments(app: App): Promise<number> {
  const ledger = zanoLedgerOf(app);
  await ledger.height();
  return ledger.transactionsOf(payee).length;
}

/** A wallet with a dollar token and the coin for its fees, and the review of a payment of 3 of them. */
async function openReview(): Promise<App> {
  const app = await startApp({ wallets: ['zano'], width: 360 });
  await app.enterPin(readyPin);
  await app.putAwayPayments();
  const address = await app.addressOf('Zano');
  await fundAddress(app.dataFolder, address, '5', 'ZANO');
  await fundAddress(app.dataFolder, address, '10', 'tdUSD');
  await app.key('home_send').tap();
  await enterPayee(app, payee);
  await app.key('keypad_3').tap();
  // Playwright passes the function to the page as source text, so it can use nothing from this
  // module.
  await app.key('send_review').evaluate(tapTwice);
  await app.key('send_review_amount').filter({ hasText: '3' }).waitFor();
  // The review still stands and can be confirmed, so the second tap did not set off the payment.
  await app.key('send_confirm').and(app.page.locator(':enabled')).waitFor();
  return app;
}

/** Runs in the page. The second tap comes when another button stands there, which nobody has read yet. */
async function tapTwice(button: HTMLElement): Promise<void> {
  // Measured before the click, because a button that has left the document has no place anymore.
  const { left, top, width, height } = button.getBoundingClientRect();
  button.click();
  // Looks once per frame until the button is gone, and only then taps what has taken its spot.
  while (button.isConnected) {
    await new Promise(requestAnimationFrame);
  }
  const next = document.elementFromPoint(left + width / 2, top + height / 2);
  // The event bubbles, so listeners further up the tree hear it like a real click.
  next?.dispatchEvent(new MouseEvent('click', { bubbles: true }));
}

test.each([
  [
    'the host is killed',
    async (app: App) => {
      await app.kill();
      await app.start();
    },
  ],
  [
    'the app locks',
    async (app: App) => {
      await app.background();
      // Three minutes are beyond the two after which the app locks.
      await app.advanceClock(180_000);
      await app.resume();
    },
  ],
])('when %s on the way, the user is told, and has paid once', async (_, interrupt) => {
  const app = await openReview();
  // Holds the sending for 4 seconds, which leaves time to interrupt it.
  await app.configureEngine('zano', { delays: { send_transaction: 4_000 } });
  await app.key('send_confirm').tap();
  await app.shows('send_confirm', 'Sending…');
  await app.back();
  // From here the money is gone while the app still waits for its answer, and this is the gap the
  // interruption must hit.
  await expect.poll(() => payments(app)).toBe(1);
  // Going back must not have closed the review while the payment was on its way.
  await app.shows('send_confirm', 'Sending…');
  await interrupt(app);

  await app.enterPin(readyPin);
  await app.putAwayPayments();
  await app.text('whether it went through').waitFor();
  await app.page.getByRole('button', { name: 'Activity' }).tap();
  await app.page
    .locator('[data-route="history"] [data-key^="tx_row_"]')
    .filter({ hasText: '-3 tdUSD' })
    .waitFor();
  // Counted again after the return, since unlocking and looking at the history must not send it a
  // second time.
  expect(await payments(app)).toBe(1);
});

/** Turns from one of the phone's two wallets to the other. */
async function switchWallet(app: App): Promise<void> {
  await app.key('floating_tab_1').tap();
  // With more than two wallets this would match several rows, and the tap would fail.
  await app.page.locator('[data-key^="wallet_row_"]:not([data-key="wallet_row_active"])').tap();
}

test('one wallet pays another by alias and by address, and that one reads the note', async () => {
  const node = await startServer(new PracticeNode());
  const app = await startApp({ wallets: ['zano'], settings: { ZANO_NODES: node.url }, width: 360 });
  // The node starts first because the app's settings need its URL, but it can follow the app's
  // folder only once the app has one.
  node.follow(app.dataFolder);
  await app.enterPin(readyPin);
  const payer = await app.addressOf('Zano');
  // The first payment locks one of them for a while.
  await fundAddress(app.dataFolder, payer, '5', 'ZANO');
  await fundAddress(app.dataFolder, payer, '5', 'ZANO');
  await fundAddress(app.dataFolder, payer, '10', 'tdUSD');
  await app.key('floating_tab_1').tap();
  await app.key('chain_manage_zano').tap();
  await app.key('wallets_create').tap();
  await app.showsName('Zano 2');
  await readPhrase(app, readyPin); // Else the app asks for it when the money is there.
  const receiver = await app.addressOf('Zano');
  // Registers the alias straight on the ledger, without moving coins, so that the payer can find
  // it.
  await zanoLedgerOf(app).submit({ inputs: [], outputs: [], payer: receiver, alias: 'bob777' }, 10);
  // The new wallet is the open one after its creation; the money lies in the first.
  await switchWallet(app);

  await app.key('home_send').tap();
  await enterPayee(app, '@bob777');
  await app.key('keypad_3').tap();
  await app.key('send_review').tap();
  await app.key('send_review_recipient_name').filter({ hasText: '@bob777' }).waitFor();
  await app.key('send_review_note').fill('For the boat');
  await app.key('send_review_share_toggle').tap();
  expect(await app.overflow()).toEqual([]);
  await app.key('send_confirm').tap();
  await app.key('send_success_status').filter({ hasText: 'Pending' }).waitFor();
  expect(await app.overflow()).toEqual([]);

  await app.key('send_success_send_another').tap();
  await enterPayee(app, receiver);
  // The first payment went out in tdUSD without a choice, so ZANO has to be picked here.
  await app.key('send_asset').tap();
  await app.key(`send_asset_${VerifiedAssets.zano.id}`).tap();
  await app.key('keypad_2').tap();
  await app.key('send_review').tap();
  // It is one of the phone's own wallets.
  await app.key('send_review_recipient_name').filter({ hasText: 'Zano 2' }).waitFor();
  await app.key('send_confirm').tap();
  // Amount and ticker run together in the text of this element.
  await app.key('send_success_amount').filter({ hasText: '2ZANO' }).waitFor();
  await app.key('send_success_done').tap();

  await switchWallet(app);
  // The receiving wallet now goes by its alias and no longer by "Zano 2".
  await app.showsName('@bob777');
  await app.key('home_view_all').tap();
  const row = (amount: string) =>
    app.page.locator('[data-route="history"] [data-key^="tx_row_"]').filter({ hasText: amount });
  await row('+2 ZANO').waitFor();
  // The note was written on the payment of 3 tdUSD, so that row has to be opened to read it.
  await row('+3 tdUSD').tap();
  await app.text('For the boat').waitFor();
});
