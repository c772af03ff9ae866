import {
  associatedTokenProgram,
  computeBudgetProgram,
  formerMemoProgram,
  lookupTableProgram,
  memoProgram,
  stakeProgram,
  systemProgram,
  token2022Program,
  tokenPrograms,
} from '#/core/wallet/solana/solana_programs';
import type { SolanaDappTransaction } from '../decode_solana_dapp_transaction';
import { upgradeableLoaderProgram } from '../effects/solana_effects_of';
import { voteProgram } from '../effects/vote_effects_of';

const knownPrograms: ReadonlySet<string> = new Set([
  ...tokenPrograms,
  associatedTokenProgram,
  computeBudgetProgram,
  formerMemoProgram,
  lookupTableProgram,
  memoProgram,
  stakeProgram,
  systemProgram,
  upgradeableLoaderProgram,
  voteProgram,
]);

/** What a transfer is about: two accounts, the token and who allows it. */
const transferAccounts = 4;

/**
 * Whether a program that nobody knows gets to use an account. What such programs keep for a wallet, such as deposits, no
 * balance tells.
 */
export function usesUnknownProgram({ accountKeys, wire }: SolanaDappTransaction, account: string): boolean {
  const place = accountKeys.indexOf(account);
  return wire.message.instructions.some(({ accountIndexes, programIndex }) => {
    const program = accountKeys[programIndex] ?? '';
    // A newer token can have a program of its maker's that each transfer calls, with all further accounts.
    const isHandedOn = program === token2022Program && accountIndexes.indexOf(place, transferAccounts) >= 0;
    return isHandedOn || (!knownPrograms.has(program) && accountIndexes.includes(place));
  });
}
