import { jsonMember } from '../../utils/json_member';
import { tronInteger } from './tron_integer';
import type { TronRpc } from './tron_rpc_client';

/** What became of a transaction in its block. */
export interface TronReceipt {
  readonly blockNumber: number;
  readonly feeSun: bigint;
  readonly hasFailed: boolean;
  /** How the contract ended, in the node's word. */
  readonly outcome: string | null;
}

/** Null: the node knows no block with it. */
export async function readTronReceipt(rpc: TronRpc, txId: string): Promise<TronReceipt | null> {
  const answer = await rpc.post('gettransactioninfobyid', { value: txId });
  // An empty answer, usually. Anything else that names no transaction must not pass for one.
  if (answer.id === undefined && answer.blockNumber === undefined) {
    return null;
  }
  const result = jsonMember(answer, 'receipt', 'result');
  const outcome = typeof result === 'string' ? result : null;
  return {
    blockNumber: Number(tronInteger(answer.blockNumber)),
    feeSun: tronInteger(answer.fee),
    hasFailed: answer.result === 'FAILED' || (outcome !== null && outcome !== 'SUCCESS'),
    outcome,
  };
}
