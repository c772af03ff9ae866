import { estimateMoneroRestoreHeight } from '../estimate_monero_restore_height';

const blocksPerDay = 720;
const marginOfEstimate = 4 * blocksPerDay;
/** How far the chain may be ahead of what its table of dates expects. */
const plausibleLead = 10 * blocksPerDay;

/**
 * Where a wallet begins to scan that was made at this height of the chain: a day earlier. Null for a height that the
 * chain can't have yet. Of one that is a little ahead the table's own counts: a scan from a block of the future misses
 * what the wallet is paid until then.
 */
export function scanStartOfTip(height: number, now: Date): number | null {
  const expected = estimateMoneroRestoreHeight(now) + marginOfEstimate;
  return height > expected + plausibleLead ? null : Math.max(Math.min(height, expected) - blocksPerDay, 0);
}
