/*
 * Makes backup data for tests out of the shared sample wallets. Each function fills in plain
 * defaults, and the callers name only what matters to them. Ids come from the sample wallets, and
 * times are 0, so repeated runs give equal values.
 */
import type { SeedCoverageState } from '#/core/backup/seeds/seed_coverage';
import { SeedCoverage } from '#/core/backup/seeds/seed_coverage';
import { BackedUpWallet } from '#/core/backup/sync/backed_up_wallet';
import { CloudBackupStatus } from '#/core/backup/sync/cloud_backup_status';
import { removedByUserReason, WalletBackupStatus } from '#/core/backup/sync/wallet_backup_status';
import type { CoinType } from '#/core/coins/coin_type';
import type { WalletRecord } from '#/core/registry/wallet_record';
import { sampleWallets } from '#/features/duress/testing/sample_wallets';

/** Wallets as a backup lists them: the first are on this device. */
export function sampleBackedUp(
  count: number,
  first: CoinType,
  changes: readonly Partial<BackedUpWallet>[] = [],
): readonly BackedUpWallet[] {
  // Changes are matched by position and win over the defaults, as they are spread last. With three
  // wallets and changes [{}, { onThisDevice: false }], only the second differs: the third has no
  // entry, and spreading undefined adds nothing.
  return sampleWallets(count, first).map(
    ({ coin, displayName, id }, index) =>
      new BackedUpWallet({
        fingerprint: id,
        coinName: coin.name,
        coin,
        displayName,
        createdAtMs: 0,
        archived: false,
        onThisDevice: true,
        unreadableDetail: null,
        unknownCause: null,
        network: null,
        ...changes[index],
      }),
  );
}

/** "removed": by the user, from the backup. */
export function sampleCoverage(
  { coin, displayName, id }: WalletRecord,
  state: SeedCoverageState | 'removed',
): WalletBackupStatus {
  // "removed" is no coverage state of its own. It becomes "skipped" together with the reason that
  // marks a removal by the user; the other states get no reason.
  const isRemoved = state === 'removed';
  return new WalletBackupStatus({
    walletId: id,
    displayName,
    coverage: new SeedCoverage({
      key: id,
      coin: coin.name,
      state: isRemoved ? 'skipped' : state,
      reason: isRemoved ? removedByUserReason : null,
      updatedAtMs: 0,
    }),
  });
}

/**
 * Begins as an enabled backup that has been verified, since 0 is a time and not null. Pass
 * lastVerifiedAtMs as null for one that never was.
 */
export function sampleStatus(changes: Partial<CloudBackupStatus> = {}): CloudBackupStatus {
  return new CloudBackupStatus({
    ...CloudBackupStatus.disabled,
    enabled: true,
    provider: 'googleDrive',
    lastVerifiedAtMs: 0,
    ...changes,
  });
}
