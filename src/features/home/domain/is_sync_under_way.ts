import {
  ConnectingSyncStatus,
  ScanningSyncStatus,
  SyncingSyncStatus,
  type SyncStatus,
} from '#/core/wallet/sync_status';

/** The wallet is on its way to the chain's end. */
export function isSyncUnderWay(status: SyncStatus): boolean {
  return [ConnectingSyncStatus, SyncingSyncStatus, ScanningSyncStatus].some((kind) => status instanceof kind);
}
