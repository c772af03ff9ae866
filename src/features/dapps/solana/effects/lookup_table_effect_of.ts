import type { InstructionData } from './instruction_data';
import type { SolanaEffect } from './solana_effect';
import { whole } from './whole';

const close = 4;

/** Of an instruction for the program that keeps lookup tables. */
export function lookupTableEffectOf(accounts: readonly string[], data: InstructionData): SolanaEffect | null {
  const [account, authority, destination] = accounts;
  return data.uint32(0) === close ? whole({ kind: 'close', account, destination, authority }) : null;
}
