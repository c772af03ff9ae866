/*
 * Turns the wallets and data of a profile into the bytes of one password-sealed file, and such
 * bytes back into wallets and data. An export reads the seeds, gathers the sections and has a job
 * seal them; once the caller has saved the bytes, the receipt goes to markSaved. A restore starts
 * from a file that was opened into a plan: a runner brings in the wallets, then calls back so that
 * the collectors add the other data. Exports ask again after slow steps whether the session and
 * the profile are still those they began with. Work started through #track is what idle() waits
 * for; markSaved is not part of it.
 */
import { AppConstants } from '#/config/app_constants';
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { BackgroundJobs } from '#/platform/jobs/background_jobs';
import { type SecureRandom, secureRandom } from '../../crypto/secure_random';
import type { ActiveProfile } from '../../profile/active_profile';
import { ProfileId } from '../../profile/profile_id';
import type { WalletRecord } from '../../registry/wallet_record';
import type { WalletRegistry } from '../../registry/wallet_registry';
import { untilLockOrChange } from '../../session/until_lock_or_change';
import type { WalletSessionManager } from '../../session/wallet_session_manager';
import { AppLogger } from '../../utils/logger';
import { RunningCalls } from '../../wallet/engine/running_calls';
import { heightOfDecoy } from '../../wallet_data/height_of_decoy';
import type { CollectorSet } from '../collectors/collector_set';
import type { BackupPayload } from '../format/backup_payload';
import { GenerationHeader } from '../format/generation/generation_header';
import type { SeedRecord } from '../format/seeds/seed_record';
import type { CloudRestoreRunner, CloudRestoreRunnerParts } from '../restore/cloud_restore_runner';
import { MemoryRestoreJournal } from '../restore/memory_restore_journal';
import { RestorePlan, seedsIn } from '../restore/restore_plan';
import { CloudRestoreReport, type RestoreRun } from '../restore/restore_source';
import { SeedCaptured, SeedSkipped } from '../seeds/seed_capture_result';
import { identityOf, WalletIdentityMap } from '../seeds/wallet_identity_map';
import type { WalletSeedReader } from '../seeds/wallet_seed_reader';
import { RestoreAdoption } from '../sync/account_outcomes';
import { gatherFileBackup } from './file_backup_content';
import { inspectFileBackupJob, openFileBackupJob, sealFileBackupJob } from './file_backup_job';
import { FileBackupKdfPolicy } from './file_backup_kdf';
import { FileBackupPassword } from './file_backup_password';
import {
  FileBackupContents,
  FileBackupExported,
  type FileBackupExportResult,
  FileBackupIncomplete,
  type FileBackupInfo,
  FileBackupInterrupted,
  FileBackupNothingToBackUp,
  FileBackupReceipt,
} from './file_backup_results';
import { fromPieces } from './payload_pieces';

/**
 * The service gives only what differs from run to run, the adoption callback and the journal.
 * Whoever supplies this function fills in the runner's other parts.
 */
export type NewRestoreRunner = (
  parts: Pick<CloudRestoreRunnerParts, 'adopt' | 'journal'>,
) => Pick<CloudRestoreRunner, 'existingWallets' | 'run'>;

interface FileBackupServiceParts {
  readonly registry: WalletRegistry;
  readonly seedReader: Pick<WalletSeedReader, 'read'>;
  readonly collectors: CollectorSet;
  readonly newRunner: NewRestoreRunner;
  readonly profile: Pick<ActiveProfile, 'changing' | 'generation' | 'id'>;
  readonly session: Pick<WalletSessionManager, 'lockGeneration'>;
  /** Gets the reason. */
  readonly onLocalChange: (reason: string) => void;
  readonly jobs: BackgroundJobs;
  readonly clock: Pick<DeviceClock, 'now'>;
  readonly random?: SecureRandom;
}

