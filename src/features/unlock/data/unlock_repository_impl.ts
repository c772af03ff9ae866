/*
 * Turns a PIN, a biometric check or a password into an open wallet. The unlocks run inside
 * `#unlock`, which notes the session's lock generation, waits for session changes under way and
 * leaves what is thrown to `unlockFailureOf`. With a PIN or biometrics, a profile is loaded first,
 * then a wallet id is picked, its stored password read and both handed to the opener. A password
 * goes to the opener without loading a profile. The order matters, because the choice of the
 * wallet and the reports of losses go by the profile loaded at that moment.
 */
import { AppConstants } from '#/config/app_constants';
import { CoinType } from '#/core/coins/coin_type';
import { AuthException, WalletFilesMissingException } from '#/core/error/exceptions';
import { AuthFailure, type Failure, NoWalletToOpenFailure } from '#/core/error/failures';
import { attempt, type Result } from '#/core/error/result';
import { AppLockedError } from '#/core/lifecycle/open/open_wallet';
import { rememberActiveWallet } from '#/core/lifecycle/open/remember_active_wallet';
import { WalletRefusedFailure } from '#/core/lifecycle/wallet_refused_failure';
import { ProfileId } from '#/core/profile/profile_id';
import type { ActiveWalletStore } from '#/core/registry/active_wallet_store';
import type { WalletRecord } from '#/core/registry/wallet_record';
import type { WalletRegistry } from '#/core/registry/wallet_registry';
import type { BiometricAuth, BiometricKind } from '#/core/security/biometric_auth';
import { secretsTrouble } from '#/core/security/secrets_trouble';
import type { ProfileUnlock } from '#/core/session/profile_unlock';
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import type { SecureStorage } from '#/core/storage/secure_storage';
import type { StorageLosses } from '#/core/storage/storage_losses';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { StorageMessages } from '#/l10n/storage_messages';
import { WalletMessages } from '#/l10n/wallet_messages';
import { withTimeLimit } from '#/toolkit/timers';
import type { UnlockRepository } from '../domain/unlock_repository';
import type { UnlockOpener, UnlockOpening } from './unlock_opener';
import { UnlockRefused, unlockFailureOf } from './unlock_refused';

/**
 * In milliseconds; the warning divides it by 1000 and says 30s.
 */
const sessionChangeWait = 30_000;

/**
 * Shared by the steps that read secrets. `orRefuse` falls back on it only when `secretsTrouble`
 * has nothing more exact to say.
 */
const storageUnreadable = new AuthFailure(StorageMessages.secretsOutOfReach);

/** Runs one step of an unlock. What the user can do nothing with is logged, and `failure` says how to go on. */
type Step = <T>(problem: string, failure: Failure, run: () => Promise<T>) => Promise<T>;

interface UnlockRepositoryParts {
  readonly storage: SecureStorage;
  readonly biometricAuth: BiometricAuth;
  readonly session: WalletSessionManager;
  /** Whether the wallet engines work for somebody without an open wallet. */
  readonly isEngineLent: () => boolean;
  readonly registry: WalletRegistry;
  readonly activeWallet: ActiveWalletStore;
  readonly profileUnlock: ProfileUnlock;
  readonly opener: UnlockOpener;
  readonly losses: Pick<StorageLosses, 'report'>;
}

export class UnlockRepositoryImpl implements UnlockRepository {
  readonly #parts: UnlockRepositoryParts;
  /**
   * Number of the newest unlock. If unlock 1 still waits for a step when unlock 2 begins, that
   * step ends with 1 against 2 and throws `AppLockedError`.
   */
  #lastUnlock = 0;

  constructor(parts: UnlockRepositoryParts) {
    this.#parts = parts;
  }

