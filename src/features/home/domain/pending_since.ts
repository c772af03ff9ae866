import { type PendingTransfer, slowestPendingTransfer } from '#/core/sync/slowest_pending_transfer';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import type { WalletSnapshotCache } from '#/core/wallet_data/wallet_snapshot_cache';
import type { DeviceClock } from '#/platform/clock/device_clock';
import { storeAside } from './store_aside';

interface PendingSinceParts {
  readonly walletId: string;
  /** The confirmations that make a transfer spendable. */
  readonly spendableAt: number;
  readonly snapshots: WalletSnapshotCache;
  readonly clock: Pick<DeviceClock, 'now'>;
}

interface Shown {
  readonly transfers: readonly WalletTransfer[];
  readonly since: Date | null;
}

/**
 * Since when the slowest pending transfer has had its confirmations; null while there was none. How long money stays
 * locked is counted from then on, also when the app was closed meanwhile.
 */
export function pendingSince(
  transfers: readonly WalletTransfer[],
  before: Shown,
  { walletId, spendableAt, snapshots, clock }: PendingSinceParts,
): Date | null {
  const slowest = slowestPendingTransfer(transfers, spendableAt);
  if (!slowest) {
    storeAside(snapshots.clearPendingClock(walletId));
    return before.since;
  }
  const isSlowest = (other: PendingTransfer | null) =>
    other?.txId === slowest.txId && other.confirmations === slowest.confirmations;
  if (before.since && isSlowest(slowestPendingTransfer(before.transfers, spendableAt))) {
    return before.since;
  }
  const saved = snapshots.readPendingClock(walletId);
  if (saved && isSlowest(saved)) {
    return saved.since;
  }
  const since = new Date(clock.now());
  storeAside(snapshots.savePendingClock(walletId, { ...slowest, since }));
  return since;
}
