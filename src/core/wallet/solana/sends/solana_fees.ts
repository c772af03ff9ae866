import { jsonMember } from '../../../utils/json_member';
import { AppLogger } from '../../../utils/logger';
import { FeeRateEstimates } from '../../fee_rate_estimates';
import { integerOrNull } from '../rpc/solana_answers';
import type { SolanaAccess } from '../solana_access';

/** For the one signature that a payment has, in lamports. */
export const signatureFee = 5_000n;

const highestPrice = 2_000_000;
const mostUnits = 1_400_000;

/** In lamports, for a price in millionths of a lamport. */
export function quoteSolanaFee(computeUnitLimit: number, price: number): bigint {
  return signatureFee + (BigInt(computeUnitLimit) * BigInt(price) + 999_999n) / 1_000_000n;
}

/** What a transaction may use, when it used this much in its trial: accounts can change until it runs. */
export function computeUnitLimitFor(consumed: number): number {
  return Math.min(consumed + Math.max(Math.ceil(consumed / 5), 1_000), mostUnits);
}

/** The price for each compute unit: what a service advises, or what three of four payments paid lately. */
export function priorityPriceFor({
  heliusHigh = null,
  recent = [],
}: {
  readonly heliusHigh?: number | null;
  readonly recent?: readonly number[];
}): number {
  const paid = [...recent].sort((a, b) => a - b);
  const price = heliusHigh ?? paid[Math.round((paid.length - 1) * 0.75)] ?? 0;
  return Math.min(Math.max(Math.ceil(price), 0), highestPrice);
}

/** `accounts` are those that the payment changes: there is a market for each of them. */
export async function readPriorityPrice(access: SolanaAccess, accounts: readonly string[]): Promise<number> {
  const advised = await advisedPrice(access, accounts);
  if (advised !== null) {
    return priorityPriceFor({ heliusHigh: advised });
  }
  const rpc = await access.rpc();
  const answer = (await rpc.request('getRecentPrioritizationFees', [accounts])) ?? [];
  const fees = (Array.isArray(answer) ? answer : []).map((entry) =>
    integerOrNull(jsonMember(entry, 'prioritizationFee')),
  );
  return priorityPriceFor({ recent: fees.filter((fee) => fee !== null).map(Number) });
}

/**
 * Asks for the price while the payment is still being put together. Its failure counts only for whoever awaits it.
 */
export function startPricing(access: SolanaAccess, accounts: readonly string[]): Promise<number> {
  const price = readPriorityPrice(access, accounts);
  price.catch(() => {});
  return price;
}

/** One price for all speeds, and none while nobody tells it: every payment asks anew. */
export async function estimateSolanaFeeRates(access: SolanaAccess): Promise<FeeRateEstimates> {
  const { address } = access.state();
  const price = await readPriorityPrice(access, [address]).catch((error) => {
    AppLogger.w(`Solana priority fee unknown: ${error}`);
    return 0;
  });
  return new FeeRateEstimates({ slow: price, normal: price, fast: price });
}

async function advisedPrice(access: SolanaAccess, accounts: readonly string[]): Promise<number | null> {
  const service = access.sideRpc();
  if (!service) {
    return null;
  }
  try {
    const options = { includeAllPriorityFeeLevels: true };
    const answer = await service.request('getPriorityFeeEstimate', [{ accountKeys: accounts, options }]);
    const high = jsonMember(answer, 'priorityFeeLevels', 'high');
    if (typeof high === 'bigint' || Number.isFinite(high)) {
      return Number(high);
    }
    AppLogger.w('Solana fee estimate: Helius sent none');
  } catch (error) {
    AppLogger.w(`Solana fee estimate: Helius failed: ${error}`);
  }
  return null;
}
