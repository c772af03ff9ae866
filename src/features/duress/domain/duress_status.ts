import type { WalletRecord } from '#/core/registry/wallet_record';
import { Value } from '#/toolkit/value';

/** `off`: the decoys are there, and no PIN opens them. */
export type DuressState = 'none' | 'off' | 'on';

/** How the duress mode of the loaded profile stands. */
export class DuressStatus extends Value<{
  readonly state: DuressState;
  readonly decoys: readonly WalletRecord[];
  /** Whether the loaded profile, not the decoy, opens with biometrics. */
  readonly biometricsOn: boolean;
}> {
  static readonly none = new DuressStatus({ state: 'none', decoys: [], biometricsOn: false });
}
