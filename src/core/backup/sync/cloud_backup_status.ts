import { Value } from '#/toolkit/value';
import type { SeedCoverageState } from '../seeds/seed_coverage';
import type { CloudProvider } from '../transport/cloud_provider';
import type { BackupPauseReason } from './backup_pause_reason';
import type { WalletBackupStatus } from './wallet_backup_status';

const longestSilenceMs = 7 * 24 * 60 * 60 * 1000;

interface CloudBackupFields {
  readonly enabled: boolean;
  readonly provider: CloudProvider | null;
  /** Why the backup waits for the user. */
  readonly pauseReason: BackupPauseReason | null;
  readonly pauseDetail: string | null;
  /** As the registry has them. */
  readonly wallets: readonly WalletBackupStatus[];
  readonly lastVerifiedAtMs: number | null;
  readonly lastAttemptAtMs: number | null;
  readonly nextRetryAtMs: number | null;
  /** Of an error that still stands. */
  readonly lastErrorText: string | null;
  /** Changes of this device wait for the next publish. */
  readonly dirty: boolean;
  readonly lastVerifiedGenerationId: string | null;
  /** Another device keeps its backup in the same folder under another password. */
  readonly hasOtherPassword: boolean;
}

/** How the backup of this device stands. */
export class CloudBackupStatus extends Value<CloudBackupFields> {
  static readonly disabled = new CloudBackupStatus({
    enabled: false,
    provider: null,
    pauseReason: null,
    pauseDetail: null,
    wallets: [],
    lastVerifiedAtMs: null,
    lastAttemptAtMs: null,
    nextRetryAtMs: null,
    lastErrorText: null,
    dirty: false,
    lastVerifiedGenerationId: null,
    hasOtherPassword: false,
  });

  /** Whether the backup holds the wallet's phrase, or is about to. */
  covers(walletId: string): boolean {
    if (!this.enabled || this.pauseReason !== null || this.lastErrorText !== null) {
      return false;
    }
    const state = this.wallets.find((wallet) => wallet.walletId === walletId)?.coverage.state;
    return state === 'published' || state === 'captured';
  }

  needsAttention(nowMs: number): boolean {
    return (
      this.enabled &&
      (this.pauseReason !== null ||
        this.hasOtherPassword ||
        this.walletsNeedingAttention.length > 0 ||
        this.lastErrorText !== null ||
        this.lastVerifiedAtMs === null ||
        nowMs - this.lastVerifiedAtMs > longestSilenceMs)
    );
  }

  get walletsNeedingAttention(): WalletBackupStatus[] {
    return this.wallets.filter(({ needsAttention }) => needsAttention);
  }

  /** Those that a later sync tries again. */
  get walletsDeferred(): number {
    return this.#count('deferred');
  }

  /** Those on their way into the backup. */
  get walletsPending(): number {
    return this.#count('captured') + this.#count('notCaptured');
  }

  #count(state: SeedCoverageState): number {
    return this.wallets.filter(({ coverage }) => coverage.state === state).length;
  }
}
