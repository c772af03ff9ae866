import { answerWithin } from '#/core/wallet/engine/answer_within';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import type { WalletWorker } from './wallet_worker';

const limitMs = 3_000;

/** Saves the wallet's file where a failure does no harm. Gives whether it was saved in time. */
export async function storeQuietly(worker: WalletWorker, reason: string): Promise<boolean> {
  try {
    await answerWithin(worker.store(), limitMs);
    AppLogger.i(`ZanoFfiWallet persisted wallet file (${reason})`);
    return true;
  } catch (error) {
    AppLogger.w(`ZanoFfiWallet store() ${reason} failed (non-fatal, ${errorType(error)})`);
    return false;
  }
}
