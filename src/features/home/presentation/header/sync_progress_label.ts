import {
  ConnectingSyncStatus,
  ScanningSyncStatus,
  SyncingSyncStatus,
  type SyncStatus,
} from '#/core/wallet/sync_status';
import { HomeMessages } from '#/l10n/home_messages';
import { syncEtaText } from './sync_eta_text';

export interface SyncProgress {
  readonly status: SyncStatus;
  /** From 0 to 1, in place of the status's own; null when there is none. */
  readonly displayProgress: number | null;
  /** In milliseconds. */
  readonly eta: number | null;
}

/** What a wallet that isn't synced yet does, in one line. With an ETA the ellipsis gives way to it. */
export function syncProgressLabel(progress: SyncProgress): string {
  const { status } = progress;
  const eta = syncEtaText(progress.eta);
  const percent = percentOf(progress);
  if (status instanceof ConnectingSyncStatus && status.detail) {
    return HomeMessages.connecting;
  }
  if (status instanceof ScanningSyncStatus) {
    return scanningLabel(percent, eta, status.approximate);
  }
  if (status instanceof SyncingSyncStatus && status.target > 0 && percent !== null) {
    return eta ? HomeMessages.syncSyncingPercentEta(percent, eta) : HomeMessages.syncSyncingPercent(percent);
  }
  return eta ? HomeMessages.syncSyncingEta(eta) : HomeMessages.syncing;
}

function scanningLabel(percent: number | null, eta: string | null, approximate: boolean): string {
  if (percent === null) {
    return eta ? HomeMessages.syncScanningEta(eta) : HomeMessages.scanning;
  }
  if (approximate) {
    const label = HomeMessages.syncScanningApproximatePercent(percent);
    return eta ? `${label} (${eta})` : label;
  }
  return eta ? HomeMessages.syncScanningPercentEta(percent, eta) : HomeMessages.syncScanningPercent(percent);
}

/** Null for less than one; never 100, which a wallet reaches only when it is synced. */
function percentOf({ status, displayProgress }: SyncProgress): number | null {
  const percent = Math.floor((displayProgress ?? status.progress) * 100);
  return percent < 1 ? null : Math.min(percent, 99);
}
