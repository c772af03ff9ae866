/*
 * Turns heights into a sync status, trusting the engine's own synchronized flag before any
 * comparison.
 */
import { ConnectingSyncStatus, SyncedSyncStatus, SyncingSyncStatus, type SyncStatus } from '../sync_status';

interface MoneroHeights {
  /** 0 while unknown. */
  readonly daemonHeight: number;
  readonly refreshFromHeight: number;
  readonly isSynchronized: boolean;
  readonly walletHeight: number;
}

export function moneroSyncStatusFor({
  daemonHeight,
  refreshFromHeight,
  isSynchronized,
  walletHeight,
}: MoneroHeights): SyncStatus {
  if (isSynchronized) {
    return SyncedSyncStatus.instance;
  }
  if (daemonHeight < 1) {
    return ConnectingSyncStatus.instance;
  }
  // A wallet at 900 under a daemon at 1000 is syncing; at 1000 it counts as synced, even without
  // the flag.
  return walletHeight >= daemonHeight
    ? SyncedSyncStatus.instance
    : new SyncingSyncStatus({ current: walletHeight, target: daemonHeight, from: refreshFromHeight });
}
