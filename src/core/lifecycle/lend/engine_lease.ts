import { token } from '#/toolkit/locator';

export interface LeaseOptions {
  /** The user agreed to break off the recovery of the open wallet, which begins anew afterwards. Default: false. */
  readonly stopsRecovery?: boolean;
}

/** Lends the wallet engines to work that needs them while no wallet is open. */
export interface EngineLease {
  /** Whether `withEngineReleased` would start now. */
  readonly canReleaseEngine: boolean;
  /** Whether the engines work for somebody without an open wallet. */
  readonly isEngineLent: boolean;
  /**
   * Closes the open wallet for the time that `body` takes and opens it again afterwards. Gives what `body` gives. Throws
   * an `EngineBusyException`, with a sentence for the user, when the engines are in use.
   */
  withEngineReleased<T>(body: () => Promise<T>, options?: LeaseOptions): Promise<T>;
}

export const engineLeaseToken = token<EngineLease>('EngineLease');
