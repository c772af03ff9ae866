import { filterHealthy } from './filter_healthy';
import type { NodeProbeResult } from './node_probe_result';

/** The nodes that are fit for use, the fastest first. Those that carriers may block count only among themselves. */
export function rankNodes(results: readonly NodeProbeResult[]): readonly NodeProbeResult[] {
  const healthy = filterHealthy(results);
  const unblocked = healthy.filter(({ node }) => !node.carrierBlockedPort);
  return (unblocked.length > 0 ? unblocked : healthy).toSorted((a, b) => (a.latency ?? 0) - (b.latency ?? 0));
}
