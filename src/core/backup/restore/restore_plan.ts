import { Value } from '#/toolkit/value';
import type { BackupPayload } from '../format/backup_payload';
import { decoySeedsSection, seedsSection } from '../format/sections/seeds_section';
import { SeedRecord } from '../format/seeds/seed_record';
import { UnknownSeedRecord } from '../format/seeds/unknown_seed_record';
import type { ResolvedBranch, UnreadableGeneration } from '../sync/branch_resolution';

interface RestorePlanFields {
  /** All branches, merged. */
  readonly payload: BackupPayload;
  /** The oldest first, also the archived ones. */
  readonly seeds: readonly SeedRecord[];
  /** Those that this version can't read. */
  readonly unknownSeeds: readonly UnknownSeedRecord[];
  readonly branches: readonly ResolvedBranch[];
  readonly unreadable: readonly UnreadableGeneration[];
  /** How many the account holds. 1 for a file. */
  readonly generationCount: number;
  /** Why this app is too old for the backup. */
  readonly needsNewerApp: string | null;
}

/** What a restore would bring. */
export class RestorePlan extends Value<RestorePlanFields> {
  /** Deleted wallets only where there are no others: the last one may have been deleted by mistake. */
  get offeredSeeds(): readonly SeedRecord[] {
    const active = this.seeds.filter(({ archived }) => !archived);
    return active.length > 0 ? active : this.seeds;
  }

  get decoySeeds(): SeedRecord[] {
    const entries = decoySeedsSection.entries(this.payload.sectionOrEmpty(decoySeedsSection));
    return oldestFirst(entries.filter((entry) => entry instanceof SeedRecord));
  }

  get unreadableTips(): UnreadableGeneration[] {
    return this.unreadable.filter(({ isTip }) => isTip);
  }

  get hasReadableBackup(): boolean {
    return this.branches.length > 0;
  }
}

/** The phrases that a backup holds, also those that this version can't read. */
export function seedsIn(payload: BackupPayload): Pick<RestorePlanFields, 'seeds' | 'unknownSeeds'> {
  const entries = seedsSection.entries(payload.sectionOrEmpty(seedsSection));
  return {
    seeds: oldestFirst(entries.filter((entry) => entry instanceof SeedRecord)),
    unknownSeeds: entries.filter((entry) => entry instanceof UnknownSeedRecord),
  };
}

export function oldestFirst(seeds: readonly SeedRecord[]): SeedRecord[] {
  return seeds.toSorted((a, b) => a.createdAtMs - b.createdAtMs);
}
