/*
 * Checks what the status says of each wallet and when the backup as a whole needs attention. The
 * real coverage and state stores run on a fake file system, while the registry is just the array
 * that add() fills. The clock is a plain number passed to needsAttention.
 */
import { beforeEach, expect, test } from 'vitest';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import { CoinType } from '../../coins/coin_type';
import { WalletRecord } from '../../registry/wallet_record';
import { SeedCoverage, type SeedCoverageState } from '../seeds/seed_coverage';
import { SeedCoverageStore } from '../seeds/seed_coverage_store';
import { readCloudBackupStatus } from './read_cloud_backup_status';
import { SyncStateStore } from './sync_state_store';
import { removedByUserReason } from './wallet_backup_status';

const folder = '/support/cloud_backup';
const week = 7 * 24 * 60 * 60 * 1000;

let coverage: SeedCoverageStore;
let states: SyncStateStore;
let all: WalletRecord[];
beforeEach(async () => {
  const files = new FakeFileSystem();
  coverage = new SeedCoverageStore(files, folder);
  states = new SyncStateStore(files, folder, () => 'dev_1');
  all = [];
  // The time 5 is the start of the week that the tests count from.
  await states.update((state) => state.copyWith({ enabled: true, provider: 'drive', lastVerifiedAtMs: 5 }));
});

/**
 * With a null state the wallet is in the registry but has no coverage entry.
 */
async function add(id: string, state: SeedCoverageState | null, reason: string | null = null): Promise<void> {
  all.push(new WalletRecord({ id, coin: CoinType.zano, displayName: `Wallet ${id}`, createdAt: 1 }));
  if (state) {
    await coverage.put(new SeedCoverage({ key: id, coin: 'zano', state, reason, updatedAtMs: 1 }));
  }
}

const status = (decoyLoaded = () => false) =>
  readCloudBackupStatus({ states, coverage, registry: { all }, decoyLoaded });

test('says of each wallet how far it is', async () => {
  await add('new', null);
  await add('a', 'captured');
  await add('b', 'published');
  await add('c', 'deferred');
  await add('d', 'skipped', removedByUserReason);
  await add('e', 'skipped', 'decoy');
  const healthy = await status();
  expect(healthy).toMatchObject({ provider: 'folder', walletsPending: 2, walletsDeferred: 1 });
  // A captured phrase already counts as covered, before it is published. The wallets that are new,
  // deferred or skipped do not.
  expect(all.filter(({ id }) => healthy.covers(id)).map(({ id }) => id)).toEqual(['a', 'b']);
  // The reason decides, not the state: 'e' is skipped as well but was not removed by the user.
  expect(healthy.wallets.filter(({ isRemovedByUser }) => isRemovedByUser)).toMatchObject([
    { walletId: 'd', displayName: 'Wallet d' },
  ]);
  // A week to the millisecond after the last verification is still fine; one millisecond more is
  // not.
  expect([healthy.needsAttention(5 + week), healthy.needsAttention(6 + week)]).toEqual([false, true]);
  await add('f', 'needsPassphrase');
  expect((await status()).needsAttention(5)).toBe(true);
});

test.each([{ lastErrorText: 'gone' }, { pauseReason: 'quota' as const }])(
  'with %j no wallet counts as covered',
  async (trouble) => {
    // Would be covered without the trouble. Either kind is enough by itself to end that.
    await add('a', 'published');
    await states.update((state) => state.copyWith(trouble));
    const troubled = await status();
    expect([troubled.covers('a'), troubled.needsAttention(5)]).toEqual([false, true]);
  },
);

test('a profile that changes while it is read learns nothing', async () => {
  await add('a', 'failed');
  let waits = false;
  const reading = status(() => waits);
  // The call above has run only up to its first wait, so the change falls into the middle of the
  // reading. An answer asked for at the start would have been false and would have shown the
  // wallet.
  waits = true;
  const hidden = await reading;
  expect(hidden).toMatchObject({ enabled: false, provider: null, wallets: [], lastVerifiedAtMs: null });
  expect(hidden.needsAttention(6 + week)).toBe(false);
});
