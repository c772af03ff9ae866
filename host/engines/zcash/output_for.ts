/*
 * Checks a payment and turns it into an output, or throws an EngineRefusal for the first thing
 * that is wrong. `owner` is the receiver in the chosen pool, while `address` keeps the text that
 * was paid.
 */
import { parseZcashAddress } from '#/core/address/codecs/parse_zcash_address';
import type { ZcashPool } from '#/platform/engines/zcash_calls';
import { EngineRefusal } from '../engine_refusal';
import type { Output } from './transaction';

export const longestMemo = 512;

interface PaymentTarget {
  readonly address: string;
  readonly amount: bigint;
  readonly memo: string;
}

/** Pays the newest pool that the address has a part for. `orchardPool` is 2 before Ironwood is there, and 3 since. */
export function outputFor({ address, amount, memo }: PaymentTarget, orchardPool: 2 | 3): Output {
  // For an address that can't be parsed all three are undefined, so it ends at the check of the
  // owner below.
  const { orchard, sapling, transparent } = parseZcashAddress(address)?.receivers ?? {};
  const [pool, owner]: readonly [ZcashPool, string | null | undefined] = orchard
    ? [orchardPool, orchard]
    : sapling
      ? [1, sapling]
      : [0, transparent];
  if (!owner) {
    throw new EngineRefusal('This is not a Zcash address.');
  }
  if (amount <= 0n) {
    throw new EngineRefusal('There is nothing to pay.');
  }
  if (memo !== '' && pool === 0) {
    throw new EngineRefusal('A transparent address takes no memo.');
  }
  // Counts bytes of UTF-8, not characters: an "é" takes two.
  if (Buffer.byteLength(memo) > longestMemo) {
    throw new EngineRefusal(`The memo is longer than ${longestMemo} bytes.`);
  }
  return { owner, pool, amount, address, memo };
}
