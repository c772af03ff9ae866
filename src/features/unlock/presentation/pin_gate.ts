/*
 * Decides whether a PIN has to be entered and publishes that as a state. The constructor takes the
 * first status from the session, `start` resolves 'reading', and `enter` goes through 'verifying'
 * to 'passed' or back to 'asking'. A right PIN is recorded in the shared session, which is why
 * gates built later open at once until the app locks.
 */
import { AuthFailure, type Failure, PinRetryLaterFailure } from '#/core/error/failures';
import type { Result } from '#/core/error/result';
import { PinCooldown } from '#/core/security/pin_cooldown';
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { KitMessages } from '#/l10n/kit_messages';
import { UnlockMessages } from '#/l10n/unlock_messages';
import { Cubit } from '#/toolkit/bloc';
import { Value } from '#/toolkit/value';

/** "reading": whether there is a PIN isn't known yet. */
type PinGateStatus = 'reading' | 'asking' | 'verifying' | 'passed';

export class PinGateState extends Value<{
  status: PinGateStatus;
  errorMessage: string | null;
  cooldown: PinCooldown | null;
}> {
  /**
   * `copyWith` resets these unless they are passed along, so the message and wait of one refusal
   * disappear as soon as the next attempt emits 'verifying'.
   */
  static override readonly oneShotFields = { errorMessage: null, cooldown: null };
}

interface PinGateParts {
  readonly session: WalletSessionManager;
  readonly verifyPin: (pin: string) => Promise<Result<unknown>>;
  /** Left out: there is one. */
  readonly pinExists?: () => Promise<boolean>;
}

/** Stays open once it has been passed. Whoever unlocked the app with a PIN has passed it already. */
export class PinGate extends Cubit<PinGateState> {
  readonly #parts: PinGateParts;

  constructor(parts: PinGateParts) {
    const isUnlocked = parts.session.unlockedWith !== 'nothing';
    // An unlocked session outweighs `pinExists`. Without that callback there is nothing to look
    // up, and the gate asks straight away.
    const status = isUnlocked ? 'passed' : parts.pinExists ? 'reading' : 'asking';
    super(new PinGateState({ status, errorMessage: null, cooldown: null }));
    this.#parts = parts;
  }

  async start(): Promise<void> {
    // In any other status the question is already settled, and the call does nothing.
    if (this.state.status === 'reading') {
      const mustAsk = await this.#pinExists();
      this.emit(this.state.copyWith({ status: mustAsk ? 'asking' : 'passed' }));
    }
  }

  async enter(pin: string): Promise<void> {
    const { session } = this.#parts;
    // Must be read before the check starts. If the app locks while the check runs, this generation
    // is outdated and `recordPinEntered` turns the late success down.
    const { lockGeneration } = session;
    this.emit(this.state.copyWith({ status: 'verifying' }));
    const result = await this.#verify(pin);
    // The gate can be closed during the check; its result is then neither recorded nor emitted.
    if (this.isClosed) {
      return;
    }
    // The order matters: the session hears of the PIN only after it was found right.
    if (result?.ok && session.recordPinEntered(lockGeneration)) {
      this.emit(this.state.copyWith({ status: 'passed' }));
      return;
    }
    // Null after a check that threw, and also for a right PIN that a lock overtook. Both lead to
    // the general message without a wait.
    const failure = result?.ok === false ? result.failure : null;
    this.emit(
      this.state.copyWith({
        status: 'asking',
        errorMessage: failure ? messageOf(failure) : KitMessages.unexpectedError,
        cooldown: failure && PinCooldown.after(failure),
      }),
    );
  }

  /** Null when nobody could say whether the PIN is right. */
  async #verify(pin: string): Promise<Result<unknown> | null> {
    try {
      return await this.#parts.verifyPin(pin);
    } catch (error) {
      AppLogger.e(`PIN gate: the PIN could not be checked (${errorType(error)}).`);
      return null;
    }
  }

  /** In doubt there is one. */
  async #pinExists(): Promise<boolean> {
    try {
      // Without the callback the optional call gives undefined, which counts as yes; a plain false
      // stays false.
      return (await this.#parts.pinExists?.()) ?? true;
    } catch (error) {
      AppLogger.w(`PIN gate: not known whether there is a PIN (${errorType(error)}).`);
      return true;
    }
  }
}

/**
 * An `AuthFailure` never shows its own message: with `deviceTrouble` set to 'The disk is full.'
 * that text appears, and without it the PIN is called incorrect.
 */
function messageOf(failure: Failure): string {
  if (failure instanceof PinRetryLaterFailure) {
    return failure.words;
  }
  return failure instanceof AuthFailure
    ? (failure.deviceTrouble ?? UnlockMessages.incorrectPin)
    : failure.localizedMessage();
}
