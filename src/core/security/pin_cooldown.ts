import { AuthFailure, type Failure } from '../error/failures';

/** The wait that PIN screens count down. Times are milliseconds. */
export class PinCooldown {
  /** A clock that only ever grows. */
  static now = (): number => performance.now();

  constructor(readonly deadline: number) {}

  static after(failure: Failure): PinCooldown | null {
    return failure instanceof AuthFailure ? PinCooldown.forWait(failure.retryAfter) : null;
  }

  static forWait(wait: number): PinCooldown | null {
    return wait > 0 ? new PinCooldown(PinCooldown.now() + wait) : null;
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
}
