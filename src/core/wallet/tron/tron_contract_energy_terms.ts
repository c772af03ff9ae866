import type { JsonObject } from '../../utils/json_object';
import { tronInteger } from './tron_integer';

const usualOriginLimit = 10_000_000n;

/** How a contract shares the energy of its calls between who calls it and who made it. */
export interface TronContractEnergyTerms {
  /** Who made it. Empty when unknown. */
  readonly originAddress: string;
  /** What the caller pays, in percent. */
  readonly userPercent: bigint;
  /** The most that its maker pays for one call. */
  readonly originEnergyLimit: bigint;
}

export function parseEnergyTerms(answer: JsonObject): TronContractEnergyTerms {
  const { origin_address: origin } = answer;
  const percent = tronInteger(answer.consume_user_resource_percent);
  const limit = tronInteger(answer.origin_energy_limit);
  return {
    originAddress: typeof origin === 'string' ? origin : '',
    userPercent: lesser(percent > 0n ? percent : 0n, 100n),
    originEnergyLimit: limit < 1n ? usualOriginLimit : limit,
  };
}

export function originCovers(
  { originAddress, userPercent }: TronContractEnergyTerms,
  caller: string,
): boolean {
  return userPercent < 100n && originAddress !== '' && originAddress !== caller;
}

/** How much of a call's energy the contract's maker pays, who has this much left. */
export function tronOriginEnergyShare(
  terms: TronContractEnergyTerms,
  {
    available,
    caller,
    total,
  }: { readonly available: bigint; readonly caller: string; readonly total: bigint },
): bigint {
  if (!originCovers(terms, caller)) {
    return 0n;
  }
  const share = (total * (100n - terms.userPercent)) / 100n;
  return lesser(lesser(terms.originEnergyLimit, available), share);
}

function lesser(a: bigint, b: bigint): bigint {
  return a < b ? a : b;
}
