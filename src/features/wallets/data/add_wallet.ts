/*
 * Creates or restores a wallet and, unless the app locks meanwhile, leaves it open as the
 * session's wallet. `addWallet` makes one `WalletAddition` per call, which remembers the lock
 * state and the wallet object across the waits of `run`. The order matters: the old session
 * closes, the engine makes and saves the wallet, its location and PIN are stored, it is
 * registered, and then the session begins. An error thrown on the way leads to `undo` and a
 * failure. A lock is answered without `undo`, so the finished wallet stays.
 */
import { chainCapabilities } from '#/config/chain_capabilities';
import { CoinType } from '#/core/coins/coin_type';
import { EngineBusyException, RestoreDiscoveryException } from '#/core/error/exceptions';
import { type Failure, WalletFailure } from '#/core/error/failures';
import { fail, ok, type Result } from '#/core/error/result';
import { awaitPendingAutoPick } from '#/core/nodes/await_pending_auto_pick';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { answerWithin } from '#/core/wallet/engine/answer_within';
import type { LifecycleWallet } from '#/core/wallet/lifecycle_wallet';
import { withTimeLimit } from '#/toolkit/timers';
import type { CreateWalletParams } from '../domain/create_wallet_params';
import { WalletRefusedFailure } from '../domain/wallet_refused_failure';
import { closeActiveSession } from './close_active_session';
import { CreateLaps } from './create_laps';
import { engineLimitMs } from './engine_limit_ms';
import { FirstPin } from './first_pin';
import { forgetFailedWallet } from './forget_failed_wallet';
import type { OnboardingServices } from './onboarding_services';
import { prepareWalletLocation } from './prepare_wallet_location';
import { rebindIfPickLanded } from './rebind_if_pick_landed';
import { sentences, stoppedByLock } from './refusals';
import { saveWalletLocation } from './save_wallet_location';

/**
 * Milliseconds that adding a wallet waits for the seed capture hook: 5 seconds.
 */
const captureLimitMs = 5_000;

export interface NewWallet
  extends Pick<CreateWalletParams, 'coin' | 'pin' | 'walletId' | 'displayName' | 'createdAt'> {
  readonly origin: 'create' | 'restore';
  readonly passphrase: string;
  readonly restoreHeight: number | null;
  /** Makes the wallet and gives its seed phrase. */
  readonly make: (wallet: LifecycleWallet) => Promise<string>;
}

/** Makes a wallet, stores what opens it again, and leaves it open. Gives its seed phrase. */
export async function addWallet(services: OnboardingServices, plan: NewWallet): Promise<Result<string>> {
  // Made outside the `try`, so that the `catch` can reach its `undo`. Its constructor reads the
  // lock state before the first wait.
  const addition = new WalletAddition(services, plan);
  try {
    return await addition.run();
  } catch (error) {
    const { origin, walletId } = plan;
    // The error of a restore may quote the phrase.
    AppLogger.e(
      `Onboarding: ${origin} of "${walletId}" failed (${errorType(error)}).`,
      origin === 'create' ? error : undefined,
    );
    // Awaited before the answer, so that a new try doesn't start while the record and PIN of this
    // one are still being removed.
    await addition.undo();
    return fail(failureOf(error, origin));
  }
}

class WalletAddition {
  readonly #services: OnboardingServices;
  readonly #plan: NewWallet;
  /** What the session was like at the start: during each wait the app may lock. */
  readonly #lockToken: number;
  /**
   * Together with `isFirst` this decides in `run` whether the active wallet is written for the
   * session alone.
   */
  readonly #wasLocked: boolean;
  readonly #firstPin: FirstPin;
  readonly #laps = new CreateLaps();
  /**
   * Null until the factory has given the wallet. `undo` reads it to see whether there is one to
   * close.
   */
  #wallet: LifecycleWallet | null = null;

