import type { NodeProbeResult } from './node_probe_result';

/** Whether a change of nodes is worth it: less than 70 % of the wait, and more than 50 ms. */
export function isMeaningfullyFaster(candidate: NodeProbeResult, current: NodeProbeResult): boolean {
  const candidateMs = candidate.latencyMs ?? Number.POSITIVE_INFINITY;
  const currentMs = current.latencyMs ?? Number.POSITIVE_INFINITY;
  return 10 * candidateMs < 7 * currentMs && currentMs - candidateMs > 50;
}
