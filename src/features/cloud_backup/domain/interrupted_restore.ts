import { Value } from '#/toolkit/value';

/** A restore from the cloud backup that stopped before its end, and can go on. */
export class InterruptedRestore extends Value<{
  /** How many of its wallets are on this device. */
  readonly restored: number;
  readonly total: number;
}> {}
