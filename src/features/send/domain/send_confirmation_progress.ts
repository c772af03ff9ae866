import { Value } from '#/toolkit/value';

/** How far a sent transfer is from being final. */
export class SendConfirmationProgress extends Value<{
  /** Of its transactions, the one with the fewest. */
  readonly confirmations: number;
  /** From so many on it's final. */
  readonly target: number;
  /** When `confirmations` became what it is. */
  readonly sampledAt: Date;
  readonly secondsPerBlock: number;
}> {
  /** Milliseconds until it is probably final. Null before the first confirmation and after the last. */
  remainingAt(now: Date): number | null {
    if (this.confirmations <= 0 || this.confirmations >= this.target) {
      return null;
    }
    const elapsed = Math.max(0, now.getTime() - this.sampledAt.getTime());
    return Math.max(0, (this.target - this.confirmations) * this.secondsPerBlock * 1000 - elapsed);
  }
}
