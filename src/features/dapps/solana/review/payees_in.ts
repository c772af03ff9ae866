/*
 * Adds up what is paid out by receiver and asset, so that several payments of one kind to one
 * address become a single row, and leaves out amounts without a payee.
 */
import type { Asset } from '#/core/assets/asset';
import type { PaidAmount } from './paid_out';
import type { SolanaPayee } from './solana_transaction_review';
import { tokenFor } from './token_for';

/** Who gets something, and how much of each asset. The largest amounts come first. */
export function payeesIn(paid: readonly PaidAmount[], tokens: readonly Asset[]): readonly SolanaPayee[] {
  const payees = new Map<string, SolanaPayee>();
  for (const { payee: address, ...change } of paid) {
    if (address !== null) {
      // SOL has no mint, so its key ends in the text "null" and never meets that of a token.
      const key = `${address} ${change.mint}`;
      const amount = (payees.get(key)?.amount ?? 0n) + change.amount;
      const asset = change.mint === null ? null : tokenFor(change.mint, tokens);
      payees.set(key, { ...change, address, amount, asset });
    }
  }
  return [...payees.values()].sort((one, other) => (one.amount < other.amount ? 1 : -1));
}
