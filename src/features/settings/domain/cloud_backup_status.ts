import type { CloudCoverage } from '#/core/wallet_data/seed_backup_check';

/** What the settings ask of the cloud backup's state. */
export interface CloudBackupStatus extends CloudCoverage {
  /** `now` is in milliseconds since the epoch. */
  needsAttention(now: number): boolean;
}
