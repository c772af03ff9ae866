import { EthereumProtocol } from '../../money/coin_protocol';
import { jsonMember } from '../../utils/json_member';
import { FeeRateEstimates } from '../fee_rate_estimates';
import { decodeAbiUint } from './abi_answers';
import { gweiFromWei, weiFromGwei } from './gwei';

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
    return gweiFromWei(baseFee + (values[Math.trunc(values.length / 2)] ?? 0n));
  };
  return new FeeRateEstimates({ slow: rateAt(0), normal: rateAt(1), fast: rateAt(2) });
}

/** What a transaction offers at a rate in gwei. It stays valid while the base fee doubles. */
export function eip1559FeesForRate(baseFee: bigint, rate: number): Eip1559Fees {
  const { minPriorityFeeWei } = EthereumProtocol;
  const aboveMinimum = weiFromGwei(rate) - baseFee - minPriorityFeeWei;
  const maxPriorityFeePerGas = minPriorityFeeWei + (aboveMinimum > 0n ? aboveMinimum : 0n);
  return { maxPriorityFeePerGas, maxFeePerGas: 2n * baseFee + maxPriorityFeePerGas };
}

function listIn(answer: unknown, name: string): readonly unknown[] {
  const list = jsonMember(answer, name);
  return Array.isArray(list) ? list : [];
}

function weiOf(value: unknown): bigint {
  return typeof value === 'string' ? (decodeAbiUint(value) ?? 0n) : 0n;
}
