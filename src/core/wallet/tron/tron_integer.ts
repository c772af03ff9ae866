/** An integer of a node's or an indexer's JSON, which some write as text. What is none counts as 0. */
export function tronInteger(value: unknown): bigint {
  if (typeof value === 'bigint') {
    return value;
  }
  const text = typeof value === 'number' && Number.isFinite(value) ? `${Math.trunc(value)}` : String(value);
  return /^[+-]?\d+$/.test(text) ? BigInt(text) : 0n;
}
