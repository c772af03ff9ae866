/*
 * Runs the app's Zcash wallets over practice engines in a local host, through payments, restoring,
 * shielding, migration and a lost network. Each test gets a new host, a fake device linked to it
 * and a block every half second. Coins come from outside, through the ledger in the host's data
 * folder, and the wallets have to notice them by themselves. Since blocks and scans take real
 * time, most balances are waited for, not read at once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { NetworkException } from '#/core/error/exceptions';
import { ZcashSendOptions } from '#/core/wallet/chain_send_options';
import { estimateZcashRestoreHeight } from '#/core/wallet/estimate_zcash_restore_height';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import { SaplingParams } from '#/core/wallet/zcash/sapling_params';
import { ZcashCore } from '#/core/wallet/zcash/zcash_core';
import { ZcashEngines } from '#/core/wallet/zcash/zcash_engines';
import { ZcashWallet } from '#/core/wallet/zcash/zcash_wallet';
import { HostEngines } from '#/platform/engines/host_engines';
import { createFakeDevice } from '#/platform/fake_device';
import { HostFileSystem } from '#/platform/files/host_file_system';
import { createAppPaths } from '../../storage/app_paths';
import { type LocalHost, startLocalHost } from '../../testing/local_host';
import { Ledger } from './ledger';
import { ledgerPath } from './ledger_path';
import { fundAddress } from './pay_address';
import type { PracticeSettings } from './practice_settings';

/**
 * Amounts are in zatoshi, of which one ZEC has 100,000,000.
 */
const zec = 100_000_000n;
/**
 * Milliseconds. A single wait may take 20 seconds, well within the 60 that a whole test has.
 */
const patience = { timeout: 20_000, interval: 50 };
const asset = nativeAsset(CoinType.zcash);

let host: LocalHost;
let walletAt: (name: string) => ZcashWallet;
beforeEach(async () => {
  host = await startLocalHost();
  await connect();
  await configure({});
});
afterEach(() => host.stop());

/** Starts the page's part anew. */
async function connect(): Promise<void> {
  const link = await host.connect();
  const device = createFakeDevice({ engines: new HostEngines(link), files: new HostFileSystem(link) });
  const clock = { now: () => Date.now(), elapsed: () => performance.now() };
  const { files, http, jobs } = device;
  const engines = new ZcashEngines(device.engines, files.folders.applicationSupport);
  const core = new ZcashCore(engines, jobs, new SaplingParams(engines, { files, http, paramFiles: [] }));
  const services = { core, clock, files, nodeUrl: 'https://node.test:443', nodeFailover: async () => null };
  // Wallets of one name share a file, so a test must close the first before it opens another on
  // it.
  walletAt = (name) => new ZcashWallet({ path: `/support/${name}`, password: 'a password' }, services);
}

/**
 * The block time comes first, so a test can replace it. Tests call this with an empty object to
 * end the failures that they set before.
 */
const configure = (settings: PracticeSettings) =>
  host.control('engines.configure', { engine: 'zcash', settings: { blockTime: 500, ...settings } });

async function synced(wallet: ZcashWallet): Promise<void> {
  await wallet.startSync();
  await vi.waitUntil(() => wallet.currentSyncStatus instanceof SyncedSyncStatus, patience);
}

const balanceOf = async (wallet: ZcashWallet) => (await wallet.getBalances()).get(asset.id);
/**
 * Waits for the exact amount, so balances on the way there, such as while change is not yet mined,
 * are passed over.
 */
const isUnlocked = (wallet: ZcashWallet, amount: bigint) =>
  vi.waitUntil(async () => (await balanceOf(wallet))?.unlocked === amount, patience);
/**
 * Relies on the history beginning with the latest transfer.
 */
const newest = async (wallet: ZcashWallet) =>
  (await wallet.getTransfersPage({ limit: 10, offset: 0 })).transfers[0];

const order = (destination: string, amount: bigint) => ({
  asset,
  amount,
  destination,
  feeRate: 0,
  options: new ZcashSendOptions(),
});

