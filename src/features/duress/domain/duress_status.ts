import type { WalletRecord } from '#/core/registry/wallet_record';
import { Value } from '#/toolkit/value';

/** `off`: the decoys are there, and no PIN opens them. */
export type DuressState = 'none' | 'off' | 'on';

/** How the duress mode of the loaded profile stands. */
export class DuressStatus extends Value<{
  readonly state: DuressState;
  readonly decoys: readonly WalletRecord[];
  /** Wallets of the loaded profile without a decoy of their name. The lock screen names them all the same. */
  readonly unhidden: readonly WalletRecord[];
  /** Decoys without a wallet of their name, which the lock screen lacks. */
  readonly leftOver: readonly WalletRecord[];
  /** Whether the loaded profile, not the decoy, opens with biometrics. */
  readonly biometricsOn: boolean;
}> {
  static readonly none = new DuressStatus({
    state: 'none',
    decoys: [],
    unhidden: [],
    leftOver: [],
    biometricsOn: false,
  });
}
