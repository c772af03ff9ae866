import { delay } from '#/toolkit/timers';
import { CoinType } from '../../coins/coin_type';
import {
  AppException,
  EngineBusyException,
  EngineUnresponsiveException,
  NetworkException,
  WalletClosedException,
  WalletFilesMissingException,
} from '../../error/exceptions';
import { isDiskFull } from '../../error/is_disk_full';
import { awaitPendingAutoPick } from '../../nodes/await_pending_auto_pick';
import type { UnlockedWith } from '../../session/wallet_session_manager';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import { PhaseTimer } from '../../utils/phase_timer';
import { answerWithin, EngineTimeoutException } from '../../wallet/engine/answer_within';
import { EngineStoppedException } from '../../wallet/engine/engine_stopped_exception';
import type { LifecycleWallet, WalletLocation } from '../../wallet/lifecycle_wallet';
import { hasPendingZanoScan } from '../../wallet/pending_zano_scan';
import {
  hasPhraseFile,
  keepPhraseTwice,
  otherPhraseOf,
  tryOtherPhrase,
} from '../../wallet_files/phrase_file';
import type { WalletServices } from '../wallet_services';
import { type FollowWords, followNodeChoice } from './follow_node_choice';

const busyPauseMs = 2_000;

export type OpenWalletServices = Pick<WalletServices, 'files' | 'nodes' | 'session' | 'walletFactory'>;

/** A wallet to open, and how the one who asks for it waits and logs. */
export interface WalletOpening {
  readonly walletId: string;
  readonly location: WalletLocation;
  /** The session's lock generation when this was asked for. */
  readonly lockToken: number;
  /** Left out: the session keeps what it knows. */
  readonly unlockedWith?: UnlockedWith;
  /** Resolves when no wallet stands in the way any more. */
  readonly makeRoom: () => Promise<void>;
  readonly limits: {
    /** Milliseconds for everything, from the timer's start on. */
    readonly total: number;
    /** Milliseconds, from the first try on, for which a busy engine is asked again. */
    readonly busy: number;
  };
  readonly timer: PhaseTimer;
  /** The engine is asked again soon. */
  readonly onBusy: () => void;
  readonly words: FollowWords & {
    /** "its unlock failed" */
    readonly failed: string;
  };
}

/** The app locked while a wallet opened. Nothing of it stays open. */
export class AppLockedError extends Error {
  override readonly name = 'AppLockedError';
}

/**
 * Opens a stored wallet, lets it sync and makes it the session's. Throws an `AppLockedError`, an `EngineBusyException`
 * when the wallet before it never closed, an `EngineTimeoutException`, or what the wallet throws. One without its files is
 * refused before any other has to make room. One whose file is damaged opens from the copy.
 */
export async function openWallet(
  services: OpenWalletServices,
  opening: WalletOpening,
): Promise<LifecycleWallet> {
  const { files } = services;
  const { makeRoom, walletId } = opening;
  if (!(await hasPhraseFile(files, walletId))) {
    throw new WalletFilesMissingException(`The files of "${walletId}" are missing`);
  }
  try {
    return await openFromFile(services, opening);
  } catch (error) {
    if (!canBeDamage(error) || (await otherPhraseOf(files, walletId)) === null) {
      throw error;
    }
    AppLogger.w(`Wallet files: "${walletId}" didn't open (${errorType(error)}), and is tried again.`);
  }
  // The copy can lack what was scanned and noted since, so it is not for engines that stumble once.
  try {
    return await openFromFile(services, opening);
  } catch (error) {
    const phrase = canBeDamage(error) ? await otherPhraseOf(files, walletId) : null;
    if (phrase === null) {
      throw error;
    }
    await makeRoom(); // The one that failed holds the files until it is closed.
    const takeBack = await tryOtherPhrase(files, walletId, phrase);
    try {
      return await openFromFile(services, opening);
    } catch (errorOfCopy) {
      await takeBack();
      throw errorOfCopy;
    }
  }
}

/** No engine says for sure that it was the file. */
function canBeDamage(error: unknown): boolean {
  const others = [
    EngineBusyException,
    EngineStoppedException,
    EngineUnresponsiveException,
    NetworkException,
    WalletClosedException,
  ];
  return error instanceof AppException && !isDiskFull(error) && !others.some((kind) => error instanceof kind);
}

async function openFromFile(services: OpenWalletServices, opening: WalletOpening): Promise<LifecycleWallet> {
  const { files, nodes, session, walletFactory } = services;
  const { location, lockToken, makeRoom, timer, unlockedWith, walletId, words } = opening;
  const { coin, path } = location;
  const ensureUnlocked = () => {
    if (session.lockGeneration !== lockToken) {
      throw new AppLockedError();
    }
  };
  const restoreScan = coin === CoinType.zano && (await hasPendingZanoScan(files, path));
  ensureUnlocked();
  await Promise.all([makeRoom(), awaitPendingAutoPick(nodes, { restoreScan })]);
  timer.lap('autoPick');
  ensureUnlocked();

  const { url } = nodes.activeNode(coin);
  const wallet = await walletFactory(location);
  let isOpen: Promise<void> = Promise.resolve();
  try {
    await askWhileBusy(opening, (limitMs) => {
      ensureUnlocked();
      isOpen = openAndSync(wallet, timer);
      return answerWithin(isOpen, limitMs);
    });
  } catch (error) {
    const discard = () => session.discard(wallet, words.failed);
    if (error instanceof EngineTimeoutException) {
      // An engine that still opens the wallet would not hear of its end.
      void isOpen.catch(logLateError).then(discard);
    } else {
      discard();
    }
    throw error;
  }
  if (!session.beginUnlessLocked(lockToken, walletId, wallet, { unlockedWith })) {
    throw new AppLockedError();
  }
  void keepPhraseTwice(files, walletId);
  await followNodeChoice(wallet, url, nodes, words);
  ensureUnlocked();
  return wallet;
}

/** Tries again, with the same wallet, while the one before it still holds the engine. */
async function askWhileBusy(
  { limits, onBusy, timer }: WalletOpening,
  open: (limitMs: number) => Promise<void>,
): Promise<void> {
  const tries = new PhaseTimer();
  const msLeft = () => limits.total - timer.totalMs;
  while (msLeft() > 0) {
    try {
      return await open(msLeft());
    } catch (error) {
      const canWait = Math.min(msLeft(), limits.busy - tries.totalMs) > busyPauseMs;
      if (!(error instanceof EngineBusyException && canWait)) {
        throw error;
      }
    }
    onBusy();
    await delay(busyPauseMs);
  }
  throw new EngineBusyException('The previous wallet took too long to close');
}

async function openAndSync(wallet: LifecycleWallet, timer: PhaseTimer): Promise<void> {
  await wallet.open();
  timer.lap('open');
  await wallet.startSync();
  timer.lap('startSync');
}

function logLateError(error: unknown): void {
  AppLogger.i(`An open that nobody waited for any more ended with an error (${errorType(error)}).`);
}
