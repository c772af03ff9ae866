/*
 * Reads an inner instruction from a node's JSON and gives the same kind of effects as for an outer
 * one. Worded instructions go to `parsedEffectOf`, and raw ones are decoded from base58 and handed
 * to `solanaEffectsOf`. A worded token batch is split, and each readable part runs through
 * `solanaInnerEffectsOf` again under the batch's program.
 */
import { base58 } from '@scure/base';
import { jsonMember } from '#/core/utils/json_member';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { isSolanaTokenProgram } from '#/core/wallet/solana/solana_programs';
import { parsedEffectOf } from './parsed_effect_of';
import type { SolanaEffect } from './solana_effect';
import { solanaEffectsOf } from './solana_effects_of';

/** What an instruction does that a program calls, as nodes write it: some of them in words. */
export function solanaInnerEffectsOf(instruction: unknown): readonly SolanaEffect[] {
  const { accounts, data, parsed, programId } = isJsonObject(instruction) ? instruction : {};
  if (typeof programId !== 'string') {
    return [];
  }
  // The words win over raw data when both are there. Without a text type and an info object the
  // raw form is tried.
  if (isJsonObject(parsed) && typeof parsed.type === 'string' && isJsonObject(parsed.info)) {
    if (isSolanaTokenProgram(programId) && parsed.type === 'batch') {
      return batchEffectsOf(programId, parsed.info);
    }
    const effect = parsedEffectOf(programId, parsed.type, parsed.info);
    return effect ? [effect] : [];
  }
  const bytes = typeof data === 'string' ? bytesOrNull(data) : null;
  return bytes && Array.isArray(accounts)
    ? solanaEffectsOf(
        programId,
        accounts.filter((account) => typeof account === 'string'),
        bytes,
      )
    : [];
}

/** What the node doesn't put into words that can be read may be anything, such as an allowance. */
function batchEffectsOf(programId: string, info: JsonObject): readonly SolanaEffect[] {
  // Takes the first list in the info, under whatever key. Without one, the single null becomes one
  // unreadable effect, so the batch doesn't vanish from the result.
  const parts = Object.values(info).find(Array.isArray) ?? [null];
  return parts.flatMap((part: unknown) => {
    // A part may itself be the object with type and info, so it stands in for `parsed` when it has
    // no such field.
    const { accounts, data, parsed = part } = isJsonObject(part) ? part : {};
    const isReadable = isJsonObject(jsonMember(parsed, 'info')) || (Array.isArray(accounts) && data);
    return isReadable ? solanaInnerEffectsOf({ programId, accounts, data, parsed }) : { kind: 'unreadable' };
  });
}

/**
 * The decoder throws on characters outside its alphabet; null turns that into no effects.
 */
function bytesOrNull(text: string): Uint8Array | null {
  try {
    return base58.decode(text);
  } catch {
    return null;
  }
}
