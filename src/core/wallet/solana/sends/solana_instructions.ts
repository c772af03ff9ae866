import { AccountRole, getTupleEncoder, getUtf8Encoder, type Instruction } from '@solana/kit';
import { associatedTokenProgram, computeBudgetProgram, memoProgram, systemProgram } from '../solana_programs';
import { type AccountUse, solanaInstruction as instruction, u8, u32, u64 } from './solana_instruction';
import type { SolanaSendPlan, SolanaTokenTransfer, SolPayment } from './solana_send_plan';
import { solanaStakeInstructions } from './solana_stake_instructions';

const { READONLY, READONLY_SIGNER, WRITABLE, WRITABLE_SIGNER } = AccountRole;

export interface SolanaInstructionOrder {
  readonly payer: string;
  readonly plan: SolanaSendPlan;
  readonly computeUnitLimit: number;
  readonly microLamportsPerUnit: number;
}

export function solanaSendInstructions(order: SolanaInstructionOrder): readonly Instruction[] {
  const { computeUnitLimit, microLamportsPerUnit, payer, plan } = order;
  return [
    instruction(computeBudgetProgram, [], getTupleEncoder([u8, u32]).encode([2, computeUnitLimit])),
    instruction(computeBudgetProgram, [], getTupleEncoder([u8, u64]).encode([3, microLamportsPerUnit])),
    ...paymentInstructions(payer, plan),
  ];
}

/** Where the payment itself stands. It is the last instruction, which has the references. */
export function transferIndexOf(plan: SolanaSendPlan): number {
  return 1 + paymentInstructions(systemProgram, plan).length;
}

function paymentInstructions(payer: string, { memo, payment, references }: SolanaSendPlan): Instruction[] {
  const memos = memo === null ? [] : [instruction(memoProgram, [], getUtf8Encoder().encode(memo))];
  if (payment.kind === 'sol') {
    return [...memos, solTransfer(payer, payment, references)];
  }
  if (payment.kind !== 'token') {
    return solanaStakeInstructions(payer, payment);
  }
  const { openFor, sources } = payment;
  const transfers = sources.map((source, place) =>
    tokenTransfer(payer, payment, source, place === sources.length - 1 ? references : []),
  );
  return [
    ...(openFor === null ? [] : [openTokenAccount(payer, openFor, payment)]),
    ...transfers.slice(0, -1),
    ...memos,
    ...transfers.slice(-1),
  ];
}

function solTransfer(
  payer: string,
  { lamports, recipient }: SolPayment,
  references: readonly string[],
): Instruction {
  return instruction(
    systemProgram,
    [[payer, WRITABLE_SIGNER], [recipient, WRITABLE], ...references.map(asReference)],
    getTupleEncoder([u32, u64]).encode([2, lamports]),
  );
}

/** Does nothing when somebody else opened the account meanwhile. */
function openTokenAccount(
  payer: string,
  owner: string,
  { destination, mint, program }: SolanaTokenTransfer,
): Instruction {
  return instruction(
    associatedTokenProgram,
    [
      [payer, WRITABLE_SIGNER],
      [destination, WRITABLE],
      [owner, READONLY],
      [mint, READONLY],
      [systemProgram, READONLY],
      [program, READONLY],
    ],
    u8.encode(1),
  );
}

function tokenTransfer(
  payer: string,
  { decimals, destination, mint, program, withFee }: SolanaTokenTransfer,
  { account, amount, fee }: SolanaTokenTransfer['sources'][number],
  references: readonly string[],
): Instruction {
  return instruction(
    program,
    [
      [account, WRITABLE],
      [mint, READONLY],
      [destination, WRITABLE],
      [payer, READONLY_SIGNER],
      ...references.map(asReference),
    ],
    withFee
      ? getTupleEncoder([u8, u8, u64, u8, u64]).encode([26, 1, amount, decimals, fee])
      : getTupleEncoder([u8, u64, u8]).encode([12, amount, decimals]),
  );
}

function asReference(address: string): AccountUse {
  return [address, READONLY];
}
