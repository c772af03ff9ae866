/*
 * Replaces the session's open wallet with a stored one, all within one time budget. `run` turns
 * every throw into a refusal; inside it, the password and path are read first, then the old wallet
 * is released, and only then is the new one built, opened and synced. `#open` repeats attempts on
 * that same wallet object while the engine is busy, and `#begin` hands it to the session. The lock
 * token taken at the start is compared again after the waits, since a lock in between makes the
 * switch void.
 */
import { CoinType } from '#/core/coins/coin_type';
import { EngineBusyException } from '#/core/error/exceptions';
import { ok, type Result } from '#/core/error/result';
import { awaitPendingAutoPick } from '#/core/nodes/await_pending_auto_pick';
import type { WalletRecord } from '#/core/registry/wallet_record';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { PhaseTimer } from '#/core/utils/phase_timer';
import type { LifecycleWallet } from '#/core/wallet/lifecycle_wallet';
import { hasPendingZanoScan } from '#/core/wallet/zano/restore_scan';
import { defaultWalletFilePath } from '#/core/wallet_files/default_wallet_file_path';
import { delay, withTimeLimit } from '#/toolkit/timers';
import type { OnboardingServices } from './onboarding_services';
import { refuse, sentences, stoppedByLock } from './refusals';

/** For everything, from the first read to the wallet that syncs. */
const budgetMs = 60_000;
const readLimitMs = 10_000;
const busyPauseMs = 2_000;

const notOpened = "Couldn't open that wallet. Please try again.";

/** Their native engines live in one library: a wallet of either waits until one of the other has closed. */
const sharingLibrary: ReadonlySet<CoinType> = new Set([CoinType.zano, CoinType.monero]);

type Outcome = 'ok' | 'locked' | 'timedOut' | 'engineBusy' | 'failed';

/** Opens a stored wallet in place of the open one. During each wait the app may lock, which ends it. */
export class WalletOpening {
  /**
   * Until `#begin` succeeds, the new wallet belongs to this object and not to the session, so the
   * paths that give up on it have to discard it here.
   */
  readonly #services: OnboardingServices;
  readonly #record: WalletRecord;
  readonly #lockToken: number;
  readonly #timer = new PhaseTimer();
  readonly #source: string;
  #busyRetries = 0;

  constructor(services: OnboardingServices, record: WalletRecord, lockToken: number) {
    this.#services = services;
    this.#record = record;
    this.#lockToken = lockToken;
    // Read at construction because the release later clears the session's wallet, while the log
    // lines still need to name where the switch came from.
    this.#source = services.session.wallet?.coin.name ?? 'none';
  }

  async run(): Promise<Result<void>> {
    try {
      return await this.#run();
    } catch (error) {
      AppLogger.e(`Onboarding: switching to "${this.#record.id}" failed`, error);
      this.#logOutcome('failed');
      return refuse(notOpened);
    }
  }

  async #run(): Promise<Result<void>> {
    const { files, nodes, storage, walletFactory } = this.#services;
    const { id, coin } = this.#record;
    // A slow read throws instead of returning null, so it ends in the catch of `run`. Null is kept
    // for the other case: storage answered, and has no password for this id.
    const password = await withTimeLimit(storage.readWalletPassword(id), readLimitMs, () => {
      throw new Error('Secure storage did not answer in time');
    });
    this.#timer.lap('keychain');
    if (password === null) {
      return refuse('No saved wallet for this network.');
    }
    const path = defaultWalletFilePath(files, id);
    this.#timer.lap('path');
    const restoreScan = coin === CoinType.zano && (await hasPendingZanoScan(files, path));
    // Last check before the open wallet is let go: a lock noticed here ends the switch with the
    // previous session untouched.
    if (this.#hasLocked) {
      return this.#stopByLock();
    }
    // The release and the node pick don't depend on each other, so they share the wait. Both must
    // be over before the factory makes the new wallet.
    await Promise.all([this.#releaseSession(), awaitPendingAutoPick(nodes, { restoreScan })]);
    this.#timer.lap('autoPick');
    if (this.#hasLocked) {
      return this.#stopByLock();
    }
    return this.#open(await walletFactory({ coin, path, password }));
  }

  async #releaseSession(): Promise<void> {
    const { engineIdle, session } = this.#services;
    const { coin } = this.#record;
    // A switch to Zano waits for Zano and Monero wallets alike, and so does one to Monero. A coin
    // outside the set waits only for wallets of its own kind.
    const coins = sharingLibrary.has(coin) ? sharingLibrary : new Set([coin]);
    const hadWallet = session.wallet !== null;
    if (hadWallet) {
      session.clearForSwitch();
    }
    await session.settledFor(coins);
    // True for a Monero target too, as its set is the shared one.
    if (coins.has(CoinType.zano)) {
      await engineIdle();
    }
    if (hadWallet) {
      AppLogger.i(`Onboarding: released the previous ${this.#source} wallet for a switch to ${coin.name}.`);
    }
    this.#timer.lap('release');
  }

