import {
  associatedTokenProgram,
  computeBudgetProgram,
  formerMemoProgram,
  lookupTableProgram,
  memoProgram,
  stakeProgram,
  systemProgram,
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

/**
 * Whether a program that nobody knows gets to use an account. What such programs keep for a wallet, such as deposits, no
 * balance tells.
 */
export function usesUnknownProgram({ accountKeys, wire }: SolanaDappTransaction, account: string): boolean {
  const place = accountKeys.indexOf(account);
  return wire.message.instructions.some(
    ({ accountIndexes, programIndex }) =>
      !knownPrograms.has(accountKeys[programIndex] ?? '') && accountIndexes.includes(place),
  );
}
