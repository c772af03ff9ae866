/*
 * Runs a `CloudRestoreRunner` in a simulated app and checks what ends up in the registry, the
 * report and the journal. Each test begins with a fresh life and runner, while the `adopt` mock is
 * shared and has its calls cleared in between. Several tests run a restore again to see how it
 * goes on from the journal that the run before left. Hooks of the life bring a lock, a profile
 * change or a failure into the middle of a restore.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { WalletMessages } from '#/l10n/wallet_messages';
import { CoinType } from '../../coins/coin_type';
import { FakeLifecycleWallet } from '../../wallet/testing/fake_lifecycle_wallet';
import { BackupPayload } from '../format/backup_payload';
import type { SeedRecord } from '../format/seeds/seed_record';
import { seedRecord } from '../format/testing/seed_texts';
import { RestoreAdoption } from '../sync/account_outcomes';
import type { CloudRestoreRunner } from './cloud_restore_runner';
import { RestorePlan } from './restore_plan';
import type { CloudRestoreProgress, RestoreRun } from './restore_source';
import { newRestoreLife } from './testing/new_restore_life';
import { WalletAlreadyHere, WalletRecreated, WalletRecreationBlocked } from './wallet_recreation';

/**
 * Distinct times make the order by age definite: zano 1, monero 2, ethereum 3.
 */
const [zano, monero, ethereum] = [
  seedRecord('<zano>').copyWith({ createdAtMs: 1 }),
  seedRecord('<monero>').copyWith({ createdAtMs: 2 }),
  seedRecord('<ethereum>').copyWith({ createdAtMs: 3 }),
] as const;

const planOf = (seeds: readonly SeedRecord[]) =>
  new RestorePlan({
    payload: BackupPayload.empty,
    seeds,
    unknownSeeds: [],
    branches: [],
    unreadable: [],
    generationCount: 1,
    needsNewerApp: null,
  });

const adopted = new RestoreAdoption({ recordsApplied: 3 });

let life: ReturnType<typeof newRestoreLife>;
let runner: CloudRestoreRunner;
const adopt = vi.fn(async () => adopted);

beforeEach(() => {
  life = newRestoreLife();
  runner = life.newRunner({ adopt, journal: life.newJournal() });
  adopt.mockClear();
});

/**
 * `change` is spread last, so a test can override any of the defaults.
 */
const run = (seeds: readonly SeedRecord[], change: Partial<RestoreRun> = {}) =>
  runner.run({
    plan: planOf(seeds),
    pin: '111111',
    onProgress: () => {},
    shouldStop: () => false,
    ...change,
  });

/**
 * In the order of the registry, which shows the order in which the wallets were made.
 */
const coins = () => life.registry.all.map(({ coin }) => coin.name);

test('all wallets come back, the oldest first, and then the data', async () => {
  const heard: CloudRestoreProgress[] = [];
  // The oldest of all, yet archived: it must not come back, and the total stays at 3.
  const bitcoin = seedRecord('<bitcoin>').copyWith({ createdAtMs: 0, archived: true });
  const report = await run([ethereum, zano, bitcoin, monero], { onProgress: (step) => heard.push(step) });
  expect(coins()).toEqual(['zano', 'monero', 'ethereum']);
  const ids = life.registry.all.map(({ id }) => id);
  expect(new Set(ids).size).toBe(3);
  expect(report).toMatchObject({ restored: ids, alreadyHere: [], adoption: adopted, stopped: false });
  expect(life.registry.all[0]).toMatchObject({ createdAt: 1, receiveAddress: zano.expectedAddress });
  // Eight steps: one without a coin after the search for existing wallets, two for each of the
  // three wallets, before and after it is made, and one without a coin before the adoption.
  expect(heard.map(({ coin, done, total }) => `${coin?.ticker ?? ''} ${done}/${total}`)).toEqual([
    ' 0/3',
    'ZANO 0/3',
    'ZANO 1/3',
    'XMR 1/3',
    'XMR 2/3',
    'ETH 2/3',
    'ETH 3/3',
    ' 3/3',
  ]);
  expect(await runner.pendingResume()).toBeNull();
});

test('a stopped restore goes on after a restart, also with a wallet that was deleted since', async () => {
  // Asked before each wallet: with two in the registry the third isn't begun.
  const report = await run([zano, monero, ethereum], { shouldStop: () => coins().length === 2 });
  expect(report).toMatchObject({ stopped: true, adoption: null });
  expect(adopt).not.toHaveBeenCalled();
  const [deleted, kept] = report.restored;
  await life.registry.remove(deleted ?? '');
  // A new runner with a new journal object stands for the restart; only what was stored carries
  // over.
  runner = life.newRunner({ adopt, journal: life.newJournal() });
  expect(await runner.pendingResume()).toMatchObject({ restored: new Map([[monero.fingerprint, kept]]) });
  const { restored } = await run([zano, monero, ethereum]);
  // Monero never left. Ethereum was still pending, and the deleted zano queues up behind it.
  expect(coins()).toEqual(['monero', 'ethereum', 'zano']);
  expect(new Set(restored)).toEqual(new Set(life.registry.all.map(({ id }) => id)));
});

