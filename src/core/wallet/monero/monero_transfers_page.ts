/*
 * Maps engine rows to wallet transfers and cuts pages of ten from them.
 */
import type { MoneroTxRow } from '#/platform/engines/monero_calls';
import { nativeAsset } from '../../assets/native_asset';
import { CoinType } from '../../coins/coin_type';
import type { TransfersPage } from '../wallet_capabilities';
import { WalletTransfer } from '../wallet_transfer';

const pageSize = 10;

/** A page of the activity, newest first. */
export function moneroTransfersPage(transfers: readonly WalletTransfer[], offset: number): TransfersPage {
  const newestFirst = [...transfers].sort((a, b) => b.timestamp.getTime() - a.timestamp.getTime());
  // Of 25 transfers, offset 10 ends at 20 and leaves older ones; offset 20 ends at 30, so the
  // slice gives five and hasOlder is false.
  const end = offset + pageSize;
  return { transfers: newestFirst.slice(offset, end), hasOlder: end < transfers.length };
}

export function moneroTransferOf(row: MoneroTxRow): WalletTransfer {
  const { hash, amount, fee, incoming, confirmations, timestamp } = row;
  // An outgoing row of amount 0 counts as a payment to oneself, and only then is the fee passed
  // on.
  const isToSelf = !incoming && amount === 0n;
  return new WalletTransfer({
    txId: hash,
    assetId: nativeAsset(CoinType.monero).id,
    amount,
    incoming,
    confirmations,
    timestamp: new Date(timestamp * 1000),
    ...(isToSelf && { feeAtomic: fee, purpose: 'selfTransfer' }),
  });
}
