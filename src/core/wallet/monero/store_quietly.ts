import { answerWithin } from '#/core/wallet/engine/answer_within';
import { AppLogger } from '../../utils/logger';
import type { MoneroWorker } from './monero_worker';

const limitMs = 3_000;

/** Saves the wallet where a failure does no harm. */
export async function storeQuietly(worker: MoneroWorker): Promise<void> {
  try {
    await answerWithin(worker.store(), limitMs);
  } catch (error) {
    AppLogger.d(`Monero best-effort store failed: ${error}`);
  }
}
