import { Value } from '#/toolkit/value';
import type { Asset } from '../assets/asset';

/** In atomic units. */
export class AssetPortion extends Value<{ asset: Asset; amount: bigint }> {}

export class PendingUnlockSample extends Value<{
  /** The most confirmations that any transfer lacks. */
  blocksMissing: number;
  /** How many transfers lack some. */
  pendingCount: number;
  since: Date;
}> {}

export type UnlockEtaKind = 'imminent' | 'underMinute' | 'minutes';

export class UnlockEta extends Value<{
  kind: UnlockEtaKind;
  /** 0 for the other kinds. */
  minutes: number;
}> {}

/** A block that is overdue never shows as done. */
const largestBlockShare = 0.9;

/** What a wallet can't spend yet, and when it will. Portions are in the order of their dollar value. */
export class LockedBalanceSummary extends Value<{
  locked: readonly AssetPortion[];
  unlocked: readonly AssetPortion[];
  /** Such as "37%"; empty while no prices are known. */
  lockedShareText: string;
  confirmationsRequired: number;
  secondsPerBlock: number;
  sample: PendingUnlockSample | null;
}> {
  /** From 0 to 1. */
  progressAt(now: Date): number {
    const { sample, confirmationsRequired: required, secondsPerBlock } = this;
    if (!sample || required <= 0) {
      return 0;
    }
    const done = clamp(required - sample.blocksMissing, required);
    const current = sample.blocksMissing > 0 ? currentBlockShare(elapsedMs(now, sample), secondsPerBlock) : 0;
    return clamp((done + current) / required, 1);
  }

  /** Null when no transfer explains the lock. */
  etaAt(now: Date): UnlockEta | null {
    const { sample } = this;
    if (!sample || sample.blocksMissing <= 0) {
      return null;
    }
    const remainingMs = sample.blocksMissing * this.secondsPerBlock * 1000 - elapsedMs(now, sample);
    if (remainingMs < 60_000) {
      return new UnlockEta({ kind: remainingMs < 1 ? 'imminent' : 'underMinute', minutes: 0 });
    }
    return new UnlockEta({ kind: 'minutes', minutes: Math.round(remainingMs / 60_000) });
  }
}

function currentBlockShare(elapsed: number, secondsPerBlock: number): number {
  return secondsPerBlock > 0 ? Math.min(elapsed / (secondsPerBlock * 1000), largestBlockShare) : 0;
}

function elapsedMs(now: Date, { since }: PendingUnlockSample): number {
  return Math.max(now.getTime() - since.getTime(), 0);
}

function clamp(value: number, highest: number): number {
  return Math.min(Math.max(value, 0), highest);
}
