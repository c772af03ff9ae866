import {
  type Address,
  appendTransactionMessageInstructions,
  type Blockhash,
  compileTransaction,
  createTransactionMessage,
  getBase64EncodedWireTransaction,
  isTransactionWithinSizeLimit,
  setTransactionMessageFeePayer,
  setTransactionMessageLifetimeUsingBlockhash,
} from '@solana/kit';
import { systemProgram } from '../solana_programs';
import { type SolanaInstructionOrder, solanaSendInstructions } from './solana_instructions';
import type { SolanaSendPlan } from './solana_send_plan';

/** The transaction as it is signed. */
export function solanaSendMessage(order: SolanaInstructionOrder, blockhash: string) {
  const empty = setTransactionMessageFeePayer(
    order.payer as Address,
    createTransactionMessage({ version: 'legacy' }),
  );
  const lasting = setTransactionMessageLifetimeUsingBlockhash(
    // How long it lasts is no part of the bytes.
    { blockhash: blockhash as Blockhash, lastValidBlockHeight: 0n },
    empty,
  );
  return compileTransaction(appendTransactionMessageInstructions(solanaSendInstructions(order), lasting));
}

/** The transaction for a trial, where the node fills in what is missing: with empty signatures and no price. */
export function solanaSendForSimulation(payer: string, plan: SolanaSendPlan): string {
  return getBase64EncodedWireTransaction(trialOf(payer, plan));
}

/** The network takes no long transactions. */
export function isSolanaSendShortEnough(payer: string, plan: SolanaSendPlan): boolean {
  return isTransactionWithinSizeLimit(trialOf(payer, plan));
}

function trialOf(payer: string, plan: SolanaSendPlan) {
  const order = { payer, plan, computeUnitLimit: 1_400_000, microLamportsPerUnit: 0 };
  return solanaSendMessage(order, systemProgram);
}
