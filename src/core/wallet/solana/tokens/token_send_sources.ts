/*
 * Splits a payment over token accounts, taking as much as possible from each in turn until nothing
 * is left to pay.
 */
import type { SolanaTokenAccount } from '../state/solana_token_account';

export interface TokenSendSource {
  readonly account: string;
  readonly amount: bigint;
}

/** The accounts that a payment takes from: the preferred one first, then the fullest. Empty: they don't have enough. */
export function tokenSendSources(
  accounts: readonly SolanaTokenAccount[],
  amount: bigint,
  preferred = '',
): readonly TokenSendSource[] {
  // The filter makes a new array, so sorting leaves the caller's list in its order.
  const candidates = accounts
    .filter((account) => !account.frozen && account.amount > 0n)
    .sort((a, b) => {
      const byPreference = Number(b.address === preferred) - Number(a.address === preferred);
      return byPreference || (a.amount < b.amount ? 1 : -1);
    });
  const sources: TokenSendSource[] = [];
  let rest = amount;
  for (const candidate of candidates) {
    if (rest === 0n) {
      break;
    }
    // With 50, 30 and 20 and an amount of 70, this takes 50, then 20 of the 30, and never reaches
    // the last.
    const isEnough = candidate.amount >= rest;
    const taken = isEnough ? rest : candidate.amount;
    sources.push({ account: candidate.address, amount: taken });
    rest -= taken;
  }
  return rest === 0n ? sources : [];
}
