/*
 * The requests that the unlock page sends to its bloc, as values of which only one carries data.
 */
import { Value } from '#/toolkit/value';

export class UnlockOptionsRequested extends Value {}

export class UnlockWithPinRequested extends Value<{ pin: string }> {
  /**
   * Any further field holding a credential belongs in this list too.
   */
  static override readonly secretFields = ['pin'];
}

export class UnlockWithBiometricsRequested extends Value {}

export type UnlockEvent = UnlockOptionsRequested | UnlockWithPinRequested | UnlockWithBiometricsRequested;
