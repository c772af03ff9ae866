import { FeeRateEstimates } from '../fee_rate_estimates';

/**
 * Rates that never fall from slow to fast, each of at least 1. One that is 0 or below is unknown, and its neighbour
 * stands in for it.
 */
export function sanitizedFeeTiers(quoted: FeeRateEstimates): FeeRateEstimates {
  const firstKnown = (...rates: readonly number[]) => Math.max(rates.find((rate) => rate > 0) ?? 0, 1);
  const fast = firstKnown(quoted.fast, quoted.normal, quoted.slow);
  const normal = Math.min(firstKnown(quoted.normal, quoted.fast, quoted.slow), fast);
  const slow = Math.min(firstKnown(quoted.slow, quoted.normal, quoted.fast), normal);
  return new FeeRateEstimates({ slow, normal, fast });
}