  constructor(services: OnboardingServices, plan: NewWallet) {
    this.#services = services;
    this.#plan = plan;
    this.#lockToken = services.session.lockGeneration;
    this.#wasLocked = services.session.unlockedWith === 'nothing';
    this.#firstPin = new FirstPin(services);
  }

  async run(): Promise<Result<string>> {
    const { session, nodes } = this.#services;
    const { coin, origin, pin, walletId } = this.#plan;
    await closeActiveSession(this.#services, { forSwitch: true });
    this.#laps.lap('close');
    await awaitPendingAutoPick(nodes, { restoreScan: this.#isZanoRestore });
    this.#laps.lap('pick');

    // Read before the wallet is made, because the pick may change meanwhile. `#settleAtNode` later
    // compares this URL with the one then active.
    const nodeUrl = nodes.activeNode(coin).url;
    const { wallet, seedPhrase } = await this.#make();
    // Comes after the wallet and its location are saved. If a later step throws, `undo` takes the
    // PIN back through the same `#firstPin`.
    const isFirst = await this.#firstPin.store(pin, this.#laps);
    // Before the session begins, because those who follow it look the wallet up.
    await this.#register();
    // Gets the token from the start, not a fresh one, so that a lock during any of the waits above
    // keeps the session from beginning.
    const hasBegun = session.beginUnlessLocked(
      this.#lockToken,
      walletId,
      wallet,
      isFirst ? { unlockedWith: 'pin' } : {},
    );
    // Both steps use the open wallet, so they are skipped once the app has locked.
    if (hasBegun) {
      await this.#settleAtNode(wallet, nodeUrl);
      await this.#recordAddress(wallet);
    }
    this.#laps.lap('address');
    // Also runs after a lock, so that the new wallet is the active one. If nothing had unlocked
    // the session at the start and this wasn't the first PIN, the choice is written for the
    // session only. With a first PIN, or an unlocked session, it is written in the ordinary way.
    await this.#makeActive({ forSession: this.#wasLocked && !isFirst });
    this.#laps.lap('register');
    // Returns instead of throwing: a throw would make `addWallet` undo a wallet that is complete
    // and registered.
    if (!hasBegun) {
      return stoppedByLock(`${origin} of "${walletId}"`);
    }
    await this.#notifySeedCapture(wallet, seedPhrase);
    this.#laps.lap('capture');
    AppLogger.i(`Onboarding: ${origin}d and persisted ${coin.name} wallet "${walletId}".`);
    if (origin === 'create') {
      AppLogger.i(`perf.create coin=${coin.name} first=${isFirst} ${this.#laps}`);
    }
    return ok(seedPhrase);
  }

  /** Leaves no wallet open or listed that is said to have failed. */
  async undo(): Promise<void> {
    const { session } = this.#services;
    // The session's own wallet ends with the session. One that was made but never became the
    // session's is discarded by itself, which leaves the session as it is. If the factory failed,
    // there is neither.
    if (this.#wallet && session.wallet === this.#wallet) {
      session.clear();
    } else if (this.#wallet) {
      session.discard(this.#wallet, 'it could not be added');
    }
    await forgetFailedWallet(this.#services, this.#plan.walletId, this.#firstPin);
  }

  /**
   * Such a restore waits for the node pick before it begins and is not moved afterwards, so `run`
   * and `#settleAtNode` must agree on this condition.
   */
  get #isZanoRestore(): boolean {
    return this.#plan.origin === 'restore' && this.#plan.coin === CoinType.zano;
  }

  async #make(): Promise<{ wallet: LifecycleWallet; seedPhrase: string }> {
    const location = await prepareWalletLocation(this.#services, this.#plan);
    const wallet = await this.#services.walletFactory(location);
    // Kept before the engine starts to work, so that `undo` can discard a wallet whose making
    // fails or takes too long.
    this.#wallet = wallet;
    // One limit covers both making and storing: 180,000 ms, or three minutes, for the two
    // together.
    const seedPhrase = await answerWithin(this.#makeInEngine(wallet), engineLimitMs);
    // Only after the engine has stored the wallet, so that a failed making leaves no path,
    // password or coin entry behind.
    await saveWalletLocation(this.#services, this.#plan.walletId, location);
    this.#laps.lap('keychain');
    return { wallet, seedPhrase };
  }

  async #makeInEngine(wallet: LifecycleWallet): Promise<string> {
    const seedPhrase = await this.#plan.make(wallet);
    this.#laps.lap('generate');
    await wallet.store();
    this.#laps.lap('store');
    return seedPhrase;
  }

  async #register(): Promise<void> {
    const { coin, createdAt, displayName, origin, passphrase, walletId } = this.#plan;
    const isRestored = origin === 'restore';
    // A restored wallet counts as backed up, since its phrase came from outside. A created one
    // starts with `backupConfirmed` and `restorePending` both false; a restored one has
    // `restorePending` true only where the chain's capabilities say that a restore scans.
    await this.#services.registry.add({
      id: walletId,
      coin,
      createdAt,
      displayName,
      backupConfirmed: isRestored,
      hasPassphrase: passphrase !== '',
      restorePending: isRestored && chainCapabilities[coin.name].restoreScans,
    });
  }

  /** A Zano restore waited for the node before it began, and its scan stays where it is. */
  async #settleAtNode(wallet: LifecycleWallet, nodeUrl: string): Promise<void> {
    const { nodes } = this.#services;
    if (this.#isZanoRestore) {
      return;
    }
    // The second wait is only for a wallet whose restore scan already runs. Others go straight to
    // the comparison of nodes.
    if (wallet.isRestoreScanActive) {
      await awaitPendingAutoPick(nodes, { restoreScan: true });
    }
    await rebindIfPickLanded(wallet, nodeUrl, nodes);
  }

  async #recordAddress(wallet: LifecycleWallet): Promise<void> {
    const { walletId } = this.#plan;
    // The address is a convenience here: an error is logged and goes no further, because letting
    // it out would undo a wallet that works.
    try {
      const address = await wallet.getAddress();
      if (address) {
        await this.#services.registry.setReceiveAddress(walletId, address);
      }
    } catch (error) {
      AppLogger.w(`Onboarding: the address of "${walletId}" could not be recorded yet: ${error}`);
    }
  }

