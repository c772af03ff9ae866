import type { CoinType } from '#/core/coins/coin_type';
import type { DecoyProfiles } from '#/core/profile/decoy_profiles';
import type { WalletRecord } from '#/core/registry/wallet_record';
import type { WalletKeyMaterial } from '#/core/wallet/wallet_key_material';
import { token } from '#/toolkit/locator';
import type { DecoyRestoreSpec, RestoredDecoy } from './decoy_restore_spec';
import type { DuressStatus } from './duress_status';

export interface NewDuressMode {
  /** The duress PIN, which `pinIsFree` has allowed. */
  readonly pin: string;
  /** Ends the biometric unlock of the loaded profile too, which would open it without a PIN. */
  readonly turnOffBiometrics: boolean;
  /** The wallets of the loaded profile that get a decoy of their coin and name. */
  readonly walletIds: ReadonlySet<string>;
}

/**
 * The duress mode: another PIN opens a decoy profile with wallets of its own. All is about the loaded profile and its
 * decoys, and a decoy profile can have decoys too. Changes run one after another, and throw a `DuressException` when
 * they are refused or fail; then all is as before. Errors of the PIN checks and the stores come as they are.
 */
export interface DuressService extends DecoyProfiles {
  status(): Promise<DuressStatus>;
  /** The wallets that can get a decoy. */
  mirrorable(): readonly WalletRecord[];

  /** `onProgress` gets the number of wallets made so far. */
  enable(mode: NewDuressMode, onProgress?: (created: number) => void): Promise<void>;
  /** Lets a new duress PIN open the decoys that are there. */
  turnOn(pin: string, options: { readonly turnOffBiometrics: boolean }): Promise<void>;
  /** The decoys stay, but no PIN opens them. */
  turnOff(): Promise<void>;
  changeDuressPin(pin: string): Promise<void>;

  addDecoy(coin: CoinType): Promise<void>;
  /** Refused for the last one, and while the engines are in use. */
  removeDecoy(walletId: string): Promise<void>;
  /** With all that belongs to them. Refused while the duress PIN opens them, and while the engines are in use. */
  deleteDecoys(): Promise<void>;
  /** Puts decoys of a backup back, those that are here already left out. They stay off until they are turned on. */
  restoreDecoys(specs: readonly DecoyRestoreSpec[]): Promise<readonly RestoredDecoy[]>;
  /** Holds the recovery phrase. */
  decoyKeyMaterial(walletId: string): Promise<WalletKeyMaterial>;

  /** Whether the PIN can become the duress PIN, which the present one can too. Throws a `PinRetryLaterException`. */
  pinIsFree(pin: string): Promise<boolean>;
  /** Whether the PIN opens the loaded profile. Throws a `PinRetryLaterException`. */
  verifyOwnPin(pin: string): Promise<boolean>;
  /** Milliseconds until the next PIN check can run, 0 when it can now. */
  pinRetryAfter(): number;
  turnOffBiometrics(): Promise<void>;
}

export const duressServiceToken = token<DuressService>('DuressService');
