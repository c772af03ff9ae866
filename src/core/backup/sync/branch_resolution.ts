import { Value } from '#/toolkit/value';
import type { BackupTip } from '../format/backup_payload';
import type { GenerationHeader } from '../format/generation/generation_header';
import type { GenerationVerdict } from './generation_verdict';

export interface UnreadableGeneration {
  readonly generationId: string;
  readonly verdict: GenerationVerdict;
  readonly detail: string;
  /** Also true for one without a known place in the history. */
  readonly isTip: boolean;
}

/** The newest readable generation of one branch of the history. */
export interface ResolvedBranch extends BackupTip {
  readonly header: GenerationHeader;
}

interface BranchResolutionFields {
  /** The newest first. Empty: nothing in the account can be read. */
  readonly branches: readonly ResolvedBranch[];
  /** Why this app is too old for the backup. */
  readonly needsNewerApp: string | null;
  readonly unreadable: readonly UnreadableGeneration[];
}

/** Where the account's history stands, as far as this device can read it. */
export class BranchResolution extends Value<BranchResolutionFields> {
  get unreadableTips(): UnreadableGeneration[] {
    return this.unreadable.filter(({ isTip }) => isTip);
  }

  /** Of a generation that continues all branches. */
  get parentIds(): ReadonlySet<string> {
    return new Set(this.branches.map(({ header }) => header.generationId));
  }
}
