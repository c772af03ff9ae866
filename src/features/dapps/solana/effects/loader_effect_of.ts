import type { InstructionData } from './instruction_data';
import type { SolanaEffect } from './solana_effect';
import { whole } from './whole';

/** Of an instruction for the loader of programs that can be changed later. */
export function loaderEffectOf(accounts: readonly string[], data: InstructionData): SolanaEffect | null {
  const [first = '', second, third] = accounts;
  if (second === undefined) {
    return null;
  }
  switch (data.uint32(0)) {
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
    case 5:
      return whole({ kind: 'close', account: first, destination: second, authority: third });
    case 7:
      return whole({ kind: 'setAuthority', account: first, authority: second, newAuthority: third });
    default:
      return null;
  }
}
