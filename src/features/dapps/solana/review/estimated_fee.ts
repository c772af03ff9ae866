/*
 * Works out a fee in lamports from the signatures and the compute budget that a transaction asks
 * for.
 */
import { computeBudgetProgram } from '#/core/wallet/solana/solana_programs';
import type { SolanaDappTransaction } from '../decode_solana_dapp_transaction';

const lamportsPerSignature = 5000n;
const unitsPerInstruction = 200_000;
const mostUnits = 1_400_000;
const microLamports = 1_000_000n;

/** What the network takes, for nodes that don't tell. */
export function estimatedFee({ accountKeys, effects, wire }: SolanaDappTransaction): bigint {
  const { instructions, requiredSignatures } = wire.message;
  const limit = effects.findLast((effect) => effect.kind === 'computeLimit')?.units;
  const price = effects.findLast((effect) => effect.kind === 'computePrice')?.microLamports ?? 0n;
  const working = instructions.filter(
    ({ programIndex }) => accountKeys[programIndex] !== computeBudgetProgram,
  );
  // Without a limit, three instructions besides those for the budget make 600,000 units, and eight
  // are capped at 1,400,000.
  const units = BigInt(Math.min(limit ?? working.length * unitsPerInstruction, mostUnits));
  // Rounds the priority part up: price 1 with 200,000 units gives 1 lamport, so 5001 with one
  // signature.
  return (
    lamportsPerSignature * BigInt(requiredSignatures) + (price * units + microLamports - 1n) / microLamports
  );
}
