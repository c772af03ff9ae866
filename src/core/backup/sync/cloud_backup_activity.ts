/*
 * Describes the job that the backup is busy with as a value, whose count starts as null and is
 * filled in by making copies.
 */
import { Value } from '#/toolkit/value';

export type CloudBackupActivityKind =
  'enabling' | 'erasing' | 'readmitting' | 'removing' | 'restoring' | 'syncing' | 'verifying';

/** What the backup does now. */
export class CloudBackupActivity extends Value<{
  readonly kind: CloudBackupActivityKind;
  /** Null until there is something to count. */
  readonly done: number | null;
  readonly total: number | null;
}> {
  static of(kind: CloudBackupActivityKind): CloudBackupActivity {
    return new CloudBackupActivity({ kind, done: null, total: null });
  }

  withProgress(done: number, total: number): CloudBackupActivity {
    return this.copyWith({ done, total });
  }

  override toString(): string {
    // `total` alone decides, because both counts are set together: 2 of 5 gives
    // "CloudBackupActivity(syncing 2/5)", no count "CloudBackupActivity(syncing)".
    const progress = this.total === null ? '' : ` ${this.done}/${this.total}`;
    return `CloudBackupActivity(${this.kind}${progress})`;
  }
}
