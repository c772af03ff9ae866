import type { MoneroTxRow } from '#/platform/engines/monero_calls';
import { nativeAsset } from '../../assets/native_asset';
import { CoinType } from '../../coins/coin_type';
import { WalletTransfer } from '../wallet_transfer';

const pageSize = 10;

/** A page of the history, newest first. */
export function moneroTransfersPage(rows: readonly MoneroTxRow[], offset: number): WalletTransfer[] {
  return [...rows]
    .sort((a, b) => b.timestamp - a.timestamp)
    .slice(offset, offset + pageSize)
    .map(
      ({ hash, amount, incoming, confirmations, timestamp }) =>
        new WalletTransfer({
          txId: hash,
          assetId: nativeAsset(CoinType.monero).id,
          amount,
          incoming,
          confirmations,
          timestamp: new Date(timestamp * 1000),
        }),
    );
}
