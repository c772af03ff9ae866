import type { CloudProvider } from '#/core/backup/transport/cloud_provider';
import type { WalletRecord } from '#/core/registry/wallet_record';
import type { BiometricKind } from '#/core/security/biometric_auth';
import type { PinCooldown } from '#/core/security/pin_cooldown';
import { Value } from '#/toolkit/value';

/** `turnOn` gives the decoys that are there a new duress PIN. */
export type DuressSetupMode = 'create' | 'turnOn' | 'changePin';

export type DuressSetupStep =
  'intro' | 'currentPin' | 'pin' | 'confirm' | 'decoys' | 'biometrics' | 'working' | 'done';

/** `own`: the person's own PIN can't be the duress PIN. `taken`: it opens something else already. */
export type DuressPinError = 'incorrect' | 'own' | 'taken' | 'mismatch';

export class DuressSetupState extends Value<{
  readonly mode: DuressSetupMode;
  readonly step: DuressSetupStep;
  readonly loading: boolean;
  /** Those that can get a decoy. */
  readonly wallets: readonly WalletRecord[];
  readonly selected: ReadonlySet<string>;
  readonly decoyCount: number;
  readonly biometricKind: BiometricKind;
  /** The loaded profile opens with biometrics. */
  readonly biometricsOn: boolean;
  readonly backupProvider: CloudProvider | null;
  readonly pinError: DuressPinError | null;
  readonly cooldown: PinCooldown | null;
  /** A PIN is being checked. */
  readonly checking: boolean;
  readonly rejected: boolean;
  /** How many PINs were refused: two in a row can look alike, and each has to be said. */
  readonly refusals: number;
  /** Decoy wallets made so far. */
  readonly created: number;
  readonly failed: boolean;
}> {
  static initial(mode: DuressSetupMode): DuressSetupState {
    return new DuressSetupState({
      mode,
      step: mode === 'changePin' ? 'currentPin' : 'intro',
      loading: true,
      wallets: [],
      selected: new Set(),
      decoyCount: 0,
      biometricKind: 'none',
      biometricsOn: false,
      backupProvider: null,
      pinError: null,
      cooldown: null,
      checking: false,
      rejected: false,
      refusals: 0,
      created: 0,
      failed: false,
    });
  }

  get picked(): readonly WalletRecord[] {
    return this.wallets.filter(({ id }) => this.selected.has(id));
  }

  /** Without a sensor there is nothing to turn off. */
  get asksAboutBiometrics(): boolean {
    return this.mode !== 'changePin' && this.biometricsOn && this.biometricKind !== 'none';
  }
}
