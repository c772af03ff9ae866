/*
 * Asks for the restore info, and asks again whenever the engine refused as busy and its long
 * refresh has since ended. Between requests the wallet's status is polled every half second. One
 * timer, started before the first request, covers all rounds, so a refresh that begins anew
 * doesn't lengthen the 30 seconds. Running out of time or getting no answer ends in a
 * `WalletSyncingException`.
 */
import { delay } from '#/toolkit/timers';
import {
  EngineUnresponsiveException,
  RpcException,
  WalletClosedException,
  WalletException,
  WalletSyncingException,
} from '../../error/exceptions';
import { errorType } from '../../utils/error_type';
import type { JsonObject } from '../../utils/json_object';
import { AppLogger } from '../../utils/logger';
import { PhaseTimer } from '../../utils/phase_timer';
import type { WalletLife } from './wallet_life';
import { extractSeed } from './wallet_replies';
import type { WalletWorker } from './wallet_worker';

const longestWaitMs = 30_000;
const pauseMs = 500;

/** Gives the phrase, once the engine has ended the long refresh in which it refuses to tell it. */
export async function readRestoreInfo(
  worker: WalletWorker,
  life: WalletLife,
  seedPassword: string,
): Promise<string> {
  const timer = new PhaseTimer();
  // Has no bound of its own: a seed, an error or the spent time ends it.
  for (let refusals = 0; ; refusals += 1) {
    const reply = await askUnlessBusy(worker, seedPassword, timer);
    if (reply) {
      if (refusals > 0) {
        AppLogger.i(
          `ZanoFfiWallet: long refresh ended after ${timer.totalMs}ms; get_restore_info answered on retry ${refusals}`,
        );
      }
      return seedOf(reply);
    }
    if (refusals === 0) {
      AppLogger.i('ZanoFfiWallet: the engine is in a long refresh; get_restore_info waits for its end');
    }
    // True is no promise. If the engine is busy again by the next request, the loop takes another
    // round with the time that is left.
    if (!(await longRefreshEnds(worker, life, timer))) {
      AppLogger.w(
        `ZanoFfiWallet: engine still in long refresh after ${timer.totalMs}ms (${refusals + 1} refusals); giving up on get_restore_info`,
      );
      throw stillSyncing();
    }
  }
}

/** Null: the engine refuses because it is in a long refresh. */
async function askUnlessBusy(
  worker: WalletWorker,
  seedPassword: string,
  timer: PhaseTimer,
): Promise<JsonObject | null> {
  try {
    return await worker.getRestoreInfo(seedPassword);
  } catch (error) {
    if (error instanceof EngineUnresponsiveException) {
      AppLogger.w(
        `ZanoFfiWallet: get_restore_info unanswered after ${timer.totalMs}ms (engine mutex held); giving up`,
      );
      throw stillSyncing();
    }
    // Only the end of the message tells this refusal from others, which are passed on at once.
    if (error instanceof RpcException && error.message.endsWith(': BUSY')) {
      return null;
    }
    throw error;
  }
}

/** False: it took too long, counted from the first request. */
async function longRefreshEnds(worker: WalletWorker, life: WalletLife, timer: PhaseTimer): Promise<boolean> {
  // A function, since time goes by with each `await`.
  const left = () => longestWaitMs - timer.totalMs;
  while (left() > 0) {
    // With 200ms left it pauses 200ms, not 500.
    await delay(Math.min(left(), pauseMs));
    if (life.isClosed) {
      throw new WalletClosedException('Wallet closed while waiting for the engine to finish its refresh');
    }
    if (left() > 0 && (await hasLeftLongRefresh(worker))) {
      // The status read may itself use up the time; an end seen too late counts as none.
      return left() > 0;
    }
  }
  return false;
}

async function hasLeftLongRefresh(worker: WalletWorker): Promise<boolean> {
  try {
    const { is_in_long_refresh: isInLongRefresh } = await worker.getWalletStatus();
    // A missing flag counts as ended. The next request for the restore info then shows whether
    // that is so.
    return isInLongRefresh !== true;
  } catch (error) {
    if (error instanceof WalletClosedException) {
      throw error;
    }
    AppLogger.d(`ZanoFfiWallet: status read failed while waiting out the long refresh (${errorType(error)})`);
    // A failed read costs one more pause and not the whole wait, while a closed wallet gets
    // through above.
    return false;
  }
}

function seedOf(reply: JsonObject): string {
  const seed = extractSeed(reply) ?? '';
  // Blanks alone count as no seed, but a real seed is returned untrimmed.
  if (seed.trim() === '') {
    throw new WalletException('Restore info did not contain a seed');
  }
  return seed;
}

function stillSyncing(): WalletSyncingException {
  return new WalletSyncingException(
    'The wallet is still syncing with the network. Please try again in a moment.',
  );
}
