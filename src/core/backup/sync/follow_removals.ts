/*
 * Brings the coverage of the local wallets in line with what a backup payload holds and what it
 * marks as removed. Each wallet with a fingerprint is compared with both: a removed one is
 * skipped, one that is no longer removed is readmitted, and a published one whose phrase is
 * missing is set back to be captured. Wallets without a fingerprint stay as they are. The changes
 * are counted and logged at the end.
 */
import type { DeviceClock } from '#/platform/clock/device_clock';
import { AppLogger } from '../../utils/logger';
import type { BackupPayload } from '../format/backup_payload';
import { removedWalletsOf } from '../format/removed_wallets';
import { seedsSection } from '../format/sections/seeds_section';
import type { SeedCoverageStore } from '../seeds/seed_coverage_store';
import { SeedOutbox } from '../seeds/seed_outbox';
import { isRemovedByUser, removedByUserReason } from './wallet_backup_status';

interface RemovalTools {
  readonly coverage: SeedCoverageStore;
  readonly outbox: SeedOutbox;
  readonly clock: Pick<DeviceClock, 'now'>;
}

/**
 * Wallets that the user took out of the backup stay out of it here too, and those taken back come in again. So do those
 * whose phrase the backup has lost: another device may have gone on without having read all of it.
 */
export async function followRemovals(
  { clock, coverage, outbox }: RemovalTools,
  payload: BackupPayload,
  generationId: string,
): Promise<void> {
  const removed = removedWalletsOf(payload);
  const held = payload.sectionOrEmpty(seedsSection).records;
  const updatedAtMs = clock.now();
  let excluded = 0;
  let readmitted = 0;
  let lost = 0;
  for (const wallet of await coverage.all()) {
    const { fingerprint } = wallet;
    if (fingerprint !== null && removed.has(fingerprint)) {
      // Done even when the wallet is already marked as removed, so that no phrase still waiting in
      // the outbox gets into a later backup.
      await outbox.remove(SeedOutbox.entryIdFor(fingerprint));
      // Keeps repeated runs quiet: a wallet that is already excluded is neither written again nor
      // counted.
      if (!isRemovedByUser(wallet)) {
        await coverage.put(wallet.copyWith({ state: 'skipped', reason: removedByUserReason, updatedAtMs }));
        excluded += 1;
      }
    } else if (fingerprint !== null && isRemovedByUser(wallet)) {
      // If the backup holds the phrase again, the wallet counts as published with this generation.
      // If only the removal mark has gone, the phrase has to be captured anew.
      const isHeld = held.has(fingerprint);
      await coverage.put(
        wallet.copyWith(
          isHeld
            ? { state: 'published', publishedGenerationId: generationId, updatedAtMs }
            : { state: 'notCaptured', updatedAtMs },
        ),
      );
      readmitted += 1;
    } else if (fingerprint !== null && wallet.state === 'published' && !held.has(fingerprint)) {
      // Only `published` claims that the backup holds the phrase, so wallets in other states are
      // not touched when it is absent.
      await coverage.put(wallet.copyWith({ state: 'notCaptured', updatedAtMs }));
      lost += 1;
    }
  }
  if (excluded > 0) {
    AppLogger.i(`CloudBackup: ${excluded} local wallet(s) excluded — removed from the backup by the user.`);
  }
  if (readmitted > 0) {
    AppLogger.i(`CloudBackup: ${readmitted} local wallet(s) back in the backup.`);
  }
  if (lost > 0) {
    AppLogger.w(`CloudBackup: ${lost} local wallet(s) missing in the backup; they will be read again.`);
  }
}
