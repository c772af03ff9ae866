/*
 * Follows the home through an incoming payment and through the opening of another wallet. The
 * first test holds the ledger's blocks and mines them itself, so each count of confirmations is
 * known. The second slows the opening, kills the engine and damages the stored snapshots, and
 * expects the home to come back each time.
 */
import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { crashEngine } from '#/core/lifecycle/testing/crash_engine';
import { fundAddress } from '../host/engines/zano/fund_address';
import { payAddress } from '../host/engines/zano/pay_address';
import { pullDown } from './driver/pull_down';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';
import { zanoLedgerOf } from './driver/zano_ledger';

test("a stranger's payment sounds and confirms before the user's eyes, and its lock goes by itself", async () => {
  const app = await startApp({ wallets: ['zano'], width: 360 });
  const ledger = zanoLedgerOf(app);
  // With no new blocks the payment stays at 0 of 10 until the test mines some.
  await ledger.holdBlocks();
  await app.enterPin(readyPin);
  await app.showsName('Zano Wallet');
  const address = await app.addressOf('Zano'); // What the home offers comes while it is out of sight.
  // Listening starts before the payment, as the request for the sound could otherwise be over
  // already.
  const sound = app.page.waitForRequest(/\/sounds\/received\.mp3$/);
  await payAddress(app.dataFolder, {
    address,
    amount: '12',
    ticker: 'ZANO',
    comment: 'Thanks for the lunch',
  });
  await pullDown(app);
  await sound;
  await app.shows('incoming_payment_amount', '+12 ZANO');
  await app.shows('incoming_payment_status', '0 of 10');
  expect(await app.overflow()).toEqual([]);

  await ledger.mine(3);
  // Moves the clock on, so the app notices the new blocks without a real wait.
  await app.advanceClock(15_000);
  await app.shows('incoming_payment_status', '3 of 10');
  await app.key('incoming_payment_done').tap();
  // The newest payment can be read above the tab bar, whatever stands above it.
  await app.key('alias_banner_register').waitFor();
  const newest = await app.page.locator('[data-key^="tx_row_"]').first().boundingBox();
  const tabs = await app.key('floating_tab_0').boundingBox();
  // The row's lower edge must lie above the tab bar; without a tab bar the limit is 0 and the
  // check fails.
  expect((newest?.y ?? 999) + (newest?.height ?? 0)).toBeLessThan(tabs?.y ?? 0);
  await app.key('home_locked_badge').tap();
  await app.shows('locked_amounts', /12\s.?ZANO.? locked/);
  await app.shows('locked_eta', 'Unlocks in');
  expect(await app.overflow()).toEqual([]);
  // With the 3 blocks from before these make 10, and the lock has to go without any tap.
  await ledger.mine(7);
  await app.advanceClock(15_000);
  await app.key('locked_amounts').waitFor({ state: 'detached' });
  expect(await app.key('home_locked_badge').count()).toBe(0);
});

test('another wallet shows its last figures while it opens, also after damage, and a killed engine comes back', async () => {
  const app = await startApp({ wallets: ['monero', 'zano'], width: 360 });
  // While the wallet is still opening, its amount from last time must already be there.
  const isOpening = async () => {
    await app.shows('home_sync_chip', 'Opening wallet…');
    await app.shows('home_assets', '5 ZANO');
    expect(await app.overflow()).toEqual([]);
  };
  const isOpen = async () => {
    await app.showsName('Zano Wallet');
    await app.shows('home_assets', '5 ZANO');
  };
  await app.enterPin(readyPin);
  await fundAddress(app.dataFolder, await app.addressOf('Zano'), '5', 'ZANO');
  await pullDown(app);
  await isOpen();
  await app.key('floating_tab_1').tap();
  // It is one of the last in the list, which is longer than the screen.
  const placeOf = async (key: string) => (await app.key(key).boundingBox())?.y ?? 0;
  // Polled until the list has scrolled the active row above the tab bar, where it is in sight.
  await expect.poll(() => placeOf('wallet_row_active')).toBeLessThan(await placeOf('floating_tab_1'));
  await app.key('chain_row_monero').tap();
  await app.text('Monero Wallet').tap();
  await app.shows('home_assets', 'Monero');
  // Until it is open, no other one can be.
  await app.key('home_sync_chip').filter({ hasNotText: 'Opening wallet…' }).waitFor({ timeout: 30_000 });

  // Opening now takes three seconds longer, enough to look at the home and the receive page
  // meanwhile.
  await app.configureEngine('zano', { delays: { ZANO_PlainWallet_open: 3_000 } });
  await app.key('floating_tab_1').tap();
  await app.overflow(); // Waits until the page has come to rest.
  await app.text('Zano Wallet').tap(); // Its chain is still unfolded.
  await isOpening();
  await app.key('home_receive').tap();
  await app.key('receive_address_full').waitFor();
  await app.back();
  await isOpen();

  // Nothing is tapped after the engine is killed: the app has to open the wallet again by itself.
  await crashEngine(CoinType.zano, app.host.processId);
  await isOpening();
  await isOpen();

  const { preferences } = await app.openBridge();
  const snapshots = [...(await preferences.load())].filter(([key]) => key.startsWith('wallet_snapshot_'));
  // Without a stored snapshot the damage below would test nothing.
  expect(snapshots).not.toEqual([]);
  for (const [key] of snapshots) {
    // JSON that breaks off in the middle can't be parsed, so the figures must come from the wallet
    // itself after the reload.
    await preferences.write(key, { kind: 'string', value: '[{"asset":{"id":5}},' });
  }
  await app.reload();
  await app.enterPin(readyPin);
  await isOpen();
});
