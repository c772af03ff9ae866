import type { Cancel } from '#/toolkit/cancel';
import { startTimer } from '#/toolkit/timers';
import type { NodeProbeResult } from './node_probe_result';

/** Before that time a distant node could not have shown how fast it is. */
const earliestMs = 600;

interface SettleOptions {
  readonly afterHealthy: number;
  /** Indices of probes that have to end first. */
  readonly required: readonly number[];
}

/**
 * The results of probes that began just now, without waiting for the slowest: when so many are healthy and the
 * required ones have ended, but not before 600 ms unless all have ended.
 */
export function settleEarly(
  probes: readonly Promise<NodeProbeResult>[],
  { afterHealthy, required }: SettleOptions,
): Promise<readonly NodeProbeResult[]> {
  return new Promise((resolve, reject) => {
    const start = performance.now();
    const results = new Map<number, NodeProbeResult>();
    let cancelTimer: Cancel | null = null;
    const settle = () => {
      cancelTimer?.();
      resolve(probes.flatMap((_, index) => results.get(index) ?? []));
    };
    const decide = () => {
      const healthy = [...results.values()].filter((result) => result.healthy);
      if (results.size === probes.length) {
        settle();
      } else if (healthy.length >= afterHealthy && required.every((index) => results.has(index))) {
        cancelTimer ??= startTimer(earliestMs - (performance.now() - start), settle);
      }
    };
    for (const [index, probe] of probes.entries()) {
      probe.then((result) => {
        results.set(index, result);
        decide();
      }, reject);
    }
  });
}
