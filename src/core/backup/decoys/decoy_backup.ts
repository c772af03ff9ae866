import type { DeviceClock } from '#/platform/clock/device_clock';
import type { FileSystem } from '#/platform/files/file_system';
import { Turns } from '#/toolkit/turns';
import type { AppPreferences } from '../../preferences/stored_keys';
import type { WalletRecord } from '../../registry/wallet_record';
import type { WalletRegistry } from '../../registry/wallet_registry';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import type { AccountKeyset } from '../format/account_keyset';
import { SeedRecord } from '../format/seeds/seed_record';
import { dropUnopenableSeeds } from '../seeds/drop_unopenable_seeds';
import type { SeedCaptureService } from '../seeds/seed_capture_service';
import type { SeedCoverageStore } from '../seeds/seed_coverage_store';
import { SeedOutbox } from '../seeds/seed_outbox';
import {
  type DecoyPublishPlan,
  type DecoySeeds,
  type DecoysInBackup,
  emptyDecoyPlan,
  isEmptyPlan,
} from '../sync/decoy_seeds';
import { isCaptureDue } from '../sync/is_capture_due';
import { isRemovedByUser, removedByUserReason } from '../sync/wallet_backup_status';
import { type DecoyBackupState, DecoyBackupStateFile } from './decoy_backup_state';

const switchKey = 'duress_backup_decoys_v1';

interface DecoyBackupParts {
  readonly files: FileSystem;
  /** That of the decoys in the backup's folder. */
  readonly folder: string;
  readonly outbox: SeedOutbox;
  readonly coverage: SeedCoverageStore;
  /** The wallets of the real profile's decoy. Null: it has none. */
  readonly registry: () => Promise<WalletRegistry | null>;
  readonly newCapture: (registry: WalletRegistry) => Pick<SeedCaptureService, 'captureAll'>;
  /** Those of the real profile. */
  readonly preferences: Pick<AppPreferences, 'getBool' | 'setBool'>;
  /** Also true while the profile changes. */
  readonly decoyLoaded: () => boolean;
  readonly clock: Pick<DeviceClock, 'now'>;
}

export interface DecoyBackupStatus {
  readonly switchedOn: boolean;
  /** A change waits for the next backup. */
  readonly pending: boolean;
  /** How many decoys of the backup aren't on this device. */
  readonly restorableCount: number;
}

/**
 * The phrases of decoy wallets travel in the backup of the real ones. Only the real profile can change anything here:
 * elsewhere nothing happens.
 */
export class DecoyBackup implements DecoySeeds {
  /** Called when the next backup has something to do. */
  onChanged: () => void = () => {};
  readonly #parts: DecoyBackupParts;
  readonly #file: DecoyBackupStateFile;
  readonly #turns = new Turns();

  constructor(parts: DecoyBackupParts) {
    this.#parts = parts;
    this.#file = new DecoyBackupStateFile(parts.files, parts.folder);
  }

  get switchedOn(): boolean {
    return this.#parts.preferences.getBool(switchKey) ?? true;
  }

  async plan(keysets: readonly AccountKeyset[]): Promise<DecoyPublishPlan> {
    const { coverage, decoyLoaded, outbox } = this.#parts;
    if (decoyLoaded()) {
      return emptyDecoyPlan;
    }
    const { purge, removals } = await this.#file.read();
    if (purge) {
      return { ...emptyDecoyPlan, purge };
    }
    // Others are left of a capture that the app's end broke off. Their decoys may have been deleted since.
    const covered = new Set((await coverage.all()).map(({ fingerprint }) => fingerprint));
    const entries = this.switchedOn ? (await outbox.openAllWith(keysets)).entries : [];
    const records = entries
      .filter((entry) => entry instanceof SeedRecord)
      .filter(({ fingerprint }) => covered.has(fingerprint) && !removals.has(fingerprint));
    return { records, removals, purge };
  }

  async hasPending(keysets: readonly AccountKeyset[]): Promise<boolean> {
    return !isEmptyPlan(await this.plan(keysets));
  }

