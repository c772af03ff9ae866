/*
 * Keeps the fingerprints of removed wallets, each with the time of its removal. A live record
 * means that the wallet is removed. To let one back in, `readmitting` puts a tombstone with null
 * data in its place, and `adding` can later replace that with a live record again. Both return the
 * very set they got when there is nothing to change.
 */
import { BackupRecord } from '../records/backup_record';
import type { RecordSet } from '../records/record_set';
import type { RecordVersion } from '../records/record_version';
import { isV1Fingerprint } from '../seeds/wallet_fingerprint';
import { SectionCodec } from './section_codec';

/** Wallets that the user took out of the backup for good. A tombstone stands for one that came back. */
class RemovedSeedsSectionCodec extends SectionCodec {
  constructor() {
    super('removed_seeds', {
      fields: ['removedAtMs'],
      check(wallet) {
        // No field names the wallet, so the id itself has to be the fingerprint.
        if (!isV1Fingerprint(wallet.id)) {
          wallet.refuse('record id must be a wallet fingerprint');
        }
        if (!wallet.isCount('removedAtMs')) {
          wallet.refuse('removedAtMs must be a non-negative integer');
        }
      },
    });
  }

  fingerprints(set: RecordSet): ReadonlySet<string> {
    return new Set(set.live.map(({ id }) => id));
  }

  /** The first removal stands. */
  adding(set: RecordSet, fingerprint: string, version: RecordVersion, removedAtMs: number): RecordSet {
    // A live record keeps its time and version. An unknown wallet has no record and a readmitted
    // one has null data, so both get a new record.
    return set.records.get(fingerprint)?.data
      ? set
      : set.with([new BackupRecord(fingerprint, version, { removedAtMs })]);
  }

  readmitting(set: RecordSet, fingerprints: ReadonlySet<string>, version: RecordVersion): RecordSet {
    // Only live records need a tombstone: unknown wallets and those already readmitted are
    // skipped.
    const removed = [...fingerprints].filter((fingerprint) => set.records.get(fingerprint)?.data);
    return removed.length === 0
      ? set
      : set.with(removed.map((fingerprint) => new BackupRecord(fingerprint, version, null)));
  }
}

export const removedSeedsSection = new RemovedSeedsSectionCodec();
