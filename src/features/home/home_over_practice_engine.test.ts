/*
 * Runs the home's bloc against a local host with its engines and files, while the rest of the
 * device is faked. Each test starts with a freshly created Zano wallet and opens the home on it.
 * The test then pays the wallet from outside, watches for the payment, ends the engine and opens
 * the home again in the session that follows.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { createWalletToken } from '#/core/lifecycle/add/create_wallet';
import { CreateWalletParams } from '#/core/lifecycle/add/create_wallet_params';
import { newWalletIdentity } from '#/core/lifecycle/add/new_wallet_identity';
import { crashEngine } from '#/core/lifecycle/testing/crash_engine';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { walletSnapshotCacheToken } from '#/core/wallet_data/wallet_snapshot_cache';
import { init } from '#/injection_container';
import { initPageServices } from '#/page_services';
import { HostEngines } from '#/platform/engines/host_engines';
import { createFakeDevice } from '#/platform/fake_device';
import { HostFileSystem } from '#/platform/files/host_file_system';
import { sl } from '#/toolkit/locator';
import { payAddress } from '../../../host/engines/zano/pay_address';
import { type LocalHost, startLocalHost } from '../../../host/testing/local_host';
import { initHomeDependencies } from './injection_container';
import { type WalletHomeBloc, walletHomeBlocToken } from './presentation/wallet_home_bloc';
import { WalletHomeLoadRequested, WalletHomeRefreshed } from './presentation/wallet_home_event';

const { tdUsd } = VerifiedAssets;
/**
 * The limit of a single poll. Several slow ones together can still reach the 60 seconds of the
 * whole test.
 */
const patience = { timeout: 20_000 };

let host: LocalHost;
let walletId: string;
beforeEach(async () => {
  host = await startLocalHost();
  const link = await host.connect();
  await init(createFakeDevice({ engines: new HostEngines(link), files: new HostFileSystem(link) }));
  sl.registerOnce(initPageServices);
  sl.registerOnce(initHomeDependencies);
  const identity = newWalletIdentity(CoinType.zano, sl.get(walletRegistryToken), { now: () => 1 });
  await sl.get(createWalletToken).call(new CreateWalletParams({ ...identity, pin: '123456' }));
  walletId = identity.walletId;
});
afterEach(async () => {
  // Locking starts the closing of the wallet. The host has to run until that is done, because
  // engines and files are reached through its link.
  sl.get(walletSessionManagerToken).lock();
  await sl.get(walletSessionManagerToken).pendingCloses;
  await host.stop();
  sl.reset();
});

/** As the page does for each session. */
async function openHome(): Promise<WalletHomeBloc> {
  // The locator makes a new bloc with each call, bound to the wallet that is open at that moment,
  // so the caller has to close it.
  const home = sl.get(walletHomeBlocToken, walletId);
  home.add(new WalletHomeLoadRequested());
  await expect.poll(() => home.state.syncStatus, patience).toBeInstanceOf(SyncedSyncStatus);
  // What comes after the first complete reading is new.
  const snapshots = sl.get(walletSnapshotCacheToken);
  // A payment made before this baseline would be taken for an old one and never be told.
  await expect.poll(() => snapshots.readTransfers(walletId), patience).not.toBeNull();
  return home;
}

test.skipIf(process.platform === 'win32')(
  "a stranger's payment is told, and the home comes back after the end of the engine",
  async () => {
    const session = sl.get(walletSessionManagerToken);
    const home = await openHome();
    const address = (await session.wallet?.getAddress()) ?? '';
    // The next reading already says nothing of it.
    const told: WalletTransfer[] = [];
    // Collected from the stream, since polling the state could miss the one that carries the
    // payment.
    home.stream.listen(({ newIncoming }) => void (newIncoming && told.push(newIncoming)));
    await payAddress(host.dataFolder, { address, amount: '2.5', ticker: 'tdUSD', comment: 'Thank you' });
    await expect
      .poll(() => {
        // Each round of the poll asks for another reading. The expected list has exactly one
        // entry, so a payment told twice would fail here.
        home.add(new WalletHomeRefreshed({ syncFirst: false }));
        return told;
      }, patience)
      .toMatchObject([{ assetId: tdUsd.id, amount: 25_000n, comment: 'Thank you' }]);
    // 2.5 tdUSD at four decimals is 25,000 atomic units, all of it still locked.
    expect(home.state.lockedBalance?.locked).toMatchObject([{ asset: tdUsd, amount: 25_000n }]);

    const stopped = session.wallet;
    await crashEngine(CoinType.zano);
    // While no wallet is open, the old one stands in for it, so the poll ends only when a
    // different wallet object is there.
    await expect.poll(() => session.wallet ?? stopped, patience).not.toBe(stopped);
    // This bloc belongs to the session that has ended; the new session needs one of its own.
    home.close();
    const next = await openHome();
    // The payment has to survive the end of the engine.
    expect(next.state.balances.get(tdUsd.id)?.total).toBe(25_000n);
    next.close();
  },
  60_000,
);
