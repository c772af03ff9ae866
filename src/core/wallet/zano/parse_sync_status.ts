/*
 * Turns the engine's heights and flags into one sync status. The order of the checks matters: an
 * error state wins over a missing daemon height, and that over any comparison of heights.
 */
import {
  ConnectingSyncStatus,
  FailedSyncStatus,
  SyncedSyncStatus,
  SyncingSyncStatus,
  type SyncStatus,
} from '../sync_status';
import type { EngineStatus } from './engine_status';

/** How far behind an idle engine may be and still count as done with the first scan after a restore. */
const restoreTolerance = 30;

export function parseSyncStatus(status: EngineStatus, isRestorePending: boolean): SyncStatus {
  const { walletHeight, daemonHeight, walletState, isInLongRefresh } = status;
  if (walletState === 3) {
    return new FailedSyncStatus('Engine reported wallet error state');
  }
  if (daemonHeight < 1) {
    return ConnectingSyncStatus.instance;
  }
  // One block behind is near enough: wallet 99 is done at daemon 100.
  const isDone = walletHeight >= daemonHeight - 1 || isIdleAndDone(status, isRestorePending);
  return isDone && !isInLongRefresh
    ? SyncedSyncStatus.instance
    : new SyncingSyncStatus({ current: walletHeight, target: daemonHeight });
}

function isIdleAndDone(
  { walletHeight, daemonHeight, walletState, isDaemonConnected }: EngineStatus,
  isRestorePending: boolean,
): boolean {
  const isIdle = walletState === 2 && walletHeight > 0 && isDaemonConnected;
  // With a restore pending and the daemon at 1000, an idle engine is done from 970 on. Without
  // one, any height above 0 will do.
  return isIdle && (!isRestorePending || walletHeight >= daemonHeight - restoreTolerance);
}
