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

export function isKnownProgram(program: string): boolean {
  return knownPrograms.has(program);
}

/** Whether a program acts in the wallet's name that may keep something for it, which no balance tells of. */
export function usesUnknownProgram({ accountKeys, wire }: SolanaDappTransaction, wallet: string): boolean {
  const place = accountKeys.indexOf(wallet);
  return wire.message.instructions.some(
    ({ accountIndexes, programIndex }) =>
      !isKnownProgram(accountKeys[programIndex] ?? '') && accountIndexes.includes(place),
  );
}
