/*
 * Adds up lamports, with 0 for accounts that don't exist.
 */
import type { MaybeEncodedAccount } from '@solana/kit';

export function lamportsOf(account: MaybeEncodedAccount): bigint {
  return account.exists ? account.lamports : 0n;
}

/** What a transaction cost: nobody else has what went missing. */
export function feeOf({
  after,
  before,
}: {
  readonly before: readonly MaybeEncodedAccount[];
  readonly after: readonly MaybeEncodedAccount[];
}): bigint {
  // Both lists must hold the same accounts: 100 and 50 before, 90 and 55 after, make a fee of 5.
  return sumOf(before) - sumOf(after);
}

function sumOf(accounts: readonly MaybeEncodedAccount[]): bigint {
  return accounts.reduce((sum, account) => sum + lamportsOf(account), 0n);
}
