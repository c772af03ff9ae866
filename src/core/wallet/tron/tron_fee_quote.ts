import { TronProtocol } from '../../money/coin_protocol';
import type { TronAccountResources } from './tron_account_resources';
import type { TronChainFees } from './tron_chain_fees';

/** What a transaction costs now. What the account's resources don't cover is paid in TRX. */
export interface TronFeeQuote {
  readonly bandwidthBytes: number;
  /** What the caller of a contract is charged. */
  readonly energy: bigint;
  readonly bandwidthBurnSun: bigint;
  readonly energyBurnSun: bigint;
  readonly activationFeeSun: bigint;
  /** The most that the call may burn for energy. Null for what isn't a call. */
  readonly feeLimitSun: bigint | null;
  readonly totalSun: bigint;
  /** The most that it can cost. Null without a fee limit. */
  readonly ceilingSun: bigint | null;
  readonly isFree: boolean;
}

interface QuotedTransaction {
  readonly bandwidthBytes: number;
  /** The payment opens its recipient's account. */
  readonly activates?: boolean;
  readonly energy?: bigint;
  readonly feeLimitSun?: bigint | null;
}

export function quoteTronFee(
  fees: TronChainFees,
  resources: TronAccountResources,
  { activates = false, bandwidthBytes, energy = 0n, feeLimitSun = null }: QuotedTransaction,
): TronFeeQuote {
  const size = BigInt(bandwidthBytes);
  const { availableEnergy, freeBandwidth, stakedBandwidth } = resources;
  if (activates) {
    const isCovered = stakedBandwidth >= size * fees.createAccountBandwidthRate;
    return quoteOf({
      bandwidthBytes,
      energy: 0n,
      bandwidthBurnSun: isCovered ? 0n : fees.createAccountFeeSun,
      energyBurnSun: 0n,
      activationFeeSun: fees.createAccountSystemFeeSun,
      feeLimitSun: null,
    });
  }
  // The chain never adds the two up.
  const isCovered = stakedBandwidth >= size || freeBandwidth >= size;
  const missingEnergy = energy - availableEnergy;
  return quoteOf({
    bandwidthBytes,
    energy,
    bandwidthBurnSun: isCovered ? 0n : size * fees.transactionFeeSun,
    energyBurnSun: missingEnergy > 0n ? missingEnergy * fees.energyFeeSun : 0n,
    activationFeeSun: 0n,
    feeLimitSun: feeLimitSun ?? (energy > 0n ? tronFeeLimitSun(energy, fees) : null),
  });
}

/** Half as much again as the energy costs now, because others change the contract before the call is mined. */
export function tronFeeLimitSun(
  energy: bigint,
  { energyFeeSun }: TronChainFees,
  capSun: bigint = TronProtocol.feeLimitCapSun,
): bigint {
  const limit = (energy * energyFeeSun * 3n + 1n) / 2n;
  if (limit < TronProtocol.feeLimitFloorSun) {
    return TronProtocol.feeLimitFloorSun;
  }
  return limit > capSun ? capSun : limit;
}

function quoteOf(quote: Omit<TronFeeQuote, 'totalSun' | 'ceilingSun' | 'isFree'>): TronFeeQuote {
  const { activationFeeSun, bandwidthBurnSun, energyBurnSun, feeLimitSun } = quote;
  const fixedSun = bandwidthBurnSun + activationFeeSun;
  const totalSun = fixedSun + energyBurnSun;
  const ceilingSun = feeLimitSun === null ? null : fixedSun + feeLimitSun;
  return { ...quote, totalSun, ceilingSun, isFree: totalSun === 0n };
}
