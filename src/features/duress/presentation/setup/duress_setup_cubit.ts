/*
 * Turns the entries and taps of the setup into states, and carries out the change at the end.
 * After load, the methods submitCurrentPin, submitPin and submitConfirm take the PINs in that
 * order. Then #askOrRun leads to the biometrics question or straight to #run, in a creation after
 * the decoys are picked. #run shows the working step, lets #apply call the service method for the
 * mode, and ends at done or at a step to try again from. The two PIN fields are shared by these
 * steps and cleared on success and on close.
 */
import type { CloudProvider } from '#/core/backup/transport/cloud_provider';
import { PinRetryLaterException } from '#/core/error/exceptions';
import type { BiometricKind } from '#/core/security/biometric_auth';
import { PinCooldown } from '#/core/security/pin_cooldown';
import { DuressSetupMessages } from '#/l10n/duress_setup_messages';
import { Cubit } from '#/toolkit/bloc';
import { token } from '#/toolkit/locator';
import type { DuressService } from '../../domain/duress_service';
import { DuressStatus } from '../../domain/duress_status';
import { logDuressFailure } from '../../domain/log_duress_failure';
import { duressRead } from '../duress_read';
import { type DuressSetupMode, DuressSetupState, type DuressSetupStep } from './duress_setup_state';

interface DuressSetupParts {
  readonly duress: Pick<
    DuressService,
    | 'status'
    | 'mirrorable'
    | 'verifyOwnPin'
    | 'pinIsFree'
    | 'pinRetryAfter'
    | 'enable'
    | 'turnOn'
    | 'changeDuressPin'
  >;
  readonly biometricKind: () => Promise<BiometricKind>;
  /** Null: the loaded profile has no cloud backup. */
  readonly backupProvider: () => Promise<CloudProvider | null>;
  /** For the owner, whose page has gone. */
  readonly tellWhoLeft: (message: string) => void;
}

type Changes = Partial<DuressSetupState>;

/**
 * Leads through the setup of the duress mode. Each method belongs to one step and does nothing in another. The PINs
 * never lie in the state, which may be kept or logged.
 */
export class DuressSetupCubit extends Cubit<DuressSetupState> {
  readonly #parts: DuressSetupParts;
  /**
   * Kept once the own PIN was accepted, so that submitPin can refuse it as the duress PIN.
   */
  #ownPin = '';
  /**
   * Set when submitPin finds the PIN free, compared by submitConfirm and handed to the service by
   * #apply.
   */
  #newPin = '';

  constructor(mode: DuressSetupMode, parts: DuressSetupParts) {
    super(DuressSetupState.initial(mode));
    this.#parts = parts;
  }