test('wallets pay each other from every pool, to the last coin, and are restored by a date', async () => {
  const today = new Date();
  const [alice, bob] = [walletAt('alice'), walletAt('bob')];
  // Only the first phrase is kept: alice is the one who is restored later.
  const [phrase] = await Promise.all([alice.generate(), bob.generate()]);
  await Promise.all([synced(alice), synced(bob)]);
  const addresses = await alice.receiveAddresses();
  // One ZEC to each of three addresses, which gives the 3 ZEC awaited below.
  for (const address of addresses.values()) {
    await fundAddress(host.dataFolder, { address, amount: '1' });
  }
  await isUnlocked(alice, 3n * zec);

  const rent = await alice.buildRatePricedTransfer({
    ...order(await bob.getAddress(), zec / 2n),
    comment: 'rent',
  });
  // Half a ZEC is covered by one pool, so the coins in the others stay where they are.
  expect(rent).toMatchObject({ sourcePools: ['ironwood'], amount: zec / 2n, fee: 10_000n });
  const txId = await rent.commit();
  expect(await newest(alice)).toMatchObject({ txId, amount: zec / 2n, feeAtomic: 10_000n, comment: 'rent' });
  await vi.waitUntil(async () => (await newest(bob))?.txId === txId, patience);
  expect(await newest(bob)).toMatchObject({ amount: zec / 2n, comment: 'rent' });
  await isUnlocked(bob, zec / 2n);
  // Of 3 ZEC, 0.5 went to bob and 0.0001 to the fee, which leaves 2.4999.
  await isUnlocked(alice, (5n * zec) / 2n - 10_000n);

  // With `sweep` the amount of 0 is not what is sent: all that is left goes, less the fee.
  // Transparent coins take part because the options ask for them.
  const rest = await alice.buildRatePricedTransfer({
    ...order(await bob.getAddress(), 0n),
    options: new ZcashSendOptions({ includeTransparentFunds: true }),
    sweep: true,
  });
  expect(rest.sourcePools).toEqual(['transparent', 'sapling', 'ironwood']);
  expect(rest.prerequisite).not.toBeNull();
  // Has to be done before the commit; the payment from Ironwood alone was committed without such a
  // step.
  await rest.fulfilPrerequisite();
  expect(rest.prerequisite).toBeNull();
  await rest.commit();
  // Bob's 0.5 and alice's 2.4999 less the second fee: the 3 ZEC less both fees.
  await isUnlocked(bob, 3n * zec - 10_000n - rest.fee);
  expect((await balanceOf(alice))?.total).toBe(0n);
  const history = (await alice.getTransfersPage({ limit: 10, offset: 0 })).transfers;
  await Promise.all([alice.close(), bob.close()]);

  // Only ids and amounts are compared, so a difference in other fields, such as a comment, would
  // not show.
  const plain = (transfers: typeof history) => transfers.map(({ txId: id, amount }) => [id, amount]);
  const restoredFrom = async (restoreHeight: number) => {
    // The height is part of the name, so restores from different heights don't meet in one file.
    const again = walletAt(`from ${restoreHeight}`);
    await again.restore({ seed: phrase, passphrase: '', restoreHeight, derivation: null });
    expect(await again.receiveAddresses()).toEqual(addresses);
    await synced(again);
    const found = async () => plain((await again.getTransfersPage({ limit: 10, offset: 0 })).transfers);
    return { again, found };
  };
  const inTenDays = new Date(today.getTime() + 10 * 86_400_000);
  // Even a date that lies ahead must lead to a height from which the whole history is found.
  for (const date of [today, inTenDays]) {
    const { again, found } = await restoredFrom(estimateZcashRestoreHeight(date));
    expect(await found()).toEqual(plain(history));
    await again.close();
  }
  // Restored from the ledger's present height, the wallet begins after all payments and finds
  // none. Only `rescan` goes back far enough to bring them up.
  const { again, found } = await restoredFrom(
    await new Ledger(createAppPaths(host.dataFolder).resolve(ledgerPath)).height(),
  );
  expect(await found()).toEqual([]);
  await again.rescan();
  await vi.waitUntil(() => again.currentSyncStatus instanceof SyncedSyncStatus, patience);
  expect(await found()).toEqual(plain(history));
  await again.close();
}, 60_000);