/** One export, from the tap to the file. */
interface Export {
  readonly password: string;
  /**
   * Holds only the wallets whose seed was captured. The ids in the receipt are taken from these
   * keys, so a wallet that was left out is not marked as backed up.
   */
  readonly seeds: ReadonlyMap<WalletRecord, SeedRecord>;
  /**
   * Goes into the receipt, where markSaved compares it with the generation of that later moment.
   */
  readonly profileGeneration: number;
  /**
   * Has to be asked again after a wait, because an earlier yes says nothing about the time since.
   */
  readonly mayGoOn: () => boolean;
}

/** Makes files with all wallets and data of the loaded profile, and brings them back. */
export class FileBackupService {
  readonly #parts: FileBackupServiceParts;
  readonly #running = new RunningCalls();

  constructor(parts: FileBackupServiceParts) {
    this.#parts = parts;
  }

  /** Resolves when nothing is under way that another profile would have to wait for. */
  idle(): Promise<void> {
    return this.#running.allEnded();
  }

  /** Throws when the file can't be made. Nothing is saved anywhere: see `BackupFilePort`. */
  export(password: string): Promise<FileBackupExportResult> {
    return this.#track(async () => {
      // A null from the check means that the password is acceptable. The throw happens inside the
      // async function, so callers get a rejected promise and not an exception from the call
      // itself.
      if (FileBackupPassword.check(password) !== null) {
        throw new RangeError('password does not meet the rule');
      }
      const { profile, registry, seedReader } = this.#parts;
      const isSameProfile = untilLockOrChange(this.#parts);
      const profileGeneration = profile.generation;
      // Settled once at the start. For a profile that is not a real one, each captured record is
      // dated anew before it can get into the file.
      const isDecoy = !ProfileId.isReal(profile.id);
      const mayGoOn = () => isSameProfile() && profile.generation === profileGeneration;
      // Asked before the first read, so that no seed is read for an export that could not go on
      // anyway.
      if (!mayGoOn()) {
        return new FileBackupInterrupted();
      }
      const wallets = registry.all;
      const results = await seedReader.read(wallets);
      // The read takes time in which the profile may have changed. Its results are then dropped
      // before they are sorted or logged.
      if (!mayGoOn()) {
        return new FileBackupInterrupted();
      }
      const seeds = new Map<WalletRecord, SeedRecord>();
      const unreadable: WalletRecord[] = [];
      for (const wallet of wallets) {
        const result = results.get(wallet.id);
        if (result instanceof SeedCaptured) {
          // A skipped wallet counts neither as readable nor as unreadable, while one without a
          // result counts as unreadable. Of five wallets with three captured, one skipped and one
          // missing from the results, seeds has 3 entries and unreadable has 1, so the caller gets
          // FileBackupIncomplete.
          seeds.set(wallet, isDecoy ? datedRecord(wallet, result.record) : result.record);
        } else if (!(result instanceof SeedSkipped)) {
          unreadable.push(wallet);
        }
      }
      AppLogger.i(
        `BackupFile: read ${seeds.size} of ${wallets.length} wallet(s); ${unreadable.length} unreadable now.`,
      );
      const seal = () => this.#seal({ password, seeds, profileGeneration, mayGoOn });
      // When wallets are unreadable, the caller decides whether to go on without them. By then
      // this call has ended, so proceed is tracked as work of its own, and #seal asks mayGoOn
      // again. The seeds already read are used; they are not read a second time.
      return unreadable.length === 0
        ? seal()
        : new FileBackupIncomplete({ unreadable, readable: seeds.size, proceed: () => this.#track(seal) });
    });
  }

  /** The wallets of a file count as backed up from now on. */
  async markSaved({ profileGeneration, walletIds }: FileBackupReceipt): Promise<void> {
    const { profile, registry } = this.#parts;
    for (const walletId of walletIds) {
      // Checked for each wallet and not once before the loop, because every await lets the profile
      // change. The remaining wallets are then left unmarked without an error.
      if (!profile.changing && profile.generation === profileGeneration) {
        await registry.markBackupConfirmed(walletId);
      }
    }
  }

  /** Throws a `FileBackupException` for what is no backup, without asking for the password. */
  inspect(bytes: Uint8Array): Promise<FileBackupInfo> {
    return this.#track(() => this.#parts.jobs.run(inspectFileBackupJob, bytes));
  }

  /** Throws a `FileBackupException`. */
  open(bytes: Uint8Array, password: string): Promise<FileBackupContents> {
    return this.#track(async () => {
      const opened = await this.#parts.jobs.run(openFileBackupJob, { bytes, password });
      // The job hands back the header as plain fields, so the class instance is built again here.
      // The pieces can be used only once, since fromPieces wipes them while it reads.
      const header = new GenerationHeader(opened.header);
      return new FileBackupContents(planOf(header, await fromPieces(opened.pieces)));
    });
  }

  /** Which of the file's wallets are on this device: fingerprint to wallet id. */
  alreadyHere({ plan }: FileBackupContents): Promise<ReadonlyMap<string, string>> {
    // Looking up wallets must not write any data. Should the runner ask for an adoption all the
    // same, the rejection makes that fail.
    const adopt = () => Promise.reject(new Error('not a restore'));
    const runner = this.#parts.newRunner({ adopt, journal: new MemoryRestoreJournal() });
    return this.#track(() => runner.existingWallets(plan.offeredSeeds));
  }

  /** It never goes on by itself: who opens the file again gets the rest. */
  restore({ plan }: FileBackupContents, restore: Omit<RestoreRun, 'plan'>): Promise<CloudRestoreReport> {
    const { newRunner, onLocalChange, profile, registry } = this.#parts;
    return this.#track(async () => {
      // A profile that is still loading is reported as a blocked restore and not thrown, so the
      // caller handles it like other reports.
      if (profile.changing) {
        return CloudRestoreReport.empty.copyWith({ blocked: 'another profile is loading' });
      }
      // Has to be read before the run: the run itself adds wallets, and afterwards the answer
      // would no longer tell whether the device had its own before.
      const keepLocal = registry.mayHaveWallets;
      const runner = newRunner({
        adopt: (_, restored) => this.#adopt(plan.payload, restored, keepLocal),
        journal: new MemoryRestoreJournal(),
      });
      // The plan stands after the spread and so wins. FileRestoreSource passes a whole RestoreRun,
      // which brings a plan of its own.
      const report = await runner.run({ ...restore, plan });
      // Counts tell whether the run brought in something new. With three restored and two of them
      // already here, 2 < 3 and the change is announced; with three and three it is not.
      if (report.alreadyHere.length < report.restored.length) {
        onLocalChange('file_restore');
      }
      return report;
    });
  }

  async #seal({ mayGoOn, password, profileGeneration, seeds }: Export): Promise<FileBackupExportResult> {
    const { clock, collectors, jobs, random = secureRandom } = this.#parts;
    // Reached when there are no wallets, when all were skipped, or when the caller proceeds
    // although none could be read.
    if (seeds.size === 0) {
      return new FileBackupNothingToBackUp();
    }
    // Needed again because proceed may be called long after the seeds were read.
    if (!mayGoOn()) {
      return new FileBackupInterrupted();
    }
    const { header, sections } = await gatherFileBackup({
      collectors,
      seeds,
      random,
      createdAtMs: clock.now(),
    });
    let bytes: Uint8Array;
    try {
      // Stands inside the try, so that the plaintexts are wiped even when making the key
      // parameters fails.
      const kdf = FileBackupKdfPolicy.newKdf(random);
      // The await matters: without it the finally block would overwrite the sections while the job
      // may still need them.
      bytes = await jobs.run(sealFileBackupJob, { password, kdf, header, sections });
    } finally {
      // Runs after success and failure alike. From here on the sections hold only zeros; the log
      // line below still uses their number, which wiping does not change.
      for (const plaintext of sections.values()) {
        plaintext.fill(0);
      }
    }
    // A file that was finished after a lock or a change of profile is dropped and gets no receipt.
    if (!mayGoOn()) {
      return new FileBackupInterrupted();
    }
    AppLogger.i(
      `BackupFile: sealed ${seeds.size} wallet(s), ${sections.size} section(s), ${bytes.length} B.`,
    );
    const walletIds = [...seeds.keys()].map(({ id }) => id);
    return new FileBackupExported({
      bytes,
      fileName: backupFileName(clock.now()),
      receipt: new FileBackupReceipt({ walletIds, profileGeneration }),
    });
  }

  /** Fails after all else is written when something of the file could not be: the user must not take it for complete. */
  async #adopt(
    payload: BackupPayload,
    restored: ReadonlyMap<string, string>,
    keepLocal: boolean,
  ): Promise<RestoreAdoption> {
    const { collectors, registry } = this.#parts;
    // Turns fingerprint to id into id to fingerprint. When two fingerprints lead to the same
    // wallet, the last entry put into the map wins, so the order is reversed to keep the first: f1
    // to a, f2 to a becomes a to f2, then a to f1, and f1 stays.
    const byWallet = new Map([...restored].toReversed().map(([fingerprint, id]) => [id, fingerprint]));
    // Wallets of the registry that the file did not bring or match get no identity and are left
    // out.
    const identities = registry.all.flatMap((wallet) => {
      const fingerprint = byWallet.get(wallet.id);
      return fingerprint === undefined ? [] : [identityOf(wallet, fingerprint)];
    });
    const { failed, reports } = await collectors.applyAdditively({
      payload,
      identities: new WalletIdentityMap(identities),
      keepLocal,
    });
    const recordsApplied = [...reports.values()].reduce((sum, { applied }) => sum + applied, 0);
    const kept = keepLocal ? ", the phone's own kept" : '';
    AppLogger.i(`BackupFile: restored data — ${recordsApplied} record(s) added${kept}.`);
    // Comes after the collectors are done, so the sections that did work stay applied although the
    // adoption is rejected.
    if (failed.length > 0) {
      throw new Error(`sections not restored: ${failed.join(', ')}`);
    }
    return new RestoreAdoption({ recordsApplied });
  }

  /**
   * Starts the work at once; tracking does not queue it behind other calls.
   */
  #track<T>(work: () => Promise<T>): Promise<T> {
    return this.#running.track(work());
  }
}

