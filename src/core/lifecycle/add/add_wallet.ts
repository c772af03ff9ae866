/*
 * Adds a created or restored wallet in two phases. `make` does the steps whose failure calls for a
 * clean-up: it frees the engine where needed, makes the wallet at a node, then stores phrase, PIN,
 * password and registry entry in that order. If it throws, `undo` removes what was left and the
 * error becomes a failure. Otherwise `begin` brings the wallet into the session, unless the app
 * has locked meanwhile, and makes it the active one. A single `WalletAddition` carries the lock
 * token, the PIN state and the timings through all of this.
 */
import { chainCapabilities } from '#/config/chain_capabilities';
import { WalletMessages } from '#/l10n/wallet_messages';
import { withTimeLimit } from '#/toolkit/timers';
import { CoinType } from '../../coins/coin_type';
import { EngineBusyException } from '../../error/exceptions';
import type { Failure } from '../../error/failures';
import { RestoreDiscoveryException } from '../../error/restore_discovery';
import { fail, ok, type Result } from '../../error/result';
import { awaitPendingAutoPick } from '../../nodes/await_pending_auto_pick';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import { answerWithin } from '../../wallet/engine/answer_within';
import type { LifecycleWallet } from '../../wallet/lifecycle_wallet';
import { keepPhraseTwice } from '../../wallet_files/phrase_file';
import { engineLimitMs } from '../lend/engine_limit_ms';
import { closeActiveSession } from '../open/close_active_session';
import { followNodeChoice } from '../open/follow_node_choice';
import { forgetFailedWallet } from '../open/forget_failed_wallet';
import { rememberActiveWallet } from '../open/remember_active_wallet';
import { stoppedByLock } from '../refusals';
import { sentenceFor } from '../sentence_for';
import { WalletRefusedFailure } from '../wallet_refused_failure';
import type { WalletServices } from '../wallet_services';
import { CreateLaps } from './create_laps';
import type { CreateWalletParams } from './create_wallet_params';
import { FirstPin } from './first_pin';
import { prepareWalletLocation } from './prepare_wallet_location';

/**
 * How long `begin` waits for the seed capture hook: five seconds, then it goes on without an
 * answer.
 */
const captureLimitMs = 5_000;

const words = {
  landed: 'Onboarding: node pick landed mid-create',
  moving: 'rebinding',
  move: 'Onboarding: rebind',
  before: 'factory node',
};

/**
 * Creating and restoring differ mainly in `make`. `passphrase` and `restoreHeight` go from here to
 * the registry flag and the seed capture, not to the engine, so `make` has to bring the same
 * values itself.
 */
export interface NewWallet
  extends Pick<CreateWalletParams, 'coin' | 'pin' | 'walletId' | 'displayName' | 'createdAt'> {
  readonly origin: 'create' | 'restore';
  readonly passphrase: string;
  readonly restoreHeight: number | null;
  /** Makes the wallet and gives its seed phrase. */
  readonly make: (wallet: LifecycleWallet) => Promise<string>;
}

interface MadeWallet {
  readonly wallet: LifecycleWallet;
  readonly seedPhrase: string;
  /** The node at which it was made. */
  readonly nodeUrl: string;
  /** The app's PIN came with it. */
  readonly isFirst: boolean;
}

/** Makes a wallet, stores what opens it again, and leaves it open. Gives its seed phrase. */
export async function addWallet(services: WalletServices, plan: NewWallet): Promise<Result<string>> {
  const addition = new WalletAddition(services, plan);
  let made: MadeWallet;
  try {
    made = await addition.make();
  } catch (error) {
    // Its text may quote the phrase.
    AppLogger.e(`Onboarding: ${plan.origin} of "${plan.walletId}" failed (${errorType(error)}).`);
    // Awaited before the failure is given, so that a retry with the same `walletId` does not run
    // into this clean-up.
    await addition.undo();
    return fail(failureOf(error, plan.origin));
  }
  // The wallet stands now, and nothing takes it away again.
  return addition.begin(made);
}

/**
 * Holds one attempt. It has to be constructed before the first wait, because the constructor notes
 * the lock state against which `begin` later checks.
 */