test('transparent funds are shielded, old notes are moved step by step', async () => {
  const wallet = walletAt('wallet');
  await wallet.generate();
  await synced(wallet);
  const addresses = await wallet.receiveAddresses();
  await fundAddress(host.dataFolder, { address: addresses.get('transparent') ?? '', amount: '1' });
  // Goes into Orchard, so that there is an old note to migrate.
  await fundAddress(host.dataFolder, { address: await wallet.getAddress(), amount: '2', intoOrchard: true });
  await isUnlocked(wallet, 3n * zec);
  const shield = await wallet.stageShield();
  // The fee comes out of the shielded coin: 1 ZEC becomes 0.9999.
  expect(shield).toMatchObject({ amount: zec - 10_000n, fee: 10_000n });
  await shield.commit();
  expect(await newest(wallet)).toMatchObject({ purpose: 'shield' });
  // What was just shielded is not counted as an old note; only the 2 ZEC in Orchard are.
  expect(await wallet.migrationStatus()).toMatchObject({ notesLeft: 1, amountLeft: 2n * zec });
  expect(await wallet.runMigrationStep()).toEqual({ kind: 'migrate', amount: 10_000n });
  // The fee of 10,000 is gone twice by now, once for the shielding and once for the migration.
  await isUnlocked(wallet, 3n * zec - 20_000n);
  expect(await wallet.poolBalances()).toEqual(
    new Map([
      ['transparent', 0n],
      ['sapling', 0n],
      ['orchard', 0n],
      ['ironwood', 3n * zec - 20_000n],
    ]),
  );
  expect(await wallet.migrationStatus()).toMatchObject({ notesLeft: 0, progress: 1 });
  await wallet.close();
}, 60_000);

test('a plan whose answer is lost keeps no notes, and a lost network is told as one', async () => {
  const wallet = walletAt('wallet');
  await wallet.generate();
  await synced(wallet);
  const address = await wallet.getAddress();
  await fundAddress(host.dataFolder, { address, amount: '1' });
  await isUnlocked(wallet, zec);
  const build = () => wallet.buildRatePricedTransfer(order(address, zec / 2n));
  // The engine does its work and fails only then, so it has made a plan that the wallet was never
  // told of.
  await configure({ lostAnswers: { prepare: 'connection reset' } });
  await expect(build()).rejects.toThrow('Could not build the transaction: connection reset');
  await configure({});
  // The wallet has received a single payment, so this could not be built if the lost plan still
  // held its note.
  await (await build()).discard();
  await configure({ lostNodes: 'all' });
  // The type matters here: a network that is gone must not look like a transaction that could not
  // be built.
  await expect(build()).rejects.toBeInstanceOf(NetworkException);
  await wallet.close();
}, 60_000);

test('without a network every way to move coins says so, and leaves none locked', async () => {
  const wallet = walletAt('wallet');
  await wallet.generate();
  await synced(wallet);
  const addresses = await wallet.receiveAddresses();
  await fundAddress(host.dataFolder, { address: addresses.get('transparent') ?? '', amount: '1' });
  await fundAddress(host.dataFolder, { address: await wallet.getAddress(), amount: '1', intoOrchard: true });
  await isUnlocked(wallet, 2n * zec);
  // Staged while the network is still there, so that the failure strikes the commit and not the
  // staging.
  const reviewed = await wallet.stageShield();
  await configure({ lostNodes: 'all' });
  await expect(reviewed.commit()).rejects.toBeInstanceOf(NetworkException);
  await reviewed.discard();
  await expect(wallet.stageShield()).rejects.toBeInstanceOf(NetworkException);
  await expect(wallet.runMigrationStep()).rejects.toBeInstanceOf(NetworkException);
  await configure({});
  // Both ways need the coins that the failed attempts were after, so they succeed only if none
  // stayed locked.
  await (await wallet.stageShield()).discard();
  expect(await wallet.runMigrationStep()).toEqual({ kind: 'migrate', amount: 10_000n });
  await wallet.close();
}, 60_000);
