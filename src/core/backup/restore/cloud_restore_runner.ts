/*
 * Recreates the wallets of a backup and then hands their fingerprints and ids to `adopt` for the
 * remaining data. `run` follows a journal through the phases "wallets" and "metadata" and stores
 * it after each step, so a later run continues at the next wallet or at the adoption. Wallets that
 * are already on the device are found first and count as restored. New ones are made while the
 * engines are released; if the engines are busy, the run ends as blocked. `restoreSeed` takes the
 * same search and release for one wallet.
 */
import type { DeviceClock } from '#/platform/clock/device_clock';
import { CoinType } from '../../coins/coin_type';
import { EngineBusyException } from '../../error/exceptions';
import type { EngineLease } from '../../lifecycle/lend/engine_lease';
import type { NewWalletIds } from '../../lifecycle/unseen/new_wallet_ids';
import { type LoadedProfile, untilLockOrChange } from '../../session/until_lock_or_change';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import type { SeedRecord } from '../format/seeds/seed_record';
import type { RestoreAdoption } from '../sync/account_outcomes';
import { findExistingWallets, type KeystoreFingerprints } from './existing_wallets';
import { describeSeed, type RecreationServices, recreateWallet } from './recreate_wallet';
import { RestoreJournal } from './restore_journal';
import type { RestoreJournalPort } from './restore_journal_port';
import type { RestorePlan } from './restore_plan';
import { type CloudRestoreReport, passingReasons, type RestoreRun } from './restore_source';
import { type RestoreEnding, RunningRestore, seedsOf } from './running_restore';
import {
  WalletAlreadyHere,
  WalletRecreated,
  type WalletRecreation,
  WalletRecreationBlocked,
} from './wallet_recreation';

/** Takes over contacts, notes and settings of the backup, once its wallets are there. */
export type AdoptRestore = (
  plan: RestorePlan,
  /** Fingerprint to wallet id. */
  restored: ReadonlyMap<string, string>,
) => Promise<RestoreAdoption>;

/**
 * Also has what `recreateWallet` and `untilLockOrChange` need, so the whole object is passed to
 * both.
 */
export interface CloudRestoreRunnerParts extends RecreationServices, LoadedProfile {
  readonly adopt: AdoptRestore;
  readonly journal: RestoreJournalPort;
  readonly keystoreFingerprints: KeystoreFingerprints;
  readonly lease: EngineLease;
  readonly walletIds: Pick<NewWalletIds, 'source'>;
  readonly clock: Pick<DeviceClock, 'now'>;
}

/** Makes the wallets of a backup on this device, one after the other, and goes on where it was stopped. */
export class CloudRestoreRunner {
  readonly #parts: CloudRestoreRunnerParts;

  constructor(parts: CloudRestoreRunnerParts) {
    this.#parts = parts;
  }

