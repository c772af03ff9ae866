import { AppLogger } from '../../utils/logger';
import type { AccountKeyset } from '../format/account_keyset';
import { SeedRecord } from '../format/seeds/seed_record';
import type { SeedCoverageStore } from './seed_coverage_store';
import type { SeedOutbox } from './seed_outbox';

interface SealedSeeds {
  readonly outbox: SeedOutbox;
  readonly coverage: SeedCoverageStore;
}

/**
 * Deletes sealed phrases that nothing opens any more: the file is damaged, or its keyset was thrown away. Their wallets,
 * and those whose file has gone, count as never captured, or they would be called backed up for ever.
 */
export async function dropUnopenableSeeds(
  { coverage, outbox }: SealedSeeds,
  keysets: readonly AccountKeyset[],
  nowMs: number,
): Promise<void> {
  const { entries, unopenable } = await outbox.openAllWith(keysets);
  for (const entryId of unopenable) {
    await outbox.remove(entryId);
  }
  // What a later version has sealed stays, but this one can't publish it.
  const sealed = new Set(
    entries.filter((entry) => entry instanceof SeedRecord).map((entry) => entry.fingerprint),
  );
  for (const wallet of await coverage.all()) {
    if (wallet.state === 'captured' && !sealed.has(wallet.fingerprint ?? '')) {
      AppLogger.w(`CloudBackup: the sealed phrase of "${wallet.key}" is lost; it will be read again.`);
      await coverage.put(wallet.copyWith({ state: 'notCaptured', updatedAtMs: nowMs }));
    }
  }
}
