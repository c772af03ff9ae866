import { ScanningSyncStatus, type SyncStatus } from '#/core/wallet/sync_status';
import { HomeMessages } from '#/l10n/home_messages';

/** "12%", or "About 12%" where the wallet only guesses. `progress` goes from 0 to 1. */
export function percentText(progress: number, status: SyncStatus): string {
  const percent = Math.floor(progress * 100);
  return status instanceof ScanningSyncStatus && status.approximate
    ? HomeMessages.syncDetailsApproximateProgress(percent)
    : `${percent}%`;
}
