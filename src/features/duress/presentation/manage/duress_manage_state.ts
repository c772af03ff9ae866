import type { CloudProvider } from '#/core/backup/transport/cloud_provider';
import type { BiometricKind } from '#/core/security/biometric_auth';
import { Value } from '#/toolkit/value';
import type { DecoyBackupView } from '../../domain/decoy_backup_gateway';
import { DuressStatus } from '../../domain/duress_status';

/** What is being changed. The names stand in the log. */
export type DuressManageWork =
  'turningOff' | 'deleting' | 'addingDecoy' | 'removingDecoy' | 'restoringDecoys' | 'switchingBackup';

export class DuressManageState extends Value<{
  readonly loading: boolean;
  readonly status: DuressStatus;
  readonly biometricKind: BiometricKind;
  readonly backupProvider: CloudProvider | null;
  readonly backup: DecoyBackupView | null;
  readonly work: DuressManageWork | null;
  /** How many loads and changes have failed: each is told once. */
  readonly failures: number;
}> {
  static readonly initial = new DuressManageState({
    loading: true,
    status: DuressStatus.none,
    biometricKind: 'none',
    backupProvider: null,
    backup: null,
    work: null,
    failures: 0,
  });

  /** There is nothing to manage: no decoys here, and none in the backup. */
  get isEmpty(): boolean {
    return !this.loading && this.status.state === 'none' && !this.backup?.restorable;
  }
}
