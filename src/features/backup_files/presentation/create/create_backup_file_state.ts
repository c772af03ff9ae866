import type { PinCooldown } from '#/core/security/pin_cooldown';
import { Value } from '#/toolkit/value';

export type CreateBackupFileStep =
  | 'checking'
  | 'reauth'
  | 'password'
  /** The file is being made. */
  | 'working'
  /** Some wallets can't be read now, and the user is asked what to do. */
  | 'unreadable'
  /** The device asks where the file goes. */
  | 'saving'
  | 'saved';

export type CreateBackupFileError =
  | 'wrongPin'
  | 'passwordTooShort'
  | 'passwordTooLong'
  | 'passwordMismatch'
  | 'nothingToBackUp'
  | 'saveFailed'
  | 'failed';

interface CreateBackupFileFields {
  readonly step: CreateBackupFileStep;
  readonly biometricChecked: boolean;
  readonly biometricAvailable: boolean;
  readonly biometricFailed: boolean;
  readonly authenticating: boolean;
  readonly pinCooldown: PinCooldown | null;
  readonly error: CreateBackupFileError | null;
  /** The names of the wallets that couldn't be read. */
  readonly unreadable: readonly string[];
  /** How many could. */
  readonly readable: number;
  readonly fileName: string | null;
}

export class CreateBackupFileState extends Value<CreateBackupFileFields> {
  static readonly initial = new CreateBackupFileState({
    step: 'checking',
    biometricChecked: false,
    biometricAvailable: false,
    biometricFailed: false,
    authenticating: false,
    pinCooldown: null,
    error: null,
    unreadable: [],
    readable: 0,
    fileName: null,
  });

  get isBusy(): boolean {
    return this.step === 'working' || this.step === 'saving';
  }
}