/** Nothing in it is younger than the date that a decoy has from the wallet for which it stands. Ids name a time, too. */
function datedRecord(wallet: WalletRecord, record: SeedRecord): SeedRecord {
  return record.copyWith({
    restoreHeight: heightOfDecoy(wallet, record.restoreHeight),
    sourceWalletId: AppConstants.walletIdFor(wallet.coin, wallet.createdAt),
  });
}

/** Sorts by date wherever files are listed by name. */
export function backupFileName(timeMs: number): string {
  // Uses the device's local date. Months count from 0, hence the + 1: 5 March 2024 gives
  // 2024-03-05. Two files made on the same day get the same name.
  const time = new Date(timeMs);
  const twoDigits = (part: number) => String(part).padStart(2, '0');
  const date = [time.getFullYear(), twoDigits(time.getMonth() + 1), twoDigits(time.getDate())];
  return `RivevirOvuvor-Backup-${date.join('-')}.twbackup`;
}

/**
 * A file is treated as a history of one generation with one branch. Nothing is listed as
 * unreadable or as needing a newer app, because opening the file has already failed in those
 * cases.
 */
function planOf(header: GenerationHeader, payload: BackupPayload): RestorePlan {
  return new RestorePlan({
    payload,
    ...seedsIn(payload),
    branches: [{ header, payload }],
    unreadable: [],
    generationCount: 1,
    needsNewerApp: null,
  });
}