  async captureMissing(keysets: readonly AccountKeyset[]): Promise<void> {
    const { clock, coverage, newCapture, registry } = this.#parts;
    if (!this.#isRunning) {
      return;
    }
    await dropUnopenableSeeds(this.#parts, keysets, clock.now());
    const decoys = await registry();
    const known = new Map((await coverage.all()).map((decoy) => [decoy.key, decoy]));
    const when = { isUserWaiting: false, nowMs: clock.now() };
    if (!decoys?.all.some(({ id }) => isCaptureDue(known.get(id), when))) {
      return;
    }
    try {
      const { size } = await newCapture(decoys).captureAll();
      if (size > 0) {
        AppLogger.i(`CloudBackup: sealed ${size} more wallet(s).`);
      }
    } catch (error) {
      AppLogger.w(`CloudBackup: capture did not finish (${errorType(error)}).`);
    }
  }

  async published(plan: DecoyPublishPlan, generationId: string, backup: DecoysInBackup): Promise<void> {
    const { clock, coverage, outbox } = this.#parts;
    const fingerprints = plan.records.map(({ fingerprint }) => fingerprint);
    for (const fingerprint of fingerprints) {
      await outbox.remove(SeedOutbox.entryIdFor(fingerprint));
    }
    await coverage.markPublished(fingerprints, generationId, clock.now());
    await this.#change(async () => {
      const state = await this.#file.read();
      const next = state.copyWith({
        removals: new Set([...state.removals].filter((fingerprint) => !plan.removals.has(fingerprint))),
        purge: state.purge && !plan.purge,
        inBackup: backup.held,
      });
      await this.#file.write(next);
      return this.#followBackup(backup, next);
    });
  }

  async sawBackup(backup: DecoysInBackup): Promise<void> {
    await this.#change(async () => {
      const state = await this.#file.read();
      const { held } = backup;
      if (
        held.size !== state.inBackup.size ||
        [...held].some((fingerprint) => !state.inBackup.has(fingerprint))
      ) {
        await this.#file.write(state.copyWith({ inBackup: held }));
      }
      return this.#followBackup(backup, state);
    });
  }

  /** These decoy wallets were deleted. */
  async remove(wallets: readonly Pick<WalletRecord, 'id'>[]): Promise<void> {
    const { coverage, decoyLoaded, outbox } = this.#parts;
    if (decoyLoaded()) {
      return;
    }
    await this.#change(async () => {
      const state = await this.#file.read();
      const removals = new Set(state.removals);
      for (const { id } of wallets) {
        const fingerprint = (await coverage.forWallet(id))?.fingerprint ?? null;
        await coverage.remove(id);
        if (fingerprint !== null) {
          await outbox.remove(SeedOutbox.entryIdFor(fingerprint));
          removals.add(fingerprint);
        }
      }
      if (removals.size === state.removals.size) {
        return false;
      }
      await this.#file.write(state.copyWith({ removals }));
      return true;
    });
  }

  /** Off: the next backup holds no decoys any more. */
  async setSwitchedOn(isOn: boolean): Promise<void> {
    const { decoyLoaded, preferences } = this.#parts;
    if (decoyLoaded()) {
      return;
    }
    await this.#change(async () => {
      await preferences.setBool(switchKey, isOn);
      const state = await this.#file.read();
      if (isOn) {
        await this.#file.write(state.copyWith({ purge: false }));
      } else {
        await this.#forgetSeeds();
        await this.#file.write(state.copyWith({ purge: true, removals: new Set() }));
      }
      return true;
    });
  }

  async status(): Promise<DecoyBackupStatus> {
    const { coverage, registry } = this.#parts;
    const { switchedOn } = this;
    if (!switchedOn) {
      return { switchedOn, pending: false, restorableCount: 0 };
    }
    const { inBackup, removals } = await this.#file.read();
    const states = new Map((await coverage.all()).map((decoy) => [decoy.key, decoy]));
    const isSettled = ({ id }: WalletRecord) => {
      const decoy = states.get(id);
      return decoy !== undefined && (decoy.state === 'published' || isRemovedByUser(decoy));
    };
    const isMissing = !((await registry())?.all ?? []).every(isSettled);
    const restorableCount = (await this.restorable(inBackup)).size;
    return { switchedOn, pending: isMissing || removals.size > 0, restorableCount };
  }

  /** Which of these decoys of a backup could be brought back. None, while it isn't known which of them are here. */
  async restorable(fingerprints: ReadonlySet<string>): Promise<ReadonlySet<string>> {
    const { coverage, registry } = this.#parts;
    const held = new Set<string>();
    for (const { id } of (await registry())?.all ?? []) {
      const fingerprint = (await coverage.forWallet(id))?.fingerprint ?? null;
      if (fingerprint === null) {
        return new Set();
      }
      held.add(fingerprint);
    }
    const { removals } = await this.#file.read();
    return new Set(
      [...fingerprints].filter((fingerprint) => !held.has(fingerprint) && !removals.has(fingerprint)),
    );
  }

  /** A decoy that came from the backup, and is in it. */
  noteRestored(decoy: Parameters<SeedCoverageStore['put']>[0]): Promise<void> {
    return this.#parts.coverage.put(decoy);
  }

  /** The backup is off, and keeps its decoys. One that is deleted until it is on again has to leave it then. */
  clearLocal(): Promise<void> {
    const { clock, coverage, outbox } = this.#parts;
    return this.#turns.take(async () => {
      await outbox.clear();
      await coverage.forgetEnrolment(clock.now());
      await this.#file.write((await this.#file.read()).copyWith({ inBackup: new Set() }));
    });
  }

  forgetEverything(): Promise<void> {
    return this.#turns.take(async () => {
      await this.#forgetSeeds();
      await this.#file.delete();
    });
  }

  get #isRunning(): boolean {
    return !this.#parts.decoyLoaded() && this.switchedOn;
  }

  /** `change` answers whether the next backup has something to do. */
  async #change(change: () => Promise<boolean>): Promise<void> {
    if (await this.#turns.take(change)) {
      this.onChanged();
    }
  }

  async #forgetSeeds(): Promise<void> {
    await this.#parts.outbox.clear();
    await this.#parts.coverage.clear();
  }

  /**
   * Decoys that were published and are in the backup no more are captured again, but for those whose phrase the user took
   * out of it. True when there are any.
   */
  async #followBackup({ held, removed }: DecoysInBackup, { removals }: DecoyBackupState): Promise<boolean> {
    const { clock, coverage } = this.#parts;
    if (!this.#isRunning) {
      return false;
    }
    let isAnyDue = false;
    const updatedAtMs = clock.now();
    for (const decoy of await coverage.all()) {
      const { fingerprint, state } = decoy;
      const isOut = fingerprint !== null && removed.has(fingerprint);
      if (fingerprint === null || removals.has(fingerprint)) {
        continue;
      }
      if (isOut && !isRemovedByUser(decoy)) {
        await coverage.put(decoy.copyWith({ state: 'skipped', reason: removedByUserReason, updatedAtMs }));
      } else if (!isOut && (isRemovedByUser(decoy) || (state === 'published' && !held.has(fingerprint)))) {
        // Its fingerprint stays known, for the case that it is deleted before.
        await coverage.put(decoy.copyWith({ state: 'notCaptured', updatedAtMs }));
        isAnyDue = true;
      }
    }
    return isAnyDue;
  }
}
