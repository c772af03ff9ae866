import type { RestorePlan } from '#/core/backup/restore/restore_plan';
import type { CloudRestoreProgress, CloudRestoreReport } from '#/core/backup/restore/restore_source';
import type { CloudProvider } from '#/core/backup/transport/cloud_provider';
import type { CoinType } from '#/core/coins/coin_type';
import { Value } from '#/toolkit/value';
import type { CloudRestoreFailure } from './cloud_restore_failure';

export type CloudRestoreStatus = 'planning' | 'review' | 'pin' | 'restoring' | 'done' | 'failed';

/** One wallet of the backup. */
export class CloudRestoreItem extends Value<{
  readonly fingerprint: string;
  readonly coin: CoinType;
  readonly displayName: string;
  readonly createdAtMs: number;
  readonly alreadyOnPhone: boolean;
  /** The user has deleted it from the app. */
  readonly isDeleted: boolean;
}> {}

interface CloudRestoreFields {
  readonly status: CloudRestoreStatus;
  /** Null: a file. */
  readonly provider: CloudProvider | null;
  /** The oldest first. */
  readonly items: readonly CloudRestoreItem[];
  /** How many wallets of the backup this version can't read. */
  readonly unknownWallets: number;
  /** The sections that hold something beside wallets. */
  readonly extras: readonly string[];
  readonly backedUpAtMs: number | null;
  /** The newest backup can't be read, so an older one is used. */
  readonly olderThanLatest: boolean;
  /** A restore that was stopped goes on. */
  readonly resuming: boolean;
  /** How many wallets it had brought. */
  readonly resumedRestored: number;
  /** There is no PIN yet, so the restore has to begin with one. */
  readonly needsPin: boolean;
  readonly pinCreatedHere: boolean;
  readonly pinError: string | null;
  /** Grows with each refused PIN: two in a row are told alike, and the entry has to begin anew each time. */
  readonly pinRefusals: number;
  readonly progress: CloudRestoreProgress | null;
  readonly stopRequested: boolean;
  readonly report: CloudRestoreReport | null;
  readonly decoysRestored: number;
  readonly failure: CloudRestoreFailure | null;
  /** How much of the backup has been read. */
  readonly planningDone: number;
  readonly planningTotal: number;
}

export class CloudRestoreState extends Value<CloudRestoreFields> {
  static initial(provider: CloudProvider | null): CloudRestoreState {
    return new CloudRestoreState({
      provider,
      status: 'planning',
      items: [],
      unknownWallets: 0,
      extras: [],
      backedUpAtMs: null,
      olderThanLatest: false,
      resuming: false,
      resumedRestored: 0,
      needsPin: false,
      pinCreatedHere: false,
      pinError: null,
      pinRefusals: 0,
      progress: null,
      stopRequested: false,
      report: null,
      decoysRestored: 0,
      failure: null,
      planningDone: 0,
      planningTotal: 0,
    });
  }

  get toRestore(): readonly CloudRestoreItem[] {
    return this.items.filter(({ alreadyOnPhone }) => !alreadyOnPhone);
  }
}

/** Told elsewhere, or of no use to anybody. */
const untold = new Set(['seeds', 'removed_seeds', 'decoy_seeds']);

/** The names of what a backup brings beside wallets. */
export function extrasOf({ payload }: RestorePlan): string[] {
  return [...payload.sections]
    .filter(([name, records]) => !untold.has(name) && records.live.length > 0)
    .map(([name]) => name);
}
