/*
 * Translates the events of the unlock page into calls of three use cases, and their results into
 * `UnlockState`. Reading the biometric options and unlocking may overlap, so each handler copies
 * from the current state after its awaits instead of keeping an earlier one. An attempt goes from
 * 'unlocking' to 'unlocked' or back to 'prompt'.
 */
import { NoWalletToOpenFailure } from '#/core/error/failures';
import { valueOr } from '#/core/error/result';
import { PinCooldown } from '#/core/security/pin_cooldown';
import { Bloc, type Emitter } from '#/toolkit/bloc';
import { token } from '#/toolkit/locator';
import type { CheckBiometricUnlock } from '../domain/check_biometric_unlock';
import type { GetBiometricKind } from '../domain/get_biometric_kind';
import { UnlockParams } from '../domain/unlock_params';
import type { UnlockWallet } from '../domain/unlock_wallet';
import {
  type UnlockEvent,
  UnlockOptionsRequested,
  UnlockWithBiometricsRequested,
  UnlockWithPinRequested,
} from './unlock_event';
import { UnlockState } from './unlock_state';

interface UnlockParts {
  readonly unlockWallet: Pick<UnlockWallet, 'call'>;
  readonly checkBiometricUnlock: Pick<CheckBiometricUnlock, 'call'>;
  readonly getBiometricKind: Pick<GetBiometricKind, 'call'>;
}

type Emit = Emitter<UnlockState>;

/**
 * The base of both kinds of attempt, which add a PIN or biometrics. The options are read with it
 * unchanged.
 */
const withoutPin = new UnlockParams({ pin: null, useBiometrics: false, walletId: 'primary' });

export class UnlockBloc extends Bloc<UnlockEvent, UnlockState> {
  readonly #parts: UnlockParts;

  constructor(parts: UnlockParts) {
    super(UnlockState.initial);
    this.#parts = parts;
    this.on(UnlockOptionsRequested, (_, emit) => this.#readOptions(emit));
    this.on(UnlockWithPinRequested, ({ pin }, emit) => this.#unlock(withoutPin.copyWith({ pin }), emit));
    this.on(UnlockWithBiometricsRequested, (_, emit) =>
      this.#unlock(withoutPin.copyWith({ useBiometrics: true }), emit),
    );
  }

  async #readOptions(emit: Emit): Promise<void> {
    // A check that fails counts as unavailable, which leaves the PIN.
    const biometricAvailable = valueOr(await this.#parts.checkBiometricUnlock.call(withoutPin), false);
    const biometricKind = await this.#parts.getBiometricKind.call();
    const { errorMessage } = this.state; // The refusal of a PIN stays in sight.
    // `biometricChecked` is set together with the values it vouches for, so they never count as
    // known too early.
    emit(this.state.copyWith({ biometricChecked: true, biometricAvailable, biometricKind, errorMessage }));
  }

  async #unlock(params: UnlockParams, emit: Emit): Promise<void> {
    // Also clears the last error message, a one-shot field. The cooldown isn't one and stays until
    // a refused PIN replaces it.
    emit(this.state.copyWith({ status: 'unlocking' }));
    const result = await this.#parts.unlockWallet.call(params);
    // The missing wallet is no refusal: the PIN was right, but its profile has nothing to open.
    if (result.ok || result.failure instanceof NoWalletToOpenFailure) {
      emit(this.state.copyWith({ status: 'unlocked' }));
    } else if (params.useBiometrics) {
      // Leaves no message, since the user may simply have cancelled the prompt.
      emit(this.state.copyWith({ status: 'prompt', biometricFailed: true }));
    } else {
      const { failure } = result;
      // Null if the failure carries no wait, which also removes an earlier cooldown.
      const pinCooldown = PinCooldown.after(failure);
      emit(this.state.copyWith({ status: 'prompt', errorMessage: failure.words, pinCooldown }));
    }
  }
}

export const unlockBlocToken = token<UnlockBloc>('UnlockBloc');
