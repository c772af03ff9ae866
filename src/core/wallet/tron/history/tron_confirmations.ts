/** As many as make a transaction final. */
export const finalCount = 19;
const blockTimeMs = 3_000;

/** While the chain's height is unknown, what the history lists counts as final. */
export function tronConfirmations(headNumber: number, blockNumber: number): number {
  if (headNumber < 1 || blockNumber < 1) {
    return finalCount;
  }
  return Math.max(headNumber - blockNumber + 1, 1);
}

/** For a record that doesn't tell its block. */
export function tronConfirmationsByTime(headTimeMs: number, timestampMs: number): number {
  if (headTimeMs < 1) {
    return finalCount;
  }
  const age = Math.max(headTimeMs - timestampMs, 0);
  return Math.min(Math.trunc(age / blockTimeMs) + 1, finalCount);
}
