/*
 * Turns the events of the security settings into states: loading what unlocks the profile,
 * switching biometrics and changing the PIN. Each handler asks the session, the vault or the
 * biometric preference and emits its result through copyWith on the current state. Two flags keep
 * a second toggle or a second PIN change from running beside the first, but a toggle and a PIN
 * change don't exclude each other. Work that spans awaits compares the session's lock generation
 * with the one it started under, so a lock in between is noticed.
 */
import { Validators } from '#/core/address/validators';
import { AuthException } from '#/core/error/exceptions';
import type { BiometricPreference } from '#/core/profile/biometric_preference';
import type { ProfileVault } from '#/core/profile/profile_vault';
import { PinCooldown } from '#/core/security/pin_cooldown';
import { secretsTrouble } from '#/core/security/secrets_trouble';
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import type { SecureStorage } from '#/core/storage/secure_storage';
import type { StorageLosses } from '#/core/storage/storage_losses';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { SecurityMessages } from '#/l10n/security_messages';
import { StorageMessages } from '#/l10n/storage_messages';
import { Bloc, type Emitter } from '#/toolkit/bloc';
import { token } from '#/toolkit/locator';
import {
  SecurityBiometricToggled,
  SecurityChangePinSubmitted,
  SecurityLoadRequested,
  type SecuritySettingsEvent,
} from './security_settings_event';
import { SecuritySettingsState } from './security_settings_state';

interface SecurityParts {
  readonly biometrics: BiometricPreference;
  readonly storage: SecureStorage;
  readonly session: WalletSessionManager;
  readonly vault: ProfileVault;
  readonly losses: StorageLosses;
}

type Emit = Emitter<SecuritySettingsState>;
/** What came of a PIN change. */
type Outcome = Parameters<SecuritySettingsState['copyWith']>[0];

/** What opens the loaded profile: its PIN, and biometrics if the user likes. */
export class SecuritySettingsBloc extends Bloc<SecuritySettingsEvent, SecuritySettingsState> {
  /**
   * The session is asked anew at each check, because its unlockedWith and lockGeneration can
   * change while the bloc lives.
   */
  readonly #parts: SecurityParts;
  #isChangingPin = false;
  #isChangingBiometrics = false;

