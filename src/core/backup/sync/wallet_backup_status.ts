import { Value } from '#/toolkit/value';
import type { SeedCoverage } from '../seeds/seed_coverage';

/** Why a wallet is held back that the user removed from the backup. Stored: it never changes. */
export const removedByUserReason = 'removed from cloud backup by you';

export function isRemovedByUser({ reason, state }: Pick<SeedCoverage, 'reason' | 'state'>): boolean {
  return state === 'skipped' && reason === removedByUserReason;
}

interface WalletBackupFields {
  readonly walletId: string;
  readonly displayName: string;
  readonly coverage: SeedCoverage;
}

export class WalletBackupStatus extends Value<WalletBackupFields> {
  get isRemovedByUser(): boolean {
    return isRemovedByUser(this.coverage);
  }

  /** Only the user can get its phrase into the backup. */
  get needsAttention(): boolean {
    return this.coverage.state === 'failed' || this.coverage.state === 'needsPassphrase';
  }
}
