import { FormatException } from '#/toolkit/format_exception';
import { jsonMember } from '../../utils/json_member';
import type { JsonObject } from '../../utils/json_object';
import { tronInteger } from './tron_integer';

/** The chain's prices, which its representatives vote on. In sun. */
export interface TronChainFees {
  /** For a byte of bandwidth. */
  readonly transactionFeeSun: bigint;
  /** For a unit of energy. */
  readonly energyFeeSun: bigint;
  /** For the bandwidth of a payment that opens an account, unless staked bandwidth covers it. */
  readonly createAccountFeeSun: bigint;
  readonly createAccountSystemFeeSun: bigint;
  /** How many times its size such a payment needs in staked bandwidth. */
  readonly createAccountBandwidthRate: bigint;
}

export function parseTronChainFees({ chainParameter }: JsonObject): TronChainFees {
  const parameters = new Map<unknown, bigint>(
    (Array.isArray(chainParameter) ? chainParameter : []).map((entry) => [
      jsonMember(entry, 'key'),
      tronInteger(jsonMember(entry, 'value')),
    ]),
  );
  const price = (key: string): bigint => {
    const value = parameters.get(key) ?? 0n;
    if (value <= 0n) {
      throw new FormatException(`chain parameter ${key} missing`);
    }
    return value;
  };
  return {
    transactionFeeSun: price('getTransactionFee'),
    energyFeeSun: price('getEnergyFee'),
    createAccountFeeSun: price('getCreateAccountFee'),
    createAccountSystemFeeSun: price('getCreateNewAccountFeeInSystemContract'),
    createAccountBandwidthRate: parameters.get('getCreateNewAccountBandwidthRate') ?? 1n,
  };
}