  constructor(parts: SecurityParts) {
    super(SecuritySettingsState.initial);
    this.#parts = parts;
    this.on(SecurityLoadRequested, (_, emit) => this.#load(emit));
    this.on(SecurityBiometricToggled, ({ enabled }, emit) => this.#toggleBiometrics(enabled, emit));
    this.on(SecurityChangePinSubmitted, (pins, emit) => this.#changePin(pins, emit));
  }

  /**
   * Read from the session itself and not from canChangeUnlock in the state, which is only as fresh
   * as the last load.
   */
  get #mayChangeUnlock(): boolean {
    return this.#parts.session.unlockedWith !== 'nothing';
  }

  async #load(emit: Emit): Promise<void> {
    const { biometrics } = this.#parts;
    const biometricKind = await biometrics.kind();
    const biometricEnabled = await biometrics.isEnabled();
    const canChangeUnlock = this.#mayChangeUnlock;
    // Kind and flag go out in one emit, so the view doesn't offer a switch before it knows which
    // way the switch stands.
    emit(this.state.copyWith({ status: 'loaded', biometricKind, biometricEnabled, canChangeUnlock }));
  }

  async #toggleBiometrics(enabled: boolean, emit: Emit): Promise<void> {
    // The view gives its switch no handler in this case, but the initial state says
    // canChangeUnlock before the load is done, so the rule has to hold here too.
    if (!this.#mayChangeUnlock) {
      AppLogger.i(
        'Security: biometric unlock stays as it is, because the app was not unlocked with the PIN.',
      );
      return;
    }
    // The device shows one prompt at a time.
    if (this.#isChangingBiometrics) {
      // A toggle during a running one is dropped, not queued.
      return;
    }
    this.#isChangingBiometrics = true;
    try {
      // Emits what #setBiometrics gives, not what was asked for: if enabling ends with false, the
      // switch goes back to off.
      emit(this.state.copyWith({ biometricEnabled: await this.#setBiometrics(enabled) }));
    } catch (error) {
      AppLogger.w(`Security: biometric unlock was not changed (${errorType(error)}).`);
      // No state is emitted on failure, so biometricEnabled keeps its value and the user hears of
      // it through the loss report.
      this.#parts.losses.report(StorageMessages.notSaved);
    } finally {
      this.#isChangingBiometrics = false;
    }
  }

  /** Gives what holds from now on. */
  async #setBiometrics(enabled: boolean): Promise<boolean> {
    const { biometrics, session } = this.#parts;
    if (!enabled) {
      await biometrics.disable();
      return false;
    }
    // Taken before enabling starts. If it is 4 now and 5 when enable calls back, the callback
    // answers false.
    const { lockGeneration } = session;
    return biometrics.enable(() => session.lockGeneration === lockGeneration);
  }

  async #changePin(pins: SecurityChangePinSubmitted, emit: Emit): Promise<void> {
    if (this.#isChangingPin) {
      // Only the message is new here: the status stays "working", because the first change goes
      // on.
      emit(this.state.copyWith({ errorMessage: SecurityMessages.pinChangeRunning }));
      return;
    }
    // Set before the first await, so that a second submission already finds it.
    this.#isChangingPin = true;
    emit(this.state.copyWith({ status: 'working' }));
    try {
      const refusal = await this.#replacePin(pins);
      // A refusal leads back to "loaded" with its reason; only null from #replacePin becomes
      // "success".
      emit(this.state.copyWith(refusal ? { status: 'loaded', ...refusal } : { status: 'success' }));
    } catch (error) {
      emit(this.state.copyWith({ status: 'loaded', ...describeError(error) }));
    } finally {
      this.#isChangingPin = false;
    }
  }

  /** Null when the new PIN holds. Nothing is written before all is checked, and then in one step: one PIN always works. */
  async #replacePin({ currentPin, newPin, confirmPin }: SecurityChangePinSubmitted): Promise<Outcome | null> {
    const { session, vault } = this.#parts;
    const { lockGeneration } = session;
    // Comes before the checks of the new PIN: a wrong current PIN with a malformed new one is
    // reported as currentPinIncorrect.
    if (!(await vault.verifyLoaded(currentPin))) {
      return { securityError: 'currentPinIncorrect', pinCooldown: this.#cooldown() };
    }
    // The format is judged before the confirmation. Both mistakes carry 'pinFormat', and only the
    // sentence tells them apart.
    const mistake = Validators.pin(newPin) ?? Validators.pinConfirmation(confirmPin, newPin);
    if (mistake !== null) {
      return { securityError: 'pinFormat', errorMessage: mistake };
    }
    const slot = await vault.loadedSlot();
    if (slot === null) {
      // Thrown rather than returned as a refusal, so #changePin's catch turns it into a message
      // through describeError.
      throw new Error('the loaded profile has no PIN slot');
    }
    const taken = await vault.clash(newPin);
    // A clash with the loaded profile's own slot is no clash: entering the present PIN again as
    // the new one passes.
    if (taken !== null && taken !== slot) {
      return {
        securityError: 'pinTaken',
        errorMessage: SecurityMessages.pinTaken,
        pinCooldown: this.#cooldown(),
      };
    }
    // Since then another PIN may have loaded another profile.
    if (session.lockGeneration !== lockGeneration) {
      throw new Error('the app locked meanwhile');
    }
    // The only write. No await stands between the generation check and this call, so no lock can
    // slip in between them.
    await vault.writeSlot(slot, newPin);
    return null;
  }

  /**
   * Reads the wait at the moment of the call, so it has to be called after the PIN check whose
   * outcome it reports.
   */
  #cooldown(): PinCooldown | null {
    return PinCooldown.forWait(this.#parts.storage.pinAttempts.retryAfter);
  }
}

/**
 * An AuthException gives a cooldown if one follows from it, otherwise its own message. Anything
 * else is logged by type only and gets a sentence from secretsTrouble, or the general one when
 * that gives none.
 */
function describeError(error: unknown): Outcome {
  if (error instanceof AuthException) {
    const pinCooldown = PinCooldown.after(error.toFailure());
    return pinCooldown ? { pinCooldown } : { errorMessage: error.message };
  }
  AppLogger.w(`Security: the PIN was not changed (${errorType(error)}).`);
  return { errorMessage: secretsTrouble(error) ?? SecurityMessages.pinNotChanged };
}

export const securitySettingsBlocToken = token<SecuritySettingsBloc>('SecuritySettingsBloc');
