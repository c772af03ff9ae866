import type { MoneroTxRow } from '#/platform/engines/monero_calls';
import { nativeAsset } from '../../assets/native_asset';
import { CoinType } from '../../coins/coin_type';
import type { TransfersPage } from '../wallet_capabilities';
import { WalletTransfer } from '../wallet_transfer';

const pageSize = 10;

/** A page of the history, newest first. */
export function moneroTransfersPage(rows: readonly MoneroTxRow[], offset: number): TransfersPage {
  const newestFirst = [...rows].sort((a, b) => b.timestamp - a.timestamp);
  const end = offset + pageSize;
  return { transfers: newestFirst.slice(offset, end).map(transferOf), hasOlder: end < rows.length };
}

function transferOf({ hash, amount, incoming, confirmations, timestamp }: MoneroTxRow): WalletTransfer {
  return new WalletTransfer({
    txId: hash,
    assetId: nativeAsset(CoinType.monero).id,
    amount,
    incoming,
    confirmations,
    timestamp: new Date(timestamp * 1000),
  });
}