  async load(): Promise<void> {
    const { duress, biometricKind, backupProvider } = this.#parts;
    // The three reads run side by side, and each brings its own fallback value.
    const [status, provider, kind] = await Promise.all([
      duressRead('state unreadable', DuressStatus.none, () => duress.status()),
      duressRead('backup state unreadable', null, backupProvider),
      duressRead<BiometricKind>('biometrics unreadable', 'none', biometricKind),
    ]);
    const wallets = duress.mirrorable();
    this.#change({
      loading: false,
      wallets,
      selected: new Set(wallets.map(({ id }) => id)),
      decoyCount: status.decoys.length,
      biometricKind: kind,
      biometricsOn: status.biometricsOn,
      backupProvider: provider,
    });
  }

  start(): void {
    if (this.state.step === 'intro') {
      this.#goTo('currentPin');
    }
  }

  /** Goes back one step. False: there is none, and the person wants to leave. */
  back(): boolean {
    const { step, mode, checking } = this.state;
    // True although nothing moves: false would make the page leave during a check or a creation.
    if (checking || step === 'working') {
      return true;
    }
    if (step === 'currentPin' && mode !== 'changePin') {
      this.#goTo('intro');
      return true;
    }
    if (step === 'biometrics' && mode === 'create') {
      this.#goTo('decoys');
      return true;
    }
    // Decoys and biometrics skip the confirm step on the way back, because the new PIN is dropped
    // and has to be chosen again.
    if (step === 'confirm' || step === 'decoys' || step === 'biometrics') {
      this.#newPin = '';
      this.#goTo('pin');
      return true;
    }
    return false;
  }

  async submitCurrentPin(pin: string): Promise<void> {
    if (this.state.step !== 'currentPin' || this.state.checking) {
      return;
    }
    await this.#check(async () => {
      const isOwn = await this.#parts.duress.verifyOwnPin(pin);
      // The page may have gone during the check, and going on would store the PIN after close had
      // cleared it.
      if (this.isClosed) {
        return;
      }
      if (isOwn) {
        this.#ownPin = pin;
        // #goTo leaves checking and cooldown alone, so a passed check has to end both here.
        this.#goTo('pin', { checking: false, cooldown: null });
      } else {
        this.#reject('incorrect');
      }
    });
  }

  async submitPin(pin: string): Promise<void> {
    // Anything but six digits is ignored and does not count as a refusal.
    if (this.state.step !== 'pin' || this.state.checking || !/^\d{6}$/.test(pin)) {
      return;
    }
    if (pin === this.#ownPin) {
      this.#refuse({ pinError: 'own', failed: false });
      return;
    }
    await this.#check(async () => {
      const isFree = await this.#parts.duress.pinIsFree(pin);
      if (this.isClosed) {
        return;
      }
      if (isFree) {
        this.#newPin = pin;
        this.#goTo('confirm', { checking: false, cooldown: null });
      } else {
        this.#reject('taken');
      }
    });
  }

  async submitConfirm(pin: string): Promise<void> {
    const { step, mode } = this.state;
    if (step !== 'confirm') {
      return;
    }
    if (pin !== this.#newPin) {
      // Either of the two entries may hold the slip, so both are asked for again.
      this.#newPin = '';
      this.#goTo('pin', { pinError: 'mismatch' });
    } else if (mode === 'create') {
      this.#goTo('decoys');
    } else {
      await this.#askOrRun();
    }
  }

  toggleWallet(id: string): void {
    const { step, selected } = this.state;
    if (step === 'decoys') {
      // Builds a new set, so that the earlier state keeps its own. With a and b selected, toggling
      // b leaves a, and toggling c gives a, b and c.
      const others = [...selected].filter((other) => other !== id);
      this.#change({ selected: new Set(selected.has(id) ? others : [...others, id]), failed: false });
    }
  }

  async confirmDecoys(): Promise<void> {
    if (this.state.step === 'decoys' && this.state.picked.length > 0) {
      await this.#askOrRun();
    }
  }

  async chooseBiometrics({ turnOff }: { readonly turnOff: boolean }): Promise<void> {
    if (this.state.step === 'biometrics') {
      await this.#run(turnOff);
    }
  }

  override close(): void {
    this.#forgetPins();
    super.close();
  }

  async #askOrRun(): Promise<void> {
    if (this.state.asksAboutBiometrics) {
      this.#goTo('biometrics');
    } else {
      await this.#run(false);
    }
  }

  async #run(turnOffBiometrics: boolean): Promise<void> {
    // Read before #goTo, because the step is needed after a failure and would by then be the
    // working one.
    const { mode, step, picked, decoyCount, biometricsOn } = this.state;
    this.#goTo('working', { created: 0 });
    try {
      await this.#apply(turnOffBiometrics);
    } catch (error) {
      logDuressFailure('setup did not finish', error);
      if (this.isClosed) {
        this.#parts.tellWhoLeft(DuressSetupMessages.notFinished);
        return;
      }
      // The PINs stay, so that nobody has to type them again for the next try.
      const pinOrBiometrics = step === 'biometrics' ? 'biometrics' : 'pin';
      // A failed creation returns to the decoys. Turning on returns to the biometrics question if
      // that was asked and otherwise to the PIN, as does a PIN change.
      this.#goTo(mode === 'create' ? 'decoys' : pinOrBiometrics, { failed: true });
      return;
    }
    this.#forgetPins();
    this.#goTo('done', {
      decoyCount: mode === 'create' ? picked.length : decoyCount,
      biometricsOn: biometricsOn && !turnOffBiometrics,
    });
  }

  async #apply(turnOffBiometrics: boolean): Promise<void> {
    const { duress } = this.#parts;
    const { mode, picked } = this.state;
    const pin = this.#newPin;
    if (mode === 'changePin') {
      await duress.changeDuressPin(pin);
    } else if (mode === 'turnOn') {
      await duress.turnOn(pin, { turnOffBiometrics });
    } else {
      const walletIds = new Set(picked.map(({ id }) => id));
      await duress.enable({ pin, turnOffBiometrics, walletIds }, (created) => this.#change({ created }));
    }
  }

  /** Runs a PIN check that says itself how it went, unless it could not. */
  async #check(check: () => Promise<void>): Promise<void> {
    this.#change({ checking: true, rejected: false, failed: false, pinError: null });
    try {
      await check();
    } catch (error) {
      // A wait imposed by the service is an expected answer, shown as a cooldown and not logged.
      // Any other error is logged and sets failed.
      const cooldown =
        error instanceof PinRetryLaterException ? PinCooldown.forWait(error.wait, error.deviceTrouble) : null;
      if (cooldown === null) {
        logDuressFailure('PIN check failed', error);
      }
      this.#refuse(cooldown ? { cooldown } : { failed: true });
    }
  }

  #reject(pinError: 'incorrect' | 'taken'): void {
    this.#refuse({ pinError, cooldown: PinCooldown.forWait(this.#parts.duress.pinRetryAfter()) });
  }

  #refuse(changes: Changes): void {
    // The growing count makes two refusals in a row differ, so that the second is drawn too.
    // Setting checking after the given changes means that a refusal ends the check whatever they
    // hold.
    this.#change({ ...changes, checking: false, rejected: true, refusals: this.state.refusals + 1 });
  }

  #goTo(step: DuressSetupStep, changes: Changes = {}): void {
    // The given changes come last, so a caller can override the cleared fields, as a mismatch does
    // with pinError.
    this.#change({ step, pinError: null, rejected: false, failed: false, ...changes });
  }

  #change(changes: Changes): void {
    this.emit(this.state.copyWith(changes));
  }

  #forgetPins(): void {
    this.#ownPin = '';
    this.#newPin = '';
  }
}

export const duressSetupCubitToken = token<DuressSetupCubit, DuressSetupMode>('DuressSetupCubit');
