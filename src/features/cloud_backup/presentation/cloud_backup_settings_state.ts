import type { BackedUpWallet } from '#/core/backup/sync/backed_up_wallet';
import { CloudBackupStatus } from '#/core/backup/sync/cloud_backup_status';
import type { CloudProvider } from '#/core/backup/transport/cloud_provider';
import type { PinCooldown } from '#/core/security/pin_cooldown';
import { Value } from '#/toolkit/value';
import type { InterruptedRestore } from '../domain/interrupted_restore';
import type { CloudBackupSettingsError } from './cloud_backup_settings_error';

/**
 * - reauth, authenticating: the person proves who they are
 * - working: the backup is busy, whoever began it
 */
export type CloudBackupSettingsStatus = 'loading' | 'ready' | 'reauth' | 'authenticating' | 'working';

export type CloudBackupWork =
  'enabling' | 'disabling' | 'backingUp' | 'checking' | 'removing' | 'addingBack' | 'restoring' | 'erasing';

/** What waits until the person has proved who they are. */
export type CloudBackupPendingAction = 'removeWallet' | 'eraseBackup';

export type CloudBackupNotice =
  | 'enabled'
  | 'disabled'
  | 'backedUp'
  | 'upToDate'
  | 'checked'
  | 'walletRemoved'
  | 'walletAddedBack'
  | 'walletRestored'
  | 'walletAlreadyOnPhone'
  | 'erased';

export class CloudBackupSettingsState extends Value<{
  readonly status: CloudBackupSettingsStatus;
  readonly backup: CloudBackupStatus;
  readonly provider: CloudProvider | null;
  /** The device is signed in to a cloud account. */
  readonly accountLinked: boolean;
  readonly accountLabel: string | null;
  readonly supported: boolean;
  readonly canRestoreToThisDevice: boolean;
  /** What the backup held when it was last read. */
  readonly remoteWallets: readonly BackedUpWallet[];
  /** It was read, or couldn't be. */
  readonly remoteWalletsLoaded: boolean;
  readonly remoteWalletsError: CloudBackupSettingsError | null;
  readonly interruptedRestore: InterruptedRestore | null;
  readonly work: CloudBackupWork | null;
  /** The work was begun elsewhere. */
  readonly workMirrored: boolean;
  readonly progressDone: number | null;
  readonly progressTotal: number | null;
  readonly pending: CloudBackupPendingAction | null;
  /** Of the wallet to remove. */
  readonly pendingFingerprint: string | null;
  /** Whether biometrics are available is known. */
  readonly biometricChecked: boolean;
  readonly biometricAvailable: boolean;
  /** The last biometric attempt failed or was cancelled. */
  readonly biometricFailed: boolean;
  readonly pinCooldown: PinCooldown | null;
  readonly error: CloudBackupSettingsError | null;
  /** Told once, then taken away. */
  readonly notice: CloudBackupNotice | null;
}> {
  static readonly initial = new CloudBackupSettingsState({
    status: 'loading',
    backup: CloudBackupStatus.disabled,
    provider: null,
    accountLinked: false,
    accountLabel: null,
    supported: true,
    canRestoreToThisDevice: false,
    remoteWallets: [],
    remoteWalletsLoaded: false,
    remoteWalletsError: null,
    interruptedRestore: null,
    work: null,
    workMirrored: false,
    progressDone: null,
    progressTotal: null,
    pending: null,
    pendingFingerprint: null,
    biometricChecked: false,
    biometricAvailable: false,
    biometricFailed: false,
    pinCooldown: null,
    error: null,
    notice: null,
  });

  /** The PIN is asked for. The first prompt for biometrics comes over the settings instead. */
  get isAskingForPin(): boolean {
    const isByPin = this.biometricFailed || !this.biometricAvailable;
    return this.status === 'reauth' || (this.status === 'authenticating' && isByPin);
  }

  get isBusy(): boolean {
    return this.status === 'authenticating' || this.status === 'working';
  }
}
