/*
 * Lets the duress mode show its part of the cloud backup, switch it on or off, and bring back
 * decoys that are missing on the device. Its methods check for a real session first, and outside
 * one they answer null or 0 or do nothing. A restore goes from the plan's seeds through the filter
 * of the decoy records to the duress service, and what that returns is then recorded as published.
 */
import type { DecoyBackup } from '#/core/backup/decoys/decoy_backup';
import type { SeedRecord } from '#/core/backup/format/seeds/seed_record';
import type { RestorePlan } from '#/core/backup/restore/restore_plan';
import { SeedCoverage } from '#/core/backup/seeds/seed_coverage';
import type { CloudBackupService } from '#/core/backup/sync/cloud_backup_service';
import { CoinType } from '#/core/coins/coin_type';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { DecoyBackupGateway, DecoyBackupView } from '../domain/decoy_backup_gateway';
import { DecoyRestoreSpec } from '../domain/decoy_restore_spec';
import type { DuressService } from '../domain/duress_service';

interface GatewayParts {
  readonly service: Pick<CloudBackupService, 'planRestore' | 'status'>;
  readonly decoys: Pick<DecoyBackup, 'noteRestored' | 'restorable' | 'setSwitchedOn' | 'status'>;
  readonly duress: Pick<DuressService, 'restoreDecoys'>;
  /** False also while the profile changes. */
  readonly isRealSession: () => boolean;
  readonly clock: Pick<DeviceClock, 'now'>;
}

/** What the duress mode does with the cloud backup. */
export class CloudDecoyBackupGateway implements DecoyBackupGateway {
  readonly #parts: GatewayParts;

  constructor(parts: GatewayParts) {
    this.#parts = parts;
  }

  /**
   * Null stands both for a session that isn't real and for a backup that is off or has no
   * provider, so a caller can't tell these apart.
   */
  async view(): Promise<DecoyBackupView | null> {
    const { decoys, isRealSession, service } = this.#parts;
    if (!isRealSession()) {
      return null;
    }
    const { enabled, provider } = await service.status();
    if (!enabled || provider === null) {
      return null;
    }
    const { pending, restorableCount: restorable, switchedOn } = await decoys.status();
    return { provider, switchedOn, pending, restorable };
  }

  /** The backup hears of it from the decoys. */
  async setSwitchedOn(isOn: boolean): Promise<void> {
    const { decoys, isRealSession } = this.#parts;
    if (isRealSession()) {
      await decoys.setSwitchedOn(isOn);
    }
  }

  /**
   * The plan is read just in a real session. `restoreFrom` checks again, as the profile may have
   * changed while the plan was being read.
   */
  async restoreMissing(): Promise<number> {
    const { isRealSession, service } = this.#parts;
    return isRealSession() ? this.restoreFrom(await service.planRestore()) : 0;
  }

  /** The same for a backup that was read already. */
  async restoreFrom({ branches, decoySeeds }: RestorePlan): Promise<number> {
    const { clock, decoys, duress, isRealSession } = this.#parts;
    if (!isRealSession()) {
      return 0;
    }
    // The decoy records decide which fingerprints may come back. If the plan holds two seeds and
    // one is restorable, one spec goes on to the duress service.
    const restorable = await decoys.restorable(new Set(decoySeeds.map(({ fingerprint }) => fingerprint)));
    const seeds = decoySeeds.filter(({ fingerprint }) => restorable.has(fingerprint));
    if (seeds.length === 0) {
      return 0;
    }
    // May return fewer wallets than it was given, so the loop and the count go by the result and
    // not by the seeds.
    const restored = await duress.restoreDecoys(seeds.map(specOf));
    for (const { spec, walletId } of restored) {
      // Caught for each wallet, so one failed record doesn't keep the others from being noted. The
      // wallet exists by then and still counts in the result.
      try {
        await decoys.noteRestored(
          new SeedCoverage({
            key: walletId,
            coin: spec.coin.name,
            state: 'published',
            fingerprint: spec.fingerprint,
            updatedAtMs: clock.now(),
            publishedGenerationId: branches[0]?.header.generationId ?? '',
          }),
        );
      } catch (error) {
        AppLogger.w(`Duress: backup state not recorded (${errorType(error)}).`);
      }
    }
    return restored.length;
  }
}

/**
 * Turns a backup record into what the duress service restores from. The record names its coin by
 * key, which is looked up in `CoinType`; the fingerprint goes along so that the restored wallet
 * can be matched to its backup entry afterwards.
 */
function specOf(record: SeedRecord): DecoyRestoreSpec {
  const { coin, createdAtMs, derivation, displayName, expectedAddress, fingerprint } = record;
  const { nameSetByUser, restoreHeight, secret } = record;
  return new DecoyRestoreSpec({
    coin: CoinType[coin],
    seed: secret.seed,
    passphrase: secret.passphrase,
    displayName,
    nameSetByUser,
    createdAt: createdAtMs,
    expectedAddress,
    restoreHeight,
    derivation,
    fingerprint,
  });
}
