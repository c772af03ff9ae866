/*
 * Reads a System program instruction: the first four bytes choose the kind, and accounts are taken
 * by position. Kinds with a seed ask `seedEndIn` where their remaining fields begin, while the
 * others use fixed offsets. Transfers and new accounts give null when an account or the amount is
 * missing.
 */
import type { InstructionData } from './instruction_data';
import type { SolanaEffect } from './solana_effect';
import { whole } from './whole';

/**
 * The instruction's number takes 4 bytes and the base address 32, which makes 36; the seed's
 * length takes 8 more, which makes 44.
 */
const seedLengthOffset = 36;
const seedOffset = 44;

/** Of an instruction for the System program. */
export function systemEffectOf(accounts: readonly string[], data: InstructionData): SolanaEffect | null {
  const [first = '', second, third] = accounts;
  switch (data.uint32(0)) {
    case 0:
      return createEffect(first, second, data.uint64(4), data.address(20));
    case 1:
      return { kind: 'assign', account: first, owner: data.address(4) };
    case 2:
      return transferEffect(first, second, data.uint64(4));
    case 3: {
      const end = seedEndIn(data);
      // Lamports and space take 8 bytes each before the owner. A seed of 3 bytes ends at 47, so
      // the owner is at 63.
      return end === null ? null : createEffect(first, second, data.uint64(end), data.address(end + 16));
    }
    case 4:
    case 5:
    case 6:
    case 7:
    case 12:
      return { kind: 'nonce' };
    case 8:
      return { kind: 'allocate', account: first, space: data.uint64(4) };
    case 9: {
      const end = seedEndIn(data);
      return end === null ? null : { kind: 'allocate', account: first, space: data.uint64(end) };
    }
    case 10: {
      const end = seedEndIn(data);
      return end === null ? null : { kind: 'assign', account: first, owner: data.address(end) };
    }
    case 11:
      // The second account is the base, whose signature moves the money out of the first.
      return transferEffect(second, third, data.uint64(4));
    case 13:
      // The new account comes first here and the payer second. With only one account it stands for
      // both.
      return createEffect(second ?? first, first, data.uint64(4), data.address(20));
    default:
      return null;
  }
}

function createEffect(
  source: string,
  newAccount: string | undefined,
  lamports: bigint | null,
  owner: string | null,
): SolanaEffect | null {
  // The owner is added after the check, so an unreadable one stays null and doesn't hide the new
  // account.
  const created = whole({ kind: 'createAccount', source, newAccount, lamports });
  return created && { ...created, owner };
}

function transferEffect(
  authority: string | undefined,
  destination: string | undefined,
  lamports: bigint | null,
): SolanaEffect | null {
  return whole({ kind: 'transfer', authority, destination, lamports });
}

/** Where the fields after a seed begin. */
function seedEndIn(data: InstructionData): number | null {
  // Bounded before the conversion, because a 64-bit length can exceed what a number holds exactly.
  const length = data.uint64(seedLengthOffset);
  return length === null || length > data.length ? null : seedOffset + Number(length);
}
