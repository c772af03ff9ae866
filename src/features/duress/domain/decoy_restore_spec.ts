/*
 * Describes a decoy wallet as a backup holds it and, once it is made again, pairs it with its new
 * wallet id and address.
 */
import type { BackedUpWallet } from '#/core/lifecycle/unseen/backed_up_wallet';
import type { WalletDerivation } from '#/core/wallet/lifecycle_wallet';
import { Value } from '#/toolkit/value';

interface BackedUpDecoy extends BackedUpWallet {
  readonly seed: string;
  readonly derivation: WalletDerivation | null;
  /** By which the backup knows the phrase. */
  readonly fingerprint: string;
}

/** A decoy wallet of a backup. */
export class DecoyRestoreSpec extends Value<BackedUpDecoy> {
  /**
   * Written by hand, not derived from the type: a new secret field has to be added here too.
   */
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
