import { estimateMoneroRestoreHeight } from '../estimate_monero_restore_height';

const marginMs = 7 * 86_400_000;

/** Where a wallet begins to scan that is made now: a week earlier, for devices whose clock is ahead. */
export function newMoneroWalletScanStart(createdAt: Date): number {
  return estimateMoneroRestoreHeight(new Date(createdAt.getTime() - marginMs));
}
