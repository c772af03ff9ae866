import type { WalletTransfer } from '../wallet_transfer';
import type { UtxoCoin } from './utxo_coin';

/** What follows from a wallet's state: all that people see and spend. */
export interface UtxoLedger {
  readonly coins: readonly UtxoCoin[];
  /** Newest first. */
  readonly transfers: readonly WalletTransfer[];
}

export const emptyLedger: UtxoLedger = { coins: [], transfers: [] };