test('once the app locks, or another profile loads, the wallet in hand is the last', async () => {
  // Fires while a wallet is being made. That wallet is finished, and the check before the next one
  // ends the run.
  life.hooks.onRestore = () => life.session.lock();
  expect(await run([zano, monero])).toMatchObject({ stopped: true });
  expect(coins()).toEqual(['zano']);
  // The lock of the first run doesn't stop this one, as each run watches from its own start. It
  // adds monero before the profile change ends it.
  life.hooks.onRestore = () => life.profile.beginChange();
  expect(await run([zano, monero, ethereum])).toMatchObject({ stopped: true });
  expect(coins()).toEqual(['zano', 'monero']);
  life.profile.endChange();
  life.hooks.onRestore = () => {};
  await run([zano, monero, ethereum]);
  expect(coins()).toEqual(['zano', 'monero', 'ethereum']);
});

test('a restore that was stopped before its first wallet leaves nothing to go on with', async () => {
  await run([zano], { shouldStop: () => true });
  // The journal is saved before the first wallet, so it has to be cleared again when nothing was
  // restored.
  expect(await life.newJournal().read()).toBeNull();
});

test('one phrase that fails keeps no other back', async () => {
  life.build.prepare = (wallet) => {
    // Zano comes out with an address other than its `expectedAddress`, ethereum with the right
    // one.
    wallet.address = wallet.coin === CoinType.zano ? 'another' : ethereum.expectedAddress;
  };
  const report = await run([zano, ethereum]);
  expect(report.failed).toEqual(new Map([[zano.fingerprint, 'restores to a different wallet']]));
  expect(coins()).toEqual(['ethereum']);
});

test('a wallet that found no room is tried again once the restore goes on', async () => {
  // The adoption has to fail as well. If it succeeded, the journal would be cleared, and the
  // second run would start anew instead of retrying the failed wallet.
  adopt.mockRejectedValueOnce(new Error('full'));
  life.hooks.onRestore = () => {
    throw new Error('ENOSPC: no space left on device');
  };
  expect((await run([zano])).failed).toEqual(new Map([[zano.fingerprint, WalletMessages.diskFull]]));
  life.hooks.onRestore = () => {};
  expect((await run([zano])).failed).toEqual(new Map());
  expect(coins()).toEqual(['zano']);
});

test('wallets that are here are found, and nothing is closed for them', async () => {
  await run([zano]);
  life.profile.publish();
  // Engines are released only to make wallets. The spy shows that finding existing ones does
  // without.
  const lend = vi.spyOn(life.repository, 'withEngineReleased');
  const { alreadyHere, restored } = await run([zano]);
  expect(alreadyHere).toEqual(restored);
  expect(await runner.restoreSeed(zano)).toEqual(new WalletAlreadyHere({ walletId: restored[0] ?? '' }));
  expect(lend).not.toHaveBeenCalled();
  // Once for each `run`; `restoreSeed` adopts nothing.
  expect(adopt).toHaveBeenCalledTimes(2);
});

test('after a failed adoption only that is tried again', async () => {
  adopt.mockRejectedValueOnce(new Error('offline'));
  expect(await run([zano])).toMatchObject({ adoption: null, adoptionError: 'offline' });
  // The phase was stored before the adoption was tried, so the next run skips the wallets. That is
  // why its `alreadyHere` is empty although zano is here: nobody searched.
  expect(await runner.pendingResume()).toMatchObject({ phase: 'metadata' });
  const lend = vi.spyOn(life.repository, 'withEngineReleased');
  expect(await run([zano])).toMatchObject({ adoption: adopted, alreadyHere: [] });
  expect(lend).not.toHaveBeenCalled();
});

test('while the engines are in use it says why, and leaves no journal', async () => {
  // The test holds the engines itself, so the runner's own attempt to get them is refused.
  await life.repository.withEngineReleased(async () => {
    const { blocked } = await run([zano]);
    expect(blocked).toMatch(/\.$/);
    expect(await runner.restoreSeed(zano)).toEqual(new WalletRecreationBlocked({ message: blocked ?? '' }));
  });
  expect(await life.newJournal().read()).toBeNull();
});

test('a single wallet comes back too while another one recovers its history', async () => {
  const open = FakeLifecycleWallet.opened(CoinType.zano);
  open.isRestoreScanActive = true;
  life.session.begin(await life.addStored(CoinType.zano), open, { unlockedWith: 'pin' });
  // `restoreSeed` hands over no PIN, so one is stored beforehand.
  await life.storage.savePinHash('primary', 'record');
  expect(await runner.restoreSeed(ethereum)).toBeInstanceOf(WalletRecreated);
  // The wallet that was open before is still the session's.
  expect(life.session.walletId).toBe('zano_1');
});

test('what a later plan lacks has failed', async () => {
  // Zano is made and monero stays pending in the journal, though the next plan no longer has it.
  await run([zano, monero], { shouldStop: () => coins().length === 1 });
  const { failed } = await run([zano]);
  expect(failed).toEqual(new Map([[monero.fingerprint, 'no longer in the backup']]));
});

test('a name that nobody chose gives way to a wallet that has it', async () => {
  // Has the name already, so the restored wallet has to become "Zano 2".
  await life.registry.add({ id: 'zano_0', coin: CoinType.zano, displayName: 'Zano', createdAt: 0 });
  await life.storage.savePinHash('primary', 'record');
  expect(await runner.restoreSeed(zano)).toBeInstanceOf(WalletRecreated);
  expect(life.registry.all.map(({ displayName }) => displayName)).toEqual(['Zano', 'Zano 2']);
});
