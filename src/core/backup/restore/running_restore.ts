/*
 * Holds the state of one restore under way: the caller's request, the phrases to bring back in
 * order, and the journal of what has been done. The journal is replaced as a whole: `move` takes
 * over the next one and starts writing it in the same call. `tell` and `report` read that same
 * journal, so progress and the final report can't disagree about wallets that are done or failed.
 */
import { CoinType } from '../../coins/coin_type';
import type { SeedRecord } from '../format/seeds/seed_record';
import type { RestoreJournal } from './restore_journal';
import type { RestoreJournalPort } from './restore_journal_port';
import { oldestFirst, type RestorePlan } from './restore_plan';
import { CloudRestoreProgress, CloudRestoreReport, type RestoreRun } from './restore_source';

export type RestoreEnding = Partial<
  Pick<CloudRestoreReport, 'adoption' | 'adoptionError' | 'blocked' | 'stopped'>
>;

/** A restore under way. What it has done stands in the journal before anything else happens. */
export class RunningRestore {
  /**
   * Not part of the journal, so it covers this run alone.
   */
  readonly alreadyHere: string[] = [];
  readonly seeds: ReadonlyMap<string, SeedRecord>;
  readonly #restore: RestoreRun;
  readonly #port: RestoreJournalPort;
  #journal: RestoreJournal;

  constructor(restore: RestoreRun, journal: RestoreJournal, port: RestoreJournalPort) {
    this.seeds = seedsOf(restore.plan);
    this.#restore = restore;
    this.#journal = journal;
    this.#port = port;
  }

  get journal(): RestoreJournal {
    return this.#journal;
  }

  get plan(): RestorePlan {
    return this.#restore.plan;
  }

  get pin(): string | null {
    return this.#restore.pin;
  }

  shouldStop(): boolean {
    return this.#restore.shouldStop();
  }

  save(): Promise<void> {
    return this.#port.write(this.#journal);
  }

  move(journal: RestoreJournal): Promise<void> {
    // Counts at once, before the write has ended: await the promise before the next step, or the
    // stored journal may lag behind what is done.
    this.#journal = journal;
    return this.save();
  }

  tell(seed?: SeedRecord): void {
    const { done, phase, total } = this.#journal;
    // Without a seed both are null, which is how progress tells that no wallet is being made.
    const current = { coin: seed ? CoinType[seed.coin] : null, displayName: seed?.displayName ?? null };
    this.#restore.onProgress(new CloudRestoreProgress({ phase, done, total, ...current }));
  }

  report(ending: RestoreEnding): CloudRestoreReport {
    const { failed, restored } = this.#journal;
    const wallets = { restored: [...restored.values()], failed, alreadyHere: this.alreadyHere };
    // Fields that `ending` leaves out keep the values of the empty report: `{ stopped: true }`
    // gives a null `adoption` and a null `blocked`.
    return CloudRestoreReport.empty.copyWith({ ...wallets, ...ending });
  }
}

/** Those to restore, by fingerprint, the oldest first. */
export function seedsOf({ offeredSeeds }: RestorePlan): ReadonlyMap<string, SeedRecord> {
  // A Map keeps the order of insertion, so going through it gives the oldest first. When two seeds
  // share a fingerprint, the later one replaces the record but takes the earlier one's place.
  return new Map(oldestFirst(offeredSeeds).map((seed) => [seed.fingerprint, seed]));
}
