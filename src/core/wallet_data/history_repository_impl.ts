import type { TxCacheDataSource } from '../database/tx_cache_data_source';
import { failureOf } from '../error/failure_of';
import { WalletFailure } from '../error/failures';
import { attempt, fail, type Result } from '../error/result';
import { sessionWalletId } from '../session/session_wallet_id';
import type { WalletSessionManager } from '../session/wallet_session_manager';
import { AppLogger } from '../utils/logger';
import type { PageRequest, TransfersPage, WalletEngineOps } from '../wallet/wallet_capabilities';
import type { HistoryRepository } from './history_repository';

interface HistoryRepositoryParts {
  readonly engine: Pick<WalletEngineOps, 'getTransfersPage'>;
  readonly cache: Pick<TxCacheDataSource, 'upsertTransfers'>;
  readonly session: Pick<WalletSessionManager, 'walletId' | 'generation'>;
  readonly clock: { now(): number };
}

/** Reads pages from the open wallet and keeps them for the time when it can't be asked. */
export class HistoryRepositoryImpl implements HistoryRepository {
  readonly #parts: HistoryRepositoryParts;

  constructor(parts: HistoryRepositoryParts) {
    this.#parts = parts;
  }

  async getTransactions(request: PageRequest): Promise<Result<TransfersPage>> {
    const { engine, session } = this.#parts;
    const { generation } = session;
    const walletId = sessionWalletId(session);
    const hasChanged = () => session.generation !== generation;

    const page = await attempt(
      () => engine.getTransfersPage(request),
      (error) => failureOf(error, WalletFailure, 'Failed to load history'),
    );
    if (page.ok && !hasChanged()) {
      await this.#remember(walletId, page.value);
    }
    return hasChanged() ? fail(new WalletFailure('Wallet session changed')) : page;
  }

  async #remember(walletId: string, { transfers }: TransfersPage): Promise<void> {
    const { cache, clock } = this.#parts;
    try {
      await cache.upsertTransfers(walletId, transfers, clock.now());
    } catch (error) {
      AppLogger.w(`tx_cache write-through failed (ignored): ${error}`);
    }
  }
}
