import type { Asset } from '#/core/assets/asset';
import { askWallet } from '../frame/ask_wallet';
import { decodeSolanaDappTransaction, parseSolanaDappTransaction } from './decode_solana_dapp_transaction';
import { reviewSolanaDappTransaction } from './review/review_solana_dapp_transaction';
import type { SolanaTransactionReview } from './review/solana_transaction_review';
import type { SolanaCall } from './solana_dapp_wallet';
import { solanaErrorOf } from './solana_error_of';

export interface ReviewedTransaction {
  readonly bytes: Uint8Array;
  readonly blockhash: string;
  readonly review: SolanaTransactionReview;
}

/** Has a node try it out. Throws a `SolanaDappRefusal` for what the wallet never signs, or an `EthRpcError`. */
export async function reviewForPage(
  call: SolanaCall,
  bytes: Uint8Array,
  tokens: readonly Asset[],
): Promise<ReviewedTransaction> {
  const { address } = call;
  const wire = parseSolanaDappTransaction(bytes, address);
  const tables = await askWallet(
    call,
    (wallet) => wallet.readLookupTables(wire.message.tables),
    solanaErrorOf,
  );
  const transaction = decodeSolanaDappTransaction(wire, tables, address);
  const trial = await askWallet(
    call,
    (wallet) => wallet.simulateDappTransaction(transaction.accountKeys, bytes),
    solanaErrorOf,
  );
  const review = reviewSolanaDappTransaction(transaction, trial, tokens, address);
  return { bytes, blockhash: wire.message.recentBlockhash, review };
}
