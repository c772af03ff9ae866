/*
 * Closes the open wallet and opens a stored one in its place, and turns whatever is thrown on the
 * way into a Result, so that callers see a refusal and no rejection. The password is read first,
 * then openWallet runs the switch and calls back to release the old session, and the new id is
 * remembered last. One PhaseTimer goes through all of it, and its laps end up in a single
 * perf.switch log line.
 */
import { WalletMessages } from '#/l10n/wallet_messages';
import { withTimeLimit } from '#/toolkit/timers';
import { CoinType } from '../../coins/coin_type';
import { EngineBusyException } from '../../error/exceptions';
import { ok, type Result } from '../../error/result';
import type { WalletRecord } from '../../registry/wallet_record';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import { PhaseTimer } from '../../utils/phase_timer';
import { EngineTimeoutException } from '../../wallet/engine/answer_within';
import { defaultWalletFilePath } from '../../wallet_files/default_wallet_file_path';
import { refuse, stoppedByLock } from '../refusals';
import { sentenceFor } from '../sentence_for';
import type { WalletServices } from '../wallet_services';
import { AppLockedError, openWallet } from './open_wallet';
import { rememberActiveWallet } from './remember_active_wallet';

/** For everything, from the first read to the wallet that syncs. */
const budgetMs = 60_000;
/**
 * Bounds the password read, which runs before openWallet and so outside the limits handed to it.
 */
const readLimitMs = 10_000;

const words = {
  landed: 'Onboarding: node pick landed mid-switch',
  moving: 'repointing',
  move: 'Onboarding: post-switch repoint',
  before: 'bound node',
  failed: 'its switch failed',
};

/** Wallets of these two never sync beside each other: their native engines can live in one library. */
const sharingLibrary: ReadonlySet<CoinType> = new Set([CoinType.zano, CoinType.monero]);

type Outcome = 'ok' | 'locked' | 'timedOut' | 'engineBusy' | 'failed';

/** Opens a stored wallet in place of the open one. The app may lock at any time, which ends it. */
export async function replaceOpenWallet(
  services: WalletServices,
  record: WalletRecord,
  lockToken: number,
): Promise<Result<void>> {
  const { id, coin } = record;
  const timer = new PhaseTimer();
  // Taken before anything is released, so that the log line can still name the coin that was left.
  const source = services.session.wallet?.coin.name ?? 'none';
  let busyRetries = 0;
  const logOutcome = (outcome: Outcome) => {
    const retries = busyRetries > 0 ? ` busyRetries=${busyRetries}` : '';
    AppLogger.i(`perf.switch ${source}->${coin.name} ${outcome} ${timer.summary()}${retries}`);
  };
  try {
    const password = await readPassword(services, id);
    timer.lap('keychain');
    // Nothing has been released yet, so the open wallet stays open, and no perf line is written.
    if (password === null) {
      return refuse(WalletMessages.noneForNetwork);
    }
    const path = defaultWalletFilePath(services.files, id);
    timer.lap('path');
    await openWallet(services, {
      walletId: id,
      location: { coin, path, password },
      lockToken,
      // Handed over instead of run here: what openWallet refuses before it calls this, such as
      // missing files, leaves the previous wallet open.
      makeRoom: async () => {
        await releaseSession(services, coin);
        timer.lap('release');
      },
      limits: { total: budgetMs, busy: budgetMs },
      timer,
      onBusy: () => {
        busyRetries += 1;
        AppLogger.i(
          `Onboarding: the previous wallet is still closing; retrying the switch to "${id}" shortly.`,
        );
      },
      words,
    });
    // Comes after openWallet has resolved, so a switch that failed to open does not become the
    // remembered wallet.
    await rememberActiveWallet(services.activeWallet, id);
    timer.lap('begin');
    AppLogger.i(`Onboarding: switched the session to "${id}".`);
    logOutcome('ok');
    return ok();
  } catch (error) {
    const [outcome, refusal] = explain(error, id, timer);
    logOutcome(outcome);
    return refusal;
  }
}

function readPassword({ storage }: WalletServices, walletId: string): Promise<string | null> {
  // The plain Error thrown here is no EngineTimeoutException, so a silent keychain is logged as
  // "failed" and not as "timedOut".
  return withTimeLimit(storage.readWalletPassword(walletId), readLimitMs, () => {
    throw new Error('Secure storage did not answer in time');
  });
}

async function releaseSession({ engineIdle, session }: WalletServices, target: CoinType): Promise<void> {
  // A Tron target waits for Tron alone; a Zano or Monero target waits for both coins.
  const coins = sharingLibrary.has(target) ? sharingLibrary : new Set([target]);
  const released = session.wallet;
  if (released) {
    session.clearForSwitch();
  }
  // Awaited even if no wallet was open just now, since one released by an earlier switch may still
  // be closing.
  await session.settledFor(coins);
  // True for a Monero target as well, because its set is the shared one.
  if (coins.has(CoinType.zano)) {
    await engineIdle();
  }
  if (released) {
    AppLogger.i(
      `Onboarding: released the previous ${released.coin.name} wallet for a switch to ${target.name}.`,
    );
  }
}

function explain(error: unknown, walletId: string, timer: PhaseTimer): [Outcome, Result<void>] {
  // Comes first because a lock is no error: it gets an info line and skips the error log below.
  if (error instanceof AppLockedError) {
    return ['locked', stoppedByLock(`switch to "${walletId}"`)];
  }
  const log = (end: string) => AppLogger.e(`Onboarding: switching to "${walletId}" ${end}.`);
  if (error instanceof EngineBusyException) {
    // Changes the log text alone: at 60,000 ms or more the time ran out, at 12,000 ms the opening
    // gave up earlier. The outcome and the sentence are the same.
    const isOver = timer.totalMs >= budgetMs;
    log(
      isOver
        ? 'ran out of time waiting for the previous wallet to close'
        : 'gave up — the previous wallet is still closing',
    );
    return ['engineBusy', refuse(WalletMessages.stillStopping)];
  }
  const isLate = error instanceof EngineTimeoutException;
  // Logs the type of the error and not its message, which may quote the recovery phrase.
  log(isLate ? `timed out after ${budgetMs / 1000}s` : `failed (${errorType(error)})`);
  return [isLate ? 'timedOut' : 'failed', refuse(sentenceFor(error, WalletMessages.notOpened))];
}
