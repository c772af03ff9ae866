/*
 * Caches wallet transfers in `tx_cache`, one row for each wallet, transaction and asset.
 * `upsertTransfers` turns a transfer into column values and `getTransfer` reverses that for a
 * single transaction. Amounts travel as decimal text so that a bigint keeps all its digits, times
 * as milliseconds, and the direction as 1 or 0.
 */
import { token } from '#/toolkit/locator';
import { WalletTransfer } from '../wallet/wallet_transfer';
import type { AppDatabase } from './app_database';
import { accessCache } from './cache_access';
import { insertOrReplace } from './insert_or_replace';
import { numberOf, textOf } from './row_values';

/** The transfers that history pages have shown, without their fee, privacy and purpose. */
export class TxCacheDataSource {
  readonly #database: AppDatabase;

  constructor(database: AppDatabase) {
    this.#database = database;
  }

  /** `now` in milliseconds since the epoch. */
  async upsertTransfers(walletId: string, transfers: readonly WalletTransfer[], now: number): Promise<void> {
    // An empty page ends here without touching the database.
    if (transfers.length === 0) {
      return;
    }
    // Each transfer is its own statement. Assets of one transaction get separate rows, while a
    // repeated wallet, transaction and asset replaces the earlier row, including its sync time.
    await accessCache(this.#database, 'Failed to cache transfers', (database) =>
      database.batch(
        transfers.map((transfer) =>
          insertOrReplace('tx_cache', {
            wallet_id: walletId,
            tx_id: transfer.txId,
            asset_id: transfer.assetId,
            amount: transfer.amount.toString(),
            incoming: Number(transfer.incoming),
            confirmations: transfer.confirmations,
            timestamp: transfer.timestamp.getTime(),
            last_synced_at: now,
            comment: transfer.comment,
          }),
        ),
      ),
    );
  }

  /** Of a transaction that moved several assets, the transfer with the largest amount. */
  getTransfer(walletId: string, txId: string): Promise<WalletTransfer | null> {
    return accessCache(this.#database, 'Failed to read cached transfer', async (database) => {
      // Amounts are text, so length is compared first: "1000" beats "999", which plain text order
      // would put on top. Equal lengths then sort correctly digit by digit, as long as amounts are
      // not negative.
      const [row] = await database.query(
        `SELECT tx_id, asset_id, amount, incoming, confirmations, timestamp, comment FROM tx_cache
          WHERE wallet_id = ? AND tx_id = ? ORDER BY LENGTH(amount) DESC, amount DESC LIMIT 1`,
        [walletId, txId],
      );
      return row
        ? new WalletTransfer({
            txId: textOf(row.tx_id),
            assetId: textOf(row.asset_id),
            amount: BigInt(textOf(row.amount)),
            incoming: row.incoming === 1,
            confirmations: numberOf(row.confirmations),
            timestamp: new Date(numberOf(row.timestamp)),
            comment: textOf(row.comment),
          })
        : null;
    });
  }
}

export const txCacheDataSourceToken = token<TxCacheDataSource>('TxCacheDataSource');
