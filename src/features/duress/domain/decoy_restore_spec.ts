import type { CoinType } from '#/core/coins/coin_type';
import type { WalletDerivation } from '#/core/wallet/lifecycle_wallet';
import { Value } from '#/toolkit/value';

/** A decoy wallet of a backup. */
export class DecoyRestoreSpec extends Value<{
  readonly coin: CoinType;
  readonly seed: string;
  /** Empty for none. */
  readonly passphrase: string;
  readonly displayName: string;
  readonly nameSetByUser: boolean;
  /** Milliseconds since the epoch. */
  readonly createdAt: number;
  /** The first address, by which a wrong phrase or derivation is told. */
  readonly expectedAddress: string;
  /** For chains that scan from a height. */
  readonly restoreHeight: number | null;
  readonly derivation: WalletDerivation | null;
  /** By which the backup knows the phrase. */
  readonly fingerprint: string;
}> {
  static override readonly secretFields = [
    'seed',
    'passphrase',
    'nameSetByUser',
    'restoreHeight',
    'derivation',
  ];
}

export interface RestoredDecoy {
  readonly walletId: string;
  readonly spec: DecoyRestoreSpec;
  readonly address: string;
}