  /** Tries again, with the same wallet, while the one before it still holds the engine. */
  async #open(wallet: LifecycleWallet): Promise<Result<void>> {
    const { id } = this.#record;
    // The budget covers the whole switch, not each attempt: if reading and releasing took 15 s, 45
    // s are left for all attempts and pauses together.
    while (this.#remainingMs > 0) {
      const attempt = await this.#attempt(wallet);
      if (attempt === 'opened') {
        return this.#begin(wallet);
      }
      if (attempt === 'timedOut') {
        AppLogger.e(`Onboarding: switching to "${id}" timed out after ${budgetMs / 1000}s.`);
        this.#logOutcome('timedOut');
        return refuse(notOpened);
      }
      // With 1,500 ms left, a pause of 2,000 ms would use up the rest, so it gives up at once
      // instead of letting the user wait for nothing.
      if (this.#remainingMs <= busyPauseMs) {
        return this.#giveUpBusy(wallet, 'gave up — the previous wallet is still closing');
      }
      AppLogger.i(
        `Onboarding: the previous wallet is still closing; retrying the switch to "${id}" shortly.`,
      );
      this.#busyRetries += 1;
      await delay(busyPauseMs);
      // The wallet exists by now but no session knows it, so it is discarded before the lock is
      // reported.
      if (this.#hasLocked) {
        this.#discard(wallet);
        return this.#stopByLock();
      }
    }
    return this.#giveUpBusy(wallet, 'ran out of time waiting for the previous wallet to close');
  }

  /** Closes the wallet unless it opened, or may open when the engine is free. */
  async #attempt(wallet: LifecycleWallet): Promise<'opened' | 'busy' | 'timedOut'> {
    // Kept apart from the time limit, which stops the waiting but not the work: after a timeout
    // the same promise tells when the engine is done with the wallet.
    const opening = this.#openAndSync(wallet);
    try {
      return await withTimeLimit(
        opening.then(() => 'opened' as const),
        this.#remainingMs,
        () => {
          void this.#discardWhenSettled(wallet, opening);
          return 'timedOut';
        },
      );
    } catch (error) {
      // The wallet is not discarded here, because `#open` uses it again for the next attempt. Any
      // other error ends the switch and is passed on to `run`.
      if (error instanceof EngineBusyException) {
        return 'busy';
      }
      this.#discard(wallet);
      throw error;
    }
  }

  async #openAndSync(wallet: LifecycleWallet): Promise<void> {
    await wallet.open();
    this.#timer.lap('open');
    await wallet.startSync();
    this.#timer.lap('startSync');
  }

  async #begin(wallet: LifecycleWallet): Promise<Result<void>> {
    const { activeWallet, session } = this.#services;
    const { id } = this.#record;
    // The session compares the token itself as it takes the wallet. The id is stored as the active
    // one only afterwards, so a refused wallet never becomes the stored choice.
    if (!session.beginUnlessLocked(this.#lockToken, id, wallet)) {
      return this.#stopByLock();
    }
    await activeWallet.write(id);
    this.#timer.lap('begin');
    AppLogger.i(`Onboarding: switched the session to "${id}".`);
    this.#logOutcome('ok');
    return ok();
  }

  get #remainingMs(): number {
    return budgetMs - this.#timer.totalMs;
  }

  get #hasLocked(): boolean {
    return this.#services.session.lockGeneration !== this.#lockToken;
  }

  #stopByLock(): Result<void> {
    this.#logOutcome('locked');
    return stoppedByLock(`switch to "${this.#record.id}"`);
  }

  #giveUpBusy(wallet: LifecycleWallet, reason: string): Result<void> {
    AppLogger.e(`Onboarding: switching to "${this.#record.id}" ${reason}.`);
    this.#discard(wallet);
    this.#logOutcome('engineBusy');
    return refuse(sentences.engineBusy);
  }

  #discard(wallet: LifecycleWallet): void {
    this.#services.session.discard(wallet, 'its switch failed');
  }

  /** An engine that still opens the wallet would not hear of its end. */
  async #discardWhenSettled(wallet: LifecycleWallet, opening: Promise<void>): Promise<void> {
    // The catch turns a late failure into a log line, so the discard follows whether the opening
    // succeeded or not.
    await opening.catch((error) =>
      AppLogger.i(`Onboarding: the abandoned switch ended with an error (${errorType(error)}).`),
    );
    this.#discard(wallet);
  }

  #logOutcome(outcome: Outcome): void {
    // Left out when there was no retry; after two pauses the line ends in ` busyRetries=2`.
    const retries = this.#busyRetries > 0 ? ` busyRetries=${this.#busyRetries}` : '';
    const route = `${this.#source}->${this.#record.coin.name}`;
    AppLogger.i(`perf.switch ${route} ${outcome} ${this.#timer.summary()}${retries}`);
  }
}
