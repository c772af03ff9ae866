import { AliasMessages } from '#/l10n/alias_messages';
import { CoinType } from '../coins/coin_type';
import { atomicToDecimal } from '../money/atomic_to_decimal';
import { ZanoProtocol } from '../money/coin_protocol';

/** An alias that can be looked up. */
export const kAliasResolvePattern = /^[a-z0-9]{1,25}$/;

/** An alias that may be registered. */
export const kAliasRegisterPattern = /^[a-z0-9]{6,25}$/;

/** The network fee of a registration; the price of the alias comes on top. */
export const kFeeAtomic = ZanoProtocol.feeAtomic;

/** " @Alice " → "alice". Do this before any of the checks. */
export function normalizeAlias(text: string): string {
  return text.trim().replace(/^@/, '').trim().toLowerCase();
}

export function isResolvableAlias(alias: string): boolean {
  return kAliasResolvePattern.test(alias);
}

export interface AliasVerdict {
  /** What to tell the user, or null when there is nothing to say. */
  readonly message: string | null;
  readonly valid: boolean;
}

export function validateAliasForRegistration(alias: string): AliasVerdict {
  if (alias.length < 6) {
    return { message: AliasMessages.reserved, valid: false };
  }
  if (alias.length > 25) {
    return { message: AliasMessages.tooLong, valid: false };
  }
  if (!kAliasRegisterPattern.test(alias)) {
    return { message: AliasMessages.malformed, valid: false };
  }
  return { message: null, valid: true };
}

/** With every digit: what an alias costs has to be exact. */
export function atomicToZanoString(atomic: bigint): string {
  return atomicToDecimal(atomic, CoinType.zano.decimals);
}
