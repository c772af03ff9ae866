/*
 * Looks a transfer up by its transaction id in the cache of the wallet that the session has open,
 * and turns an error on the way into a failed `Result`.
 */
import type { TxCacheDataSource } from '#/core/database/tx_cache_data_source';
import { failureOf } from '#/core/error/failure_of';
import { CacheFailure } from '#/core/error/failures';
import { attempt, type Result } from '#/core/error/result';
import { sessionWalletId } from '#/core/session/session_wallet_id';
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import type { CachedTransferRepository } from '../domain/cached_transfer_repository';

export class CachedTransferRepositoryImpl implements CachedTransferRepository {
  readonly #cache: Pick<TxCacheDataSource, 'getTransfer'>;
  readonly #session: Pick<WalletSessionManager, 'walletId'>;

  constructor(
    cache: Pick<TxCacheDataSource, 'getTransfer'>,
    session: Pick<WalletSessionManager, 'walletId'>,
  ) {
    this.#cache = cache;
    this.#session = session;
  }

  getCachedTransfer(txId: string): Promise<Result<WalletTransfer | null>> {
    // The wallet's id is read inside the callback, anew for each call. A change of wallet is thus
    // followed, and an error from `sessionWalletId` takes the same path as one from the cache.
    return attempt(
      () => this.#cache.getTransfer(sessionWalletId(this.#session), txId),
      (error) => failureOf(error, CacheFailure, 'Failed to read cached transfer'),
    );
  }
}
