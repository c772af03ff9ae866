import type { InstructionData } from './instruction_data';
import type { SolanaEffect } from './solana_effect';
import { whole } from './whole';

/** What the network takes at most for each byte that it keeps. */
export const lamportsPerByte = 6_960n;

/** Of an instruction for the loader of programs that can be changed later. */
export function loaderEffectOf(accounts: readonly string[], data: InstructionData): SolanaEffect | null {
  const [first = '', second, third] = accounts;
  if (second === undefined) {
    return null;
  }
  switch (data.uint32(0)) {
    case 2:
      return roomEffect(second, data.uint64(4), { payer: first, authority: accounts[7] });
    case 6:
      return roomEffect(first, data.uint32(4), { payer: accounts[3], authority: undefined });
    case 9:
      return roomEffect(first, data.uint32(4), { payer: accounts[4], authority: third });
    case 3:
      return whole({
        kind: 'upgrade',
        program: second,
        upload: third,
        destination: accounts[3],
        authority: accounts[6],
      });
    case 4:
      return { kind: 'setAuthority', account: first, authority: second, newAuthority: third ?? null };
    case 5: {
      const [, , , program] = accounts;
      const closed = whole({ kind: 'close', account: first, destination: second, authority: third });
      return closed && program !== undefined ? { ...closed, program } : closed;
    }
    case 7:
      return whole({ kind: 'setAuthority', account: first, authority: second, newAuthority: third });
    default:
      return null;
  }
}

/**
 * Someone pays for a program's room, and whoever may close the program gets it. A trial can show less than that, or nothing:
 * the program's owner puts SOL there for that time, and takes it away again.
 */
function roomEffect(
  code: string,
  bytes: bigint | number | null,
  { authority, payer }: { readonly authority: string | undefined; readonly payer: string | undefined },
): SolanaEffect | null {
  return payer === authority || bytes === null
    ? null
    : whole({
        kind: 'transfer',
        authority: payer,
        destination: code,
        lamports: BigInt(bytes) * lamportsPerByte,
      });
}
