import { jsonMember } from '../../utils/json_member';
import type { JsonObject } from '../../utils/json_object';
import { decodeAbiString } from '../accounts/abi_answers';
import { decodeTronNodeMessage } from './decode_tron_node_message';
import { tronInteger } from './tron_integer';
import type { TronRpc } from './tron_rpc_client';

/** `Error(string)`, in which contracts say why they refuse. */
const errorSelector = '08c379a0';
const longestReason = 120;

/** What a contract is asked or told. */
export interface TronContractCall {
  readonly contract: string;
  /** In hexadecimal, without "0x". */
  readonly data: string;
  /** In sun. */
  readonly callValue: bigint;
}

/** A call that the wallet signs. */
export interface TronSignedCall extends TronContractCall {
  /** The payment of a token, which refusals name as such. */
  readonly isTokenTransfer: boolean;
}

/** How a contract would answer a call now. */
export interface TronConstantCall {
  readonly isReverted: boolean;
  readonly energyUsed: bigint;
  /** In hexadecimal; empty when there is none. */
  readonly resultHex: string;
  /** Why it refuses, if it says so. */
  readonly message: string | null;
}

export async function constantCall(
  rpc: TronRpc,
  owner: string,
  { callValue, contract, data }: TronContractCall,
): Promise<TronConstantCall> {
  const question = {
    owner_address: owner,
    contract_address: contract,
    data,
    ...(callValue > 0n && { call_value: callValue }),
    visible: true,
  };
  return parseConstantCall(await rpc.post('triggerconstantcontract', question));
}

export function parseConstantCall(answer: JsonObject): TronConstantCall {
  const outcomes = jsonMember(answer, 'transaction', 'ret');
  const hasFailed =
    Array.isArray(outcomes) && outcomes.some((outcome) => jsonMember(outcome, 'ret') === 'FAILED');
  const isReverted = jsonMember(answer, 'result', 'result') !== true || hasFailed;
  const [first]: readonly unknown[] = Array.isArray(answer.constant_result) ? answer.constant_result : [];
  const resultHex = typeof first === 'string' ? first : '';
  const reason = () =>
    decodeTronRevertReason(resultHex) ?? decodeTronNodeMessage(jsonMember(answer, 'result', 'message'));
  return {
    isReverted,
    energyUsed: tronInteger(answer.energy_used),
    resultHex,
    message: (isReverted && reason()) || null,
  };
}

/** Null: the contract gave no reason that can be shown. */
export function decodeTronRevertReason(resultHex: string): string | null {
  const reason = resultHex.startsWith(errorSelector)
    ? decodeAbiString(resultHex.slice(errorSelector.length))
    : null;
  return reason !== null && reason.length > longestReason ? `${reason.slice(0, longestReason - 1)}…` : reason;
}
