import { UnlockMessages } from '#/l10n/unlock_messages';
import { AuthFailure, type Failure } from '../error/failures';

/** The wait that PIN screens count down. Times are milliseconds. */
export class PinCooldown {
  /** A clock that only ever grows. */
  static now = (): number => performance.now();

  constructor(
    readonly deadline: number,
    /** What is wrong with the device, when that is why there is a wait: a sentence for the user. */
    readonly deviceTrouble: string | null = null,
  ) {}

  static after(failure: Failure): PinCooldown | null {
    return failure instanceof AuthFailure
      ? PinCooldown.forWait(failure.retryAfter, failure.deviceTrouble)
      : null;
  }

  static forWait(wait: number, deviceTrouble: string | null = null): PinCooldown | null {
    return wait > 0 ? new PinCooldown(PinCooldown.now() + wait, deviceTrouble) : null;
  }

  get remaining(): number {
    return Math.max(0, this.deadline - PinCooldown.now());
  }

  get secondsLeft(): number {
    return Math.ceil(this.remaining / 1000);
  }

  get isActive(): boolean {
    return this.remaining > 0;
  }

  /** "Try again in 5s", after what is wrong with the device. */
  get message(): string {
    const countdown = UnlockMessages.pinTryAgainIn(this.secondsLeft);
    return this.deviceTrouble === null ? countdown : `${this.deviceTrouble} ${countdown}`;
  }
}
