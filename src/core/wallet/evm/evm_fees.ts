import { EthereumProtocol } from '../../money/coin_protocol';
import { jsonMember } from '../../utils/json_member';
import { decodeAbiUint } from '../accounts/abi_answers';
import { FeeRateEstimates } from '../fee_rate_estimates';
import { gweiFromWei, weiFromGwei } from './gwei';

/**
 * 100 gwei; a payment gets into the next blocks for less. The chain itself sets the base fee, so a node that names a wrong
 * one costs nothing. But the priority fee is paid as offered, and would be all that a single node says.
 */
const highestPriorityFeeWei = 100_000_000_000n;

export interface FeeHistory {
  /** Of the next block, in wei. 0: the node doesn't tell. */
  readonly baseFee: bigint;
  /** By block: what was paid for priority, from the frugal to the hasty. */
  readonly rewards: readonly (readonly bigint[])[];
}

export interface Eip1559Fees {
  readonly maxFeePerGas: bigint;
  readonly maxPriorityFeePerGas: bigint;
}

/** Reads the answer of "eth_feeHistory". */
export function parseFeeHistory(answer: unknown): FeeHistory {
  const baseFees = listIn(answer, 'baseFeePerGas');
  return {
    baseFee: weiOf(baseFees.at(-1)),
    rewards: listIn(answer, 'reward').flatMap((row) =>
      Array.isArray(row) && row.length > 0 ? [row.map(weiOf)] : [],
    ),
  };
}

/** Null without a base fee. */
export function evmFeeTiersFor({ baseFee, rewards }: FeeHistory): FeeRateEstimates | null {
  if (baseFee <= 0n) {
    return null;
  }
  const rateAt = (column: number) => {
    const values = rewards
      .map((row) => row[Math.min(column, row.length - 1)] ?? 0n)
      .sort((a, b) => (a < b ? -1 : Number(a > b)));
    return gweiFromWei(baseFee + priorityFeeOf(values[Math.trunc(values.length / 2)] ?? 0n, 0n));
  };
  return new FeeRateEstimates({ slow: rateAt(0), normal: rateAt(1), fast: rateAt(2) });
}

/**
 * What a transaction offers at a rate in gwei. It stays valid while the base fee doubles. `replaced` offers less than the
 * base fee, and nodes let nothing take its place that doesn't offer a tenth more for priority, too.
 */
export function eip1559FeesForRate(baseFee: bigint, rate: number, replaced: Eip1559Fees | null): Eip1559Fees {
  const { minPriorityFeeWei } = EthereumProtocol;
  const least = replaced ? (replaced.maxPriorityFeePerGas * 5n) / 4n : minPriorityFeeWei;
  const maxPriorityFeePerGas = priorityFeeOf(weiFromGwei(rate) - baseFee, least);
  return { maxPriorityFeePerGas, maxFeePerGas: 2n * baseFee + maxPriorityFeePerGas };
}

function priorityFeeOf(wanted: bigint, least: bigint): bigint {
  const most = wanted > highestPriorityFeeWei ? highestPriorityFeeWei : wanted;
  return most > least ? most : least;
}

function listIn(answer: unknown, name: string): readonly unknown[] {
  const list = jsonMember(answer, name);
  return Array.isArray(list) ? list : [];
}

function weiOf(value: unknown): bigint {
  return typeof value === 'string' ? (decodeAbiUint(value) ?? 0n) : 0n;
}
