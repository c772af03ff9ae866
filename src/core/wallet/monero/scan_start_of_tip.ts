import { estimateMoneroRestoreHeight } from './estimate_monero_restore_height';

const blocksPerDay = 720;
/** How far the chain may be ahead of what its table of dates expects. */
const plausibleLead = 14 * blocksPerDay;

/**
 * Where a wallet begins to scan that was made at this height of the chain: a day earlier. Null for a height that the
 * chain can't have yet: a scan from there would miss what the wallet is paid until then.
 */
export function scanStartOfTip(height: number, now: Date): number | null {
  const highest = estimateMoneroRestoreHeight(now) + plausibleLead;
  return height > highest ? null : Math.max(height - blocksPerDay, 0);
}
