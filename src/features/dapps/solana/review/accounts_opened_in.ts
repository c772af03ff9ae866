import { base58 } from '@scure/base';
import { isSolanaTokenProgram } from '#/core/wallet/solana/solana_programs';
import type { SolanaDappTransaction } from '../decode_solana_dapp_transaction';
import { isKnownProgram } from './uses_unknown_program';

const ownerLength = 32;

/**
 * The token accounts that a page's own instructions open for the wallet, each with its mint. What a program opens can be
 * somebody else's by the time that it counts, and so can an account that a program has had before.
 */
export function accountsOpenedIn(
  { accountKeys, wire }: SolanaDappTransaction,
  wallet: string,
): ReadonlyMap<string, string> {
  const opened = new Map<string, string>();
  const seen = new Set<string>();
  for (const { accountIndexes, data, programIndex } of wire.message.instructions) {
    const accounts = Array.from(accountIndexes, (index) => accountKeys[index] ?? '');
    const program = accountKeys[programIndex] ?? '';
    const [account = '', mint = ''] = accounts;
    if (!isKnownProgram(program)) {
      for (const touched of accounts) {
        seen.add(touched);
      }
    } else if (isSolanaTokenProgram(program) && ownerIn(accounts, data) === wallet && !seen.has(account)) {
      opened.set(account, mint);
    }
  }
  return opened;
}

/** Whose account an instruction of a token program opens; null for other instructions. */
function ownerIn(accounts: readonly string[], data: Uint8Array): string | null {
  switch (data[0]) {
    case 1:
      return accounts[2] ?? null;
    case 16:
    case 18:
      return base58.encode(data.subarray(1, 1 + ownerLength));
    default:
      return null;
  }
}