  async #makeActive({ forSession }: { forSession: boolean }): Promise<void> {
    const { activeWallet } = this.#services;
    // Unlike `write`, `writeForSession` is not awaited.
    if (forSession) {
      activeWallet.writeForSession(this.#plan.walletId);
    } else {
      await activeWallet.write(this.#plan.walletId);
    }
  }

  /** Does not wait for a backup that itself waits for this change of wallet to end. */
  async #notifySeedCapture(wallet: LifecycleWallet, seedPhrase: string): Promise<void> {
    const { coin, passphrase, restoreHeight, walletId } = this.#plan;
    const ready = { coin, passphrase, restoreHeight, seedPhrase, wallet, walletId };
    try {
      // The limit ends the waiting, not the capture. An error of the hook is logged below, so
      // neither a slow nor a failing capture makes the addition fail.
      await withTimeLimit(this.#services.seedCapture.onWalletReady(ready), captureLimitMs, () =>
        AppLogger.i('Onboarding: the seed capture goes on in the background.'),
      );
    } catch (error) {
      AppLogger.w(`Onboarding: seed capture hook failed (${errorType(error)}); the wallet is unaffected.`);
    }
  }
}

function failureOf(error: unknown, origin: NewWallet['origin']): Failure {
  // A busy engine becomes a refusal with a fixed sentence that asks for another try.
  if (error instanceof EngineBusyException) {
    return new WalletRefusedFailure(sentences.engineBusy);
  }
  if (error instanceof RestoreDiscoveryException) {
    return error.toFailure();
  }
  return new WalletFailure(`Failed to ${origin} wallet: ${error}`);
}