class WalletAddition {
  readonly #services: WalletServices;
  readonly #plan: NewWallet;
  /** What the session was like at the start: during each wait the app may lock. */
  readonly #lockToken: number;
  readonly #wasLocked: boolean;
  readonly #firstPin: FirstPin;
  readonly #laps = new CreateLaps();
  /**
   * Null until the factory has answered. `undo` discards a wallet in the session only if there is
   * one here.
   */
  #wallet: LifecycleWallet | null = null;

  constructor(services: WalletServices, plan: NewWallet) {
    this.#services = services;
    this.#plan = plan;
    this.#lockToken = services.session.lockGeneration;
    this.#wasLocked = services.session.unlockedWith === 'nothing';
    this.#firstPin = new FirstPin(services);
  }

  async make(): Promise<MadeWallet> {
    const { nodes, walletFactory } = this.#services;
    const { coin, pin, walletId } = this.#plan;
    await this.#makeRoom();
    this.#laps.lap('close');
    await awaitPendingAutoPick(nodes, { restoreScan: this.#isZanoRestore });
    this.#laps.lap('pick');

    // Read once and kept, because the choice may change while the engine works; `#settleAtNode`
    // starts from this URL.
    const nodeUrl = nodes.activeNode(coin).url;
    const location = await prepareWalletLocation(this.#services, this.#plan);
    const wallet = await walletFactory(location);
    // Set before the engine works, so that `undo` also finds a wallet whose making failed or took
    // too long.
    this.#wallet = wallet;
    // One limit covers making the wallet, storing it and keeping the second copy of its phrase.
    const seedPhrase = await answerWithin(this.#makeInEngine(wallet), engineLimitMs);
    // The PIN first, because nothing would open a wallet without it.
    const isFirst = await this.#firstPin.store(pin, this.#laps);
    // Comes after the phrase is kept and the PIN stands, because the password is what makes the
    // wallet count. A try that breaks off earlier leaves remains that `prepareWalletLocation`
    // erases when the same id is tried again.
    await this.#services.storage.saveWalletPassword(walletId, location.password);
    this.#laps.lap('keychain');
    // Before the session begins, because those who follow it look the wallet up.
    await this.#register();
    return { wallet, seedPhrase, nodeUrl, isFirst };
  }

  /** Leaves nothing of a wallet that is said to have failed. */
  async undo(): Promise<void> {
    const { session } = this.#services;
    if (this.#wallet) {
      session.discard(this.#wallet, 'it could not be added');
      // The files are forgotten only after this wait; otherwise the clean-up could meet a wallet
      // that is still being closed.
      await session.settledFor(new Set([this.#plan.coin]));
    }
    await forgetFailedWallet(this.#services, this.#plan.walletId, this.#firstPin);
  }

  /**
   * Runs after the wallet is registered, so trouble with sync, address or capture is logged
   * instead of undoing the addition.
   */
  async begin(made: MadeWallet): Promise<Result<string>> {
    const { coin, origin, walletId } = this.#plan;
    const { isFirst, seedPhrase, wallet } = made;
    // Whoever has just set the first PIN counts as having entered it. For a further wallet the way
    // of unlocking is left open.
    const unlockedWith = isFirst ? 'pin' : undefined;
    const { session } = this.#services;
    // The wallet that was open until now gives way only here, once the new one is sure. When Zano
    // followed Zano, `#makeRoom` has closed it already.
    if (session.wallet) {
      session.clearForSwitch();
      await session.pendingCloses;
      this.#laps.lap('release');
    }
    // Whoever follows the session takes for granted that its wallet syncs.
    wallet.startSync().catch((error) => {
      // The start is not awaited, so a sync that fails to begin costs a log line and not the
      // wallet.
      AppLogger.w(`Onboarding: the sync of "${walletId}" did not start: ${error}`);
    });
    // False when the app has locked since the constructor took the token. Node and address are
    // then left alone, but the wallet still becomes the active one below.
    const hasBegun = session.beginUnlessLocked(this.#lockToken, walletId, wallet, { unlockedWith });
    if (hasBegun) {
      await this.#settleAtNode(made);
      await this.#recordAddress(wallet);
    }
    this.#laps.lap('address');
    // Started locked with a PIN already stored: true, and the choice is written for the session.
    // Started unlocked, or with the first PIN stored just now: false, and it is remembered.
    await this.#makeActive({ forSession: this.#wasLocked && !isFirst });
    this.#laps.lap('register');
    // Checked after `#makeActive`, since the wallet exists and stays. The caller gets a refusal
    // instead of the phrase, and the seed capture is not told.
    if (!hasBegun) {
      return stoppedByLock(`${origin} of "${walletId}"`);
    }
    await this.#notifySeedCapture(made);
    this.#laps.lap('capture');
    // Both origins end in "e", so the added "d" gives "created" or "restored".
    AppLogger.i(`Onboarding: ${origin}d and persisted ${coin.name} wallet "${walletId}".`);
    if (origin === 'create') {
      AppLogger.i(`perf.create coin=${coin.name} first=${isFirst} ${this.#laps}`);
    }
    return ok(seedPhrase);
  }

  get #isZanoRestore(): boolean {
    return this.#plan.origin === 'restore' && this.#plan.coin === CoinType.zano;
  }

  /**
   * Zano's engine holds one wallet. All others are made while the open one stays as it is: after a mistyped phrase it is
   * as if nothing had been.
   */
  async #makeRoom(): Promise<void> {
    // Closes already under way are waited for in the other branch too, while a wallet that is open
    // there stays open.
    const { session } = this.#services;
    if (this.#plan.coin === CoinType.zano && session.wallet?.coin === CoinType.zano) {
      await closeActiveSession(this.#services, { forSwitch: true });
    } else {
      await session.pendingCloses;
    }
  }

  async #makeInEngine(wallet: LifecycleWallet): Promise<string> {
    const seedPhrase = await this.#plan.make(wallet);
    this.#laps.lap('generate');
    await wallet.store();
    // Gets no phrase, just the files and the id, so it has to follow `store()`.
    await keepPhraseTwice(this.#services.files, this.#plan.walletId);
    this.#laps.lap('store');
    return seedPhrase;
  }

  /**
   * A restored wallet counts as backed up, since its phrase was at hand. `restorePending` needs a
   * chain that scans as well: a created wallet gets false on every chain.
   */
  async #register(): Promise<void> {
    const { coin, createdAt, displayName, origin, passphrase, walletId } = this.#plan;
    const isRestored = origin === 'restore';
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
  async #settleAtNode({ wallet, nodeUrl }: MadeWallet): Promise<void> {
    const { nodes } = this.#services;
    if (this.#isZanoRestore) {
      return;
    }
    if (wallet.isRestoreScanActive) {
      // A scan that is already running is given the node pick meant for scans before the wallet
      // follows the choice.
      await awaitPendingAutoPick(nodes, { restoreScan: true });
    }
    await followNodeChoice(wallet, nodeUrl, nodes, words, { isNew: true });
  }

  /**
   * An empty address is not recorded, and an error is only logged: the wallet works without the
   * entry.
   */
  async #recordAddress(wallet: LifecycleWallet): Promise<void> {
    const { walletId } = this.#plan;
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
    if (forSession) {
      activeWallet.writeForSession(this.#plan.walletId);
    } else {
      await rememberActiveWallet(activeWallet, this.#plan.walletId);
    }
  }

  /** Does not wait for a backup that itself waits for this change of wallet to end. */
  async #notifySeedCapture({ wallet, seedPhrase }: MadeWallet): Promise<void> {
    const { coin, passphrase, restoreHeight, walletId } = this.#plan;
    const ready = { coin, passphrase, restoreHeight, seedPhrase, wallet, walletId };
    try {
      await withTimeLimit(this.#services.seedCapture.onWalletReady(ready), captureLimitMs, () =>
        AppLogger.i('Onboarding: the seed capture goes on in the background.'),
      );
    } catch (error) {
      // Only the type of the error is logged, because the hook was given the phrase and the
      // passphrase and its text could quote them.
      AppLogger.w(`Onboarding: seed capture hook failed (${errorType(error)}); the wallet is unaffected.`);
    }
  }
}

function failureOf(error: unknown, origin: NewWallet['origin']): Failure {
  if (error instanceof RestoreDiscoveryException) {
    return error.toFailure();
  }
  // A busy engine gets its own message, as trying again later can help. For other errors
  // `sentenceFor` is given the text for this origin.
  return new WalletRefusedFailure(
    error instanceof EngineBusyException
      ? WalletMessages.stillStopping
      : sentenceFor(error, WalletMessages.notAdded[origin]),
  );
}
