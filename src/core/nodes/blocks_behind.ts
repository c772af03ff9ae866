import type { NodeProbeResult } from './node_probe_result';
import { slotsPerHeight } from './probes/slots_per_height';

/** How far a node may be behind the foremost one. */
export const allowedLag = 10;

/**
 * How many blocks a node lacks that the others have; 0 when that is no more than healthy nodes may differ by. Where
 * several others answered, two have to know the blocks: one alone may claim some that don't exist.
 */
export function blocksBehind({ height, node }: NodeProbeResult, results: Iterable<NodeProbeResult>): number {
  const others = [...results].filter((result) => result.healthy && result.node.address !== node.address);
  const [foremost, second = foremost] = others.map((other) => other.height ?? 0).toSorted((a, b) => b - a);
  const lag = height === null || second === undefined ? 0 : second - height;
  if (lag <= allowedLag) {
    return 0;
  }
  return node.coin.name === 'solana' ? lag * slotsPerHeight : lag;
}
