/*
 * Has a node simulate an unsigned send, and returns the compute units used and, on request, the
 * balance of the account it opens. A failure in the simulation is thrown as a refusal worded for
 * the plan.
 */
import { TransactionException } from '../../../error/transaction_errors';
import { jsonMember } from '../../../utils/json_member';
import { isJsonObject } from '../../../utils/json_object';
import { answerValue, confirmed, integerOrNull } from '../rpc/solana_answers';
import type { SolanaRpc } from '../rpc/solana_rpc';
import { solanaSendForSimulation } from './solana_send_message';
import type { SolanaSendPlan } from './solana_send_plan';
import { solanaSendRefusal } from './solana_send_refusals';

export interface SolanaTrial {
  readonly payer: string;
  readonly plan: SolanaSendPlan;
  readonly rentMinimum: bigint | null;
  /** An account that the transaction opens. */
  readonly opened?: string | null;
}

interface SolanaTrialResult {
  /** The compute units that it used. */
  readonly units: number;
  /** What the opened account holds then. */
  readonly openedLamports: bigint | null;
}

/** Has a node try the transaction out. Throws what the network would have against it. */
export async function simulateSolanaSend(
  rpc: SolanaRpc,
  { opened = null, payer, plan, rentMinimum }: SolanaTrial,
): Promise<SolanaTrialResult> {
  // Nothing is signed yet, so signature checks are off, and the node puts in a recent blockhash of
  // its own.
  const answer = await rpc.request('simulateTransaction', [
    solanaSendForSimulation(payer, plan),
    {
      encoding: 'base64',
      sigVerify: false,
      replaceRecentBlockhash: true,
      ...confirmed,
      ...(opened !== null && { accounts: { addresses: [opened], encoding: 'base64' } }),
    },
  ]);
  const result = answerValue(answer);
  if (!isJsonObject(result)) {
    throw new TransactionException('The Solana node did not simulate the send');
  }
  const { accounts, err = null, unitsConsumed } = result;
  // Checked before the units, so that the network's reason wins over a missing cost.
  if (err !== null) {
    throw solanaSendRefusal(err, plan, rentMinimum);
  }
  // A missing count becomes 0 and is refused, because the fee is worked out from it.
  const units = integerOrNull(unitsConsumed) ?? 0n;
  if (units <= 0n) {
    throw new TransactionException('The Solana node did not report what the send costs');
  }
  // One address was asked for at most, so only a list of exactly one is read.
  const [account] = Array.isArray(accounts) && accounts.length === 1 ? accounts : [];
  const lamports = integerOrNull(jsonMember(account, 'lamports')) ?? 0n;
  // A balance of 0 or none reported gives null.
  return { units: Number(units), openedLamports: lamports > 0n ? lamports : null };
}