  unlockWithPin(pin: string): Promise<Result<WalletBase>> {
    return this.#unlock(async (step, lockToken) => {
      const { storage } = this.#parts;
      // Has to come before the target is picked, since it loads the profile and may change the
      // active wallet.
      await this.#enter(step, pin);
      const walletId = this.#unlockTarget();
      if (walletId === null) {
        throw this.#withoutWallet(lockToken);
      }
      const password = await step('could not read the wallet password', storageUnreadable, () =>
        storage.readWalletPassword(walletId),
      );
      // Null means that nothing is stored, which still ends as an unlock without a wallet. A read
      // that throws has already been refused by the step.
      if (password === null) {
        this.#tellOfMissingPasswords();
        throw this.#withoutWallet(lockToken);
      }
      // Not wrapped in `step`, so no check follows the opening here; the opener gets the lock
      // token instead.
      return this.#openOrLeadOn({ walletId, password, lockToken, unlockedWith: 'pin' });
    });
  }

  /**
   * Opens no wallet, yet closes one that is open, because `#loadProfile` ends the session before
   * it loads.
   */
  enterProfile(pin: string): Promise<Result<void>> {
    return this.#unlock((step) => this.#enter(step, pin));
  }

  unlockWithBiometrics(): Promise<Result<WalletBase>> {
    return this.#unlock(async (step, lockToken) => {
      const { biometricAuth, storage } = this.#parts;
      const { profileId, isEnabled } = await step('the last side could not be read', storageUnreadable, () =>
        this.#lastProfile(),
      );
      if (!isEnabled) {
        throw new AuthException('Biometric unlock is off.');
      }
      // Comes before the biometric check, because the wallet id depends on the loaded profile. An
      // open session is therefore closed even if the check then fails.
      await this.#loadProfile(step, profileId);
      const walletId = this.#unlockTarget();
      if (walletId === null) {
        // Unlike with a PIN, having no wallet is a plain failure here: nothing is recorded in the
        // session.
        throw new AuthException('No wallet to unlock.');
      }
      // The read is handed to the gate as a callback. An `AuthException` from either keeps its own
      // message; other errors become the failure given here or the trouble found in the storage.
      const password = await step(
        'the wallet password could not be read',
        new WalletRefusedFailure('Failed to unlock wallet.'),
        () => biometricAuth.gate(() => storage.readWalletPassword(walletId)),
      );
      if (password === null) {
        this.#tellOfMissingPasswords();
        throw new UnlockRefused(new WalletRefusedFailure('No stored credentials for this wallet.'));
      }
      return this.#openOrLeadOn({ walletId, password, lockToken, unlockedWith: 'pin' });
    });
  }

  unlockWithPassword(password: string, walletId: string): Promise<Result<WalletBase>> {
    return this.#unlock(async (_, lockToken) => {
      // Waits until the old wallet has closed before the opener starts on the next one.
      await this.#closeOpenSession();
      return this.#parts.opener.open({ walletId, password, lockToken });
    });
  }

  async canUseBiometrics(): Promise<boolean> {
    try {
      const { isEnabled } = await this.#lastProfile();
      // The device is asked only if the switch is on. An error in either question counts as no, so
      // that the caller gets an answer and no exception.
      return isEnabled && (await this.#parts.biometricAuth.isAvailable());
    } catch (error) {
      AppLogger.w(`Unlock: biometric switch unreadable (${errorType(error)}).`);
      return false;
    }
  }

  biometricKind(): Promise<BiometricKind> {
    return this.#parts.biometricAuth.kind();
  }

  /**
   * `run` gets the token of the lock as it was at the start. Its steps end when the app has locked or another unlock has
   * begun, so that no PIN opens a wallet in the profile of another one.
   */
  #unlock<T>(run: (step: Step, lockToken: number) => Promise<T>): Promise<Result<T>> {
    const { isEngineLent, session } = this.#parts;
    // Taken before the wait below, so that a lock during the wait counts too: the generation has
    // then moved on, and the first step throws.
    const lockToken = session.lockGeneration;
    this.#lastUnlock += 1;
    const unlock = this.#lastUnlock;
    const step: Step = async (...work) => {
      // The work is not cancelled by a lock; its value is dropped afterwards. When the work itself
      // fails, that failure is thrown and the check below is not reached.
      const value = await orRefuse(...work);
      if (unlock !== this.#lastUnlock || lockToken !== session.lockGeneration) {
        throw new AppLockedError();
      }
      return value;
    };
    return attempt(async () => {
      // Running out of time does not fail the unlock. With the engine lent, the wait goes on
      // without a limit; otherwise a warning is logged and `run` starts.
      await withTimeLimit(session.changesSettled(), sessionChangeWait, () => {
        if (isEngineLent()) {
          // They come back after the wallet in hand. Until then no profile could load, so that none of the PINs may open one.
          return session.changesSettled();
        }
        AppLogger.w(
          `Unlock: a wallet change is still running after ${sessionChangeWait / 1000}s; unlocking anyway.`,
        );
      });
      return run(step, lockToken);
    }, unlockFailureOf);
  }

  /** The first wallet of old installs is looked for also where all wallets were deleted. */
  #tellOfMissingPasswords(): void {
    const { losses, profileUnlock, registry } = this.#parts;
    // Without this check, a real profile that never had a wallet would hear of lost passwords:
    // `#unlockTarget` still names the legacy id there, and no password is found for it.
    if (registry.mayHaveWallets) {
      losses.report(StorageMessages.passwordsLost, profileUnlock.loadedId);
    }
  }

  /** Who has lost the files of one wallet has to get to the others, and nobody else hears of it. */
  async #openOrLeadOn(opening: UnlockOpening): Promise<WalletBase> {
    const { losses, opener, profileUnlock } = this.#parts;
    // Read before the opening, because another unlock may have loaded its profile by the time this
    // one fails.
    const ownerId = profileUnlock.loadedId;
    try {
      return await opener.open(opening);
    } catch (error) {
      if (!(error instanceof WalletFilesMissingException)) {
        throw error;
      }
      losses.report(StorageMessages.filesLost, ownerId);
      throw this.#withoutWallet(opening.lockToken);
    }
  }

  /** Ends an unlock that opens the app, and no wallet. */
  #withoutWallet(lockToken: number): Error {
    // False means that the app has locked since the token was taken, so the PIN no longer counts.
    // The error is returned and not thrown: the `throw` at the callers lets TypeScript rule out
    // null after it.
    return this.#parts.session.recordPinEntered(lockToken)
      ? new UnlockRefused(new NoWalletToOpenFailure())
      : new AppLockedError();
  }

  async #enter(step: Step, pin: string): Promise<void> {
    const { activeWallet, profileUnlock, registry, storage } = this.#parts;
    // Looked up before the profile loads, while the registry and the active id are still those
    // that the lock screen went by.
    const named = registry.byId(activeWallet.activeWalletId ?? '');
    const match = await step('could not check the PIN', storageUnreadable, () => profileUnlock.resolve(pin));
    if (!match) {
      throw wrongPin(storage.pinAttempts.retryAfter);
    }
    await this.#loadProfile(step, match.profileId);
    await this.#activateNamed(named);
    // Comes last, so that a PIN whose profile could not be loaded does not become the one that
    // biometrics go by.
    await step('could not record the last PIN', storageUnreadable, () => profileUnlock.rememberPin(match));
  }

  async #closeOpenSession(): Promise<void> {
    const { session } = this.#parts;
    if (session.wallet) {
      session.clear();
      // `clear` does not wait for the wallet to close, so the closes are awaited after it.
      await session.pendingCloses;
    }
  }

  /** Not while this unlock counts as a change of the session: another profile loads only when none is under way. */
  async #loadProfile(step: Step, id: ProfileId): Promise<void> {
    const failure = new WalletRefusedFailure(WalletMessages.notUnlocked);
    // Two steps and not one, so that the lock check also runs between them: if the app locks while
    // the old wallet closes, `load` is not called.
    for (const run of [() => this.#closeOpenSession(), () => this.#parts.profileUnlock.load(id)]) {
      await step('could not get ready to open', failure, run);
    }
  }

  /**
   * The lock screen has said which wallet will open: whoever looks on expects that one, whatever profile it is from, or
   * else one of the same coin.
   */
  async #activateNamed(named: WalletRecord | null): Promise<void> {
    const { activeWallet, registry } = this.#parts;
    const ofCoin = registry.all.filter(({ coin }) => coin === named?.coin);
    // Tried in this order: same id, same name, the active wallet, the first of the coin. If the
    // Bitcoin wallet "Savings" was named and this profile has "Main" (active) and another
    // "Savings", the second wins by its name. Without a named wallet no coin matches, and the
    // active wallet stays as it is.
    const record =
      ofCoin.find(({ id }) => id === named?.id) ??
      ofCoin.find(({ displayName }) => displayName === named?.displayName) ??
      ofCoin.find(({ id }) => id === activeWallet.activeWalletId) ??
      ofCoin[0];
    if (record) {
      await rememberActiveWallet(activeWallet, record.id);
    }
  }

  async #lastProfile(): Promise<{ readonly profileId: ProfileId; readonly isEnabled: boolean }> {
    const { profileUnlock } = this.#parts;
    const profileId = await profileUnlock.lastPinProfile();
    // The switch belongs to a profile, so it is read for the very id that is returned with it.
    return { profileId, isEnabled: await profileUnlock.biometricsEnabled(profileId) };
  }

  #unlockTarget(): string | null {
    const { activeWallet, profileUnlock } = this.#parts;
    // Only the real profile falls back on this fixed id, and no wallet needs to exist under it. In
    // other profiles the answer is null when no active wallet is found.
    const legacyId = ProfileId.isReal(profileUnlock.loadedId)
      ? AppConstants.realWalletIdFor(CoinType.zano)
      : null;
    return activeWallet.reconcile() ?? legacyId;
  }
}

/**
 * Without a waiting time from the storage, 0 is passed on.
 */
function wrongPin(retryAfter = 0): UnlockRefused {
  return new UnlockRefused(new AuthFailure('Incorrect PIN.', retryAfter));
}

async function orRefuse<T>(problem: string, failure: Failure, run: () => Promise<T>): Promise<T> {
  try {
    return await run();
  } catch (error) {
    // Goes on unchanged and unlogged, since it already carries its own message.
    if (error instanceof AuthException) {
      throw error;
    }
    AppLogger.e(`Unlock: ${problem} (${errorType(error)}).`);
    // A trouble recognised in the secrets replaces the failure of the step, as it says more about
    // the cause.
    const trouble = secretsTrouble(error);
    throw new UnlockRefused(trouble === null ? failure : new AuthFailure(trouble));
  }
}
