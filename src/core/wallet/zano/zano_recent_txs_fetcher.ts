/*
 * Asks the engine for one page and, when that fails with an AppException, asks again with the
 * older method and the same parameters.
 */
import { AppException } from '../../error/exceptions';
import type { JsonObject } from '../../utils/json_object';
import { AppLogger } from '../../utils/logger';
import type { WalletWorker } from './wallet_worker';

const method = 'get_recent_txs_and_info3';
const olderMethod = 'get_recent_txs_and_info';

/** Reads pages of the history, newest first, also from engines that know only the older request. */
export class ZanoRecentTxsFetcher {
  /**
   * Kept per fetcher, so an engine that needs the fallback for each page is logged once.
   */
  #isFallbackLogged = false;

  async fetchPage(
    worker: Pick<WalletWorker, 'invokeRead'>,
    { count, offset }: { count: number; offset: number },
  ): Promise<JsonObject> {
    const params = {
      offset,
      count,
      update_provision_info: true,
      exclude_mining_txs: true,
      order: 'FROM_END_TO_BEGIN',
    };
    try {
      return await worker.invokeRead(method, params);
    } catch (error) {
      if (!(error instanceof AppException)) {
        throw error;
      }
      this.#logFallback(error);
      // Any AppException leads here, not just an unknown method. If this request fails too, its
      // error reaches the caller.
      return worker.invokeRead(olderMethod, params);
    }
  }

  #logFallback({ message }: AppException): void {
    if (!this.#isFallbackLogged) {
      this.#isFallbackLogged = true;
      AppLogger.d(`Zano ${method} failed — falling back to ${olderMethod}: ${message}`);
    }
  }
}