  /** Throws when the journal can't be read or written: it holds the last step that was done. */
  async run(restore: RestoreRun): Promise<CloudRestoreReport> {
    const { journal } = this.#parts;
    // Made before the first await, so that a lock or profile change while the journal is being
    // read counts too.
    const mayGoOn = untilLockOrChange(this.#parts);
    const run = new RunningRestore(restore, await this.#journalFor(restore.plan), journal);
    // Stored before any wallet is made: a journal that can't be written ends the run while nothing
    // has been changed.
    await run.save();
    if (run.journal.phase === 'wallets') {
      const ending = await this.#restoreWallets(run, mayGoOn);
      if (ending) {
        // Blocked, or stopped before the first wallet. Without progress there is nothing to
        // resume, so the journal from above goes again.
        if (!run.journal.hasProgress) {
          await journal.clear();
        }
        return run.report(ending);
      }
      // Stored before the adoption begins. If that fails or the app ends, the next run goes
      // straight to `#adopt`.
      await run.move(run.journal.withPhase('metadata'));
    }
    run.tell();
    return this.#adopt(run);
  }

  /** One wallet alone, without a journal. */
  async restoreSeed(seed: SeedRecord): Promise<WalletRecreation> {
    const walletId = (await this.existingWallets([seed])).get(seed.fingerprint);
    if (walletId !== undefined) {
      logAlreadyHere(seed, walletId);
      return new WalletAlreadyHere({ walletId });
    }
    let recreation: WalletRecreation | undefined;
    const obstacle = await this.#whileReleased(async () => {
      const newId = await this.#parts.walletIds.source();
      recreation = await recreateWallet(this.#parts, seed, {
        pin: null,
        walletId: newId(CoinType[seed.coin]),
      });
    });
    // `recreation` is unset when the engines were busy, and `obstacle` then says why. Other errors
    // have been thrown by now.
    return recreation ?? new WalletRecreationBlocked({ message: obstacle ?? '' });
  }

  /** Which of them have a wallet on this device: fingerprint to wallet id. */
  existingWallets(seeds: readonly SeedRecord[]): Promise<ReadonlyMap<string, string>> {
    const { keystoreFingerprints, registry } = this.#parts;
    return findExistingWallets(seeds, registry.all, keystoreFingerprints);
  }

  /** The journal of a restore that was stopped after its first wallet. */
  async pendingResume(): Promise<RestoreJournal | null> {
    // Read through `#readJournal`, so wallets that were deleted since don't count as progress.
    const journal = await this.#readJournal();
    return journal?.hasProgress ? journal : null;
  }

  async #journalFor(plan: RestorePlan): Promise<RestoreJournal> {
    const fingerprints = [...seedsOf(plan).keys()];
    const stopped = await this.#readJournal();
    if (!stopped) {
      const generationId = plan.branches[0]?.header.generationId ?? '';
      return RestoreJournal.start(fingerprints, generationId, this.#parts.clock.now());
    }
    // A stopped journal is continued, not replaced, and the plan's fingerprints join its pending
    // ones. It may therefore hold fingerprints that this plan lacks; `#restoreWallets` marks those
    // as failed.
    const journal = stopped.withPendingAdded(fingerprints);
    const { failed, pending, restored } = journal;
    AppLogger.i(
      `CloudRestore: resuming — ${restored.size} restored, ${pending.length} pending, ${failed.size} failed.`,
    );
    return journal;
  }

  /**
   * Gives the stored journal brought up to date, or null if there is none or it is done. Restored
   * wallets that the registry no longer has become pending again, and so do failures with a
   * passing reason, such as a full disk. Nothing is written here: `run` saves the result,
   * `pendingResume` only looks at it.
   */
  async #readJournal(): Promise<RestoreJournal | null> {
    const { journal, registry } = this.#parts;
    const stored = await journal.read();
    return !stored || stored.phase === 'done'
      ? null
      : stored
          .withGonePending((walletId) => registry.byId(walletId) !== null)
          .withPassingPending((reason) => passingReasons.has(reason));
  }

  /** Gives null when no wallet is left to do. */
  async #restoreWallets(run: RunningRestore, mayGoOn: () => boolean): Promise<RestoreEnding | null> {
    // Comes before the engines are released, so a restore whose wallets are all here closes
    // nothing.
    await this.#findThoseHere(run);
    run.tell();
    if (run.journal.pending.length === 0) {
      return null;
    }
    let isStopped = false;
    const blocked = await this.#whileReleased(async () => {
      const newId = await this.#parts.walletIds.source();
      // The list is read once, when the loop begins. Each `move` puts a new journal in place, but
      // the loop keeps to its list: of a, b and c, it still visits b and c after a is done.
      for (const fingerprint of run.journal.pending) {
        // Every PIN waits for the engines.
        isStopped = run.shouldStop() || !mayGoOn();
        // Leaves this wallet and the ones after it pending, for a later run. The check stands
        // between wallets, so none is given up halfway.
        if (isStopped) {
          return;
        }
        const seed = run.seeds.get(fingerprint);
        if (!seed) {
          await run.move(run.journal.withFailed(fingerprint, 'no longer in the backup'));
          continue;
        }
        run.tell(seed);
        const walletId = newId(CoinType[seed.coin]);
        const outcome = await recreateWallet(this.#parts, seed, { pin: run.pin, walletId });
        // Stored before the next wallet begins, so a restart doesn't repeat it. A failure is noted
        // in the same way and the loop goes on: one bad phrase doesn't hold up the others.
        await run.move(
          outcome instanceof WalletRecreated
            ? run.journal.withRestored(fingerprint, outcome.walletId)
            : run.journal.withFailed(fingerprint, outcome.message),
        );
        run.tell(seed);
      }
    });
    if (blocked !== null) {
      return { blocked };
    }
    return isStopped ? { stopped: true } : null;
  }

  async #findThoseHere(run: RunningRestore): Promise<void> {
    // Fingerprints that the plan lacks drop out of the search but stay pending, and fail later in
    // the loop.
    const seeds = run.journal.pending.flatMap((fingerprint) => run.seeds.get(fingerprint) ?? []);
    const here = await this.existingWallets(seeds);
    let { journal } = run;
    for (const seed of seeds) {
      const walletId = here.get(seed.fingerprint);
      if (walletId !== undefined) {
        logAlreadyHere(seed, walletId);
        run.alreadyHere.push(walletId);
        journal = journal.withRestored(seed.fingerprint, walletId);
      }
    }
    // The same object means that nothing was found, and the write is saved. Otherwise all finds
    // are stored in a single step.
    if (journal !== run.journal) {
      await run.move(journal);
    }
  }

  async #adopt(run: RunningRestore): Promise<CloudRestoreReport> {
    const { failed, restored } = run.journal;
    let adoption: RestoreAdoption;
    try {
      // Gets only the restored wallets; failed ones don't keep the adoption from running.
      adoption = await this.#parts.adopt(run.plan, restored);
    } catch (error) {
      AppLogger.w(
        `CloudRestore: wallets restored but enrolment failed (${errorType(error)}); will retry on resume.`,
      );
      // The journal stays at "metadata", so the next run tries just the adoption again.
      return run.report({ adoptionError: error instanceof Error ? error.message : String(error) });
    }
    // Only after a successful adoption: clearing it earlier would lose the map of restored wallets
    // that a retry needs.
    await this.#parts.journal.clear();
    AppLogger.i(
      `CloudRestore: complete — ${restored.size} wallet(s) restored, ${failed.size} failed, ${adoption.recordsApplied} record(s) applied.`,
    );
    return run.report({ adoption });
  }

  /** Gives null, or why the engines can't be had, as a sentence. */
  async #whileReleased(work: () => Promise<void>): Promise<string | null> {
    try {
      // Whoever begins a restore has agreed to it.
      await this.#parts.lease.withEngineReleased(work, { stopsRecovery: true });
      return null;
    } catch (error) {
      // Busy engines are an expected outcome and become a message for the user. Anything else ends
      // the run, and the journal keeps the steps that were stored until then.
      if (error instanceof EngineBusyException) {
        AppLogger.i(`CloudRestore: engine unavailable — ${error.message}`);
        return error.message;
      }
      throw error;
    }
  }
}

function logAlreadyHere(seed: SeedRecord, walletId: string): void {
  AppLogger.i(
    `CloudRestore: ${describeSeed(seed)} is already on this device as "${walletId}"; nothing to recreate.`,
  );
}
