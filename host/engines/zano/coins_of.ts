/*
 * Replays the transactions in the order given, taking away spent coins and adding received ones,
 * so a coin's origin must come before its spending.
 */
import { unlockConfirmations } from './ledger';
import type { Coin, Transaction } from './transaction';

export interface OwnedCoin extends Coin {
  readonly isUnlocked: boolean;
}

/** What an address has after these transactions. */
export function coinsOf(
  address: string,
  transactions: readonly Transaction[],
  chainHeight: number,
): readonly OwnedCoin[] {
  const coins = new Map<string, OwnedCoin>();
  for (const { inputs, outputs, height } of transactions) {
    for (const { id } of inputs) {
      coins.delete(id);
    }
    // The transaction's own block counts: at chain height 100, height 91 makes 10 confirmations.
    const isUnlocked = chainHeight - height + 1 >= unlockConfirmations;
    for (const coin of outputs.filter(({ owner }) => owner === address)) {
      coins.set(coin.id, { ...coin, isUnlocked });
    }
  }
  return [...coins.values()];
}
