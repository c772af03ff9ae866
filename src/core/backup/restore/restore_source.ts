import { WalletMessages } from '#/l10n/wallet_messages';
import { Value } from '#/toolkit/value';
import type { CoinType } from '../../coins/coin_type';
import type { SeedRecord } from '../format/seeds/seed_record';
import type { RestoreAdoption } from '../sync/account_outcomes';
import type { DownloadProgress } from '../sync/download_generations';
import type { RestoreJournal, RestorePhase } from './restore_journal';
import type { RestorePlan } from './restore_plan';

/** Why a wallet could not be made for now. Both ask the user to try again. */
export const passingReasons: ReadonlySet<string> = new Set([
  WalletMessages.diskFull,
  WalletMessages.stillStopping,
]);

export class CloudRestoreProgress extends Value<{
  readonly phase: RestorePhase;
  /** How many wallets are there or have failed. */
  readonly done: number;
  readonly total: number;
  /** The wallet that is being made. Null between two of them. */
  readonly coin: CoinType | null;
  readonly displayName: string | null;
}> {}

interface CloudRestoreReportFields {
  /** Ids of all wallets that the restore has brought or found, also before it was stopped. */
  readonly restored: readonly string[];
  /** Fingerprint to the reason, which is for the log. */
  readonly failed: ReadonlyMap<string, string>;
  /** Those of `restored` that were there before this run. */
  readonly alreadyHere: readonly string[];
  /** Null: contacts, notes and settings haven't come back. */
  readonly adoption: RestoreAdoption | null;
  /** Why not, if it was tried: for the log. */
  readonly adoptionError: string | null;
  /** By the user, or because the app has locked. */
  readonly stopped: boolean;
  /** Why no wallet could be made now, as a sentence. */
  readonly blocked: string | null;
}

/** How a restore ended. */
export class CloudRestoreReport extends Value<CloudRestoreReportFields> {
  /** One that hasn't begun. */
  static readonly empty = new CloudRestoreReport({
    restored: [],
    failed: new Map(),
    alreadyHere: [],
    adoption: null,
    adoptionError: null,
    stopped: false,
    blocked: null,
  });
}

export interface RestoreRun {
  readonly plan: RestorePlan;
  /** Becomes the app's PIN when there is none. */
  readonly pin: string | null;
  readonly onProgress: (progress: CloudRestoreProgress) => void;
  /** Asked between two wallets. */
  readonly shouldStop: () => boolean;
}

/** A backup that the restore screens can show and bring back. */
export interface RestoreSource {
  /** What a restore would bring. Throws when the backup can't be read. */
  plan(onProgress?: DownloadProgress): Promise<RestorePlan | null>;
  run(restore: RestoreRun): Promise<CloudRestoreReport>;
  /** The journal of a restore that was stopped on its way. */
  pendingResume(): Promise<RestoreJournal | null>;
  /** The id of the wallet of this device that has the phrase, as it was when `plan` was made. */
  existingWalletFor(seed: SeedRecord): string | null;
}
