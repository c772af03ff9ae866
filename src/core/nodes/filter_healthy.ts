import { allowedLag } from './blocks_behind';
import type { NodeProbeResult } from './node_probe_result';

/** The healthy nodes that keep up with the chain, in the order given. */
export function filterHealthy(results: readonly NodeProbeResult[]): readonly NodeProbeResult[] {
  const healthy = results.filter((result) => result.healthy);
  const foremost = Math.max(...healthy.map(({ height }) => height ?? 0));
  return healthy.filter(({ height }) => (height ?? 0) >= foremost - allowedLag);
}
