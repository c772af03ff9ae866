import type { AccountKeyset } from '../format/account_keyset';
import type { BackupPayload } from '../format/backup_payload';
import { removedWalletsOf } from '../format/removed_wallets';
import { decoySeedsSection } from '../format/sections/seeds_section';
import type { SeedRecord } from '../format/seeds/seed_record';

/** What the next backup does to the phrases of decoy wallets. */
export interface DecoyPublishPlan {
  /** These come in, or take the places of older ones. */
  readonly records: readonly SeedRecord[];
  /** Fingerprints of those that go. */
  readonly removals: ReadonlySet<string>;
  /** All go. */
  readonly purge: boolean;
}

export const emptyDecoyPlan: DecoyPublishPlan = { records: [], removals: new Set(), purge: false };

export function isEmptyPlan({ purge, records, removals }: DecoyPublishPlan): boolean {
  return !purge && records.length === 0 && removals.size === 0;
}

/** What a backup holds, by fingerprints. */
export interface DecoysInBackup {
  readonly held: ReadonlySet<string>;
  /** Wallets that the user took out of the backup, decoys or not. */
  readonly removed: ReadonlySet<string>;
}

export function decoysIn(payload: BackupPayload): DecoysInBackup {
  const { live } = payload.sectionOrEmpty(decoySeedsSection);
  return { held: new Set(live.map(({ id }) => id)), removed: removedWalletsOf(payload) };
}

/** What a sync asks of the decoys. */
export interface DecoySeeds {
  plan(keysets: readonly AccountKeyset[]): Promise<DecoyPublishPlan>;
  hasPending(keysets: readonly AccountKeyset[]): Promise<boolean>;
  captureMissing(keysets: readonly AccountKeyset[]): Promise<void>;
  published(plan: DecoyPublishPlan, generationId: string, backup: DecoysInBackup): Promise<void>;
  sawBackup(backup: DecoysInBackup): Promise<void>;
  clearLocal(): Promise<void>;
  forgetEverything(): Promise<void>;
}
