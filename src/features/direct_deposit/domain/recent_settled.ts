/*
 * Picks the swaps to show by the words in their status, then sorts and cuts the list.
 */
import type { DirectDepositSwap } from './direct_deposit_profile';

const settled = /settl|complet|success|finish|done|paid|deliver/i;
/** Goes first: "refund_completed" paid nobody. */
const failed = /fail|refund|expire|cancel|error|reject/i;
const mostSwaps = 6;

/** The newest that were paid out, each once. */
export function recentSettled(swaps: readonly DirectDepositSwap[]): readonly DirectDepositSwap[] {
  const byId = new Map<string, DirectDepositSwap>();
  for (const swap of swaps) {
    const { id, status } = swap;
    // For a repeated id the first swap that passes is kept, even if a later one is newer.
    if (id !== '' && !byId.has(id) && settled.test(status) && !failed.test(status)) {
      byId.set(id, swap);
    }
  }
  return [...byId.values()].toSorted((a, b) => timeOf(b) - timeOf(a)).slice(0, mostSwaps);
}

/**
 * Without any time a swap counts as the oldest.
 */
const timeOf = ({ createdAt, updatedAt }: DirectDepositSwap) => updatedAt ?? createdAt ?? 0;
