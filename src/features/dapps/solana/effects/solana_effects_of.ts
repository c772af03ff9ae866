/*
 * Turns one Solana instruction, given as a program address, account addresses and raw bytes, into
 * a list of effects. Memo and compute budget instructions are settled first because they need no
 * accounts; what follows needs at least one. Stake, vote and token instructions can yield several
 * effects each, while a program in the table yields one or none, which `listed` wraps. An empty
 * list means that nothing was recognised, not that the instruction does nothing.
 */
import {
  associatedTokenProgram,
  computeBudgetProgram,
  formerMemoProgram,
  isSolanaTokenProgram,
  lookupTableProgram,
  memoProgram,
  stakeProgram,
  systemProgram,
} from '#/core/wallet/solana/solana_programs';
import { InstructionData } from './instruction_data';
import { loaderEffectOf } from './loader_effect_of';
import { lookupTableEffectOf } from './lookup_table_effect_of';
import type { SolanaEffect } from './solana_effect';
import { stakeEffectsOf } from './stake_effects_of';
import { systemEffectOf } from './system_effect_of';
import { tokenEffectsOf } from './token_effects_of';
import { voteEffectsOf, voteProgram } from './vote_effects_of';
import { whole } from './whole';

export const upgradeableLoaderProgram = 'BPFLoaderUpgradeab1e11111111111111111111111';

/** Of the program for associated accounts. The one before it opens an account in any case. */
const openIfMissing = 1;

/**
 * A program that isn't a key here gives undefined, so the optional call skips it and `listed`
 * makes an empty list.
 */
const effectsByProgram: Readonly<
  Record<string, (accounts: readonly string[], data: InstructionData) => SolanaEffect | null>
> = {
  [systemProgram]: systemEffectOf,
  [upgradeableLoaderProgram]: loaderEffectOf,
  [lookupTableProgram]: lookupTableEffectOf,
  [associatedTokenProgram]: associatedEffectOf,
};

/** What an instruction does. Nothing for programs and instructions that the wallet doesn't know. */
export function solanaEffectsOf(
  program: string,
  accounts: readonly string[],
  bytes: Uint8Array,
): readonly SolanaEffect[] {
  if (program === memoProgram || program === formerMemoProgram) {
    return [{ kind: 'memo', text: new TextDecoder().decode(bytes) }];
  }
  const data = new InstructionData(bytes);
  if (program === computeBudgetProgram) {
    return listed(budgetEffectOf(data));
  }
  // `systemEffectOf` puts an empty text in place of a missing first account. Without this check
  // its effects could name an account that isn't there.
  if (accounts.length === 0) {
    return [];
  }
  if (program === stakeProgram) {
    return stakeEffectsOf(accounts, data);
  }
  if (program === voteProgram) {
    return voteEffectsOf(accounts, data);
  }
  // The token reader gets the raw bytes because it may have to cut a batch into parts, each read
  // from its own start.
  return isSolanaTokenProgram(program)
    ? tokenEffectsOf(accounts, bytes)
    : listed(effectsByProgram[program]?.(accounts, data));
}

/** Without data it opens an account too. */
function associatedEffectOf(accounts: readonly string[], data: InstructionData): SolanaEffect | null {
  const [payer, account, owner] = accounts;
  // First bytes 0 and 1 count, and so does no data, which is read as 0; from 2 on there is no
  // effect.
  return (data.byte(0) ?? 0) <= openIfMissing ? whole({ kind: 'makeRoom', account, owner, payer }) : null;
}

/**
 * The first byte is the kind and the value follows at offset 1. A value that reads as null drops
 * the effect, through `whole`.
 */
function budgetEffectOf(data: InstructionData): SolanaEffect | null {
  switch (data.byte(0)) {
    case 2:
      return whole({ kind: 'computeLimit', units: data.uint32(1) });
    case 3:
      return whole({ kind: 'computePrice', microLamports: data.uint64(1) });
    default:
      return null;
  }
}

function listed(effect: SolanaEffect | null | undefined): readonly SolanaEffect[] {
  return effect ? [effect] : [];
}
