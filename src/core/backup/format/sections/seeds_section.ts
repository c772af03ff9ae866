import type { JsonObject } from '../../../utils/json_object';
import { SeedRecordException } from '../backup_exceptions';
import { BackupRecord } from '../records/backup_record';
import type { RecordSet } from '../records/record_set';
import type { RecordVersion } from '../records/record_version';
import { decodeSeedEntry, type SeedEntry } from '../seeds/decode_seed_entry';
import type { SeedRecord } from '../seeds/seed_record';
import { SectionCodec } from './section_codec';

const none: ReadonlySet<string> = new Set();

/** Phrases, each under the fingerprint of its wallet. */
class SeedEntriesCodec extends SectionCodec {
  constructor(name: string) {
    super(name, {
      fields: null,
      check(record) {
        try {
          if (decodeSeedEntry(record.data).fingerprint !== record.id) {
            record.refuse('record id must equal the fingerprint');
          }
        } catch (error) {
          throw error instanceof SeedRecordException ? record.refuse(error.message) : error;
        }
      },
    });
  }

  entries(set: RecordSet): SeedEntry[] {
    return set.live.map(({ data }) => decodeSeedEntry(data));
  }

  /** What is there and what comes, but for the dropped ones. */
  protected with(
    set: RecordSet,
    records: readonly SeedRecord[],
    dropped: ReadonlySet<string>,
  ): ReadonlyMap<string, JsonObject> {
    const held = set.live.map(({ id, data }) => [id, data] as const);
    const added = records.map((record) => [record.fingerprint, record.toJson()] as const);
    return new Map([...held, ...added].filter(([fingerprint]) => !dropped.has(fingerprint)));
  }
}

/** The phrases of the user's wallets. None of them ever leaves it by itself, and a removed one leaves no trace. */
class SeedsSectionCodec extends SeedEntriesCodec {
  override readonly required = true;

  constructor() {
    super('seeds');
  }

  override encode(set: RecordSet): Uint8Array {
    if (set.tombstones.length > 0) {
      throw new RangeError('seeds section must not contain tombstones; archive instead');
    }
    return super.encode(set);
  }

  advance(
    set: RecordSet,
    captured: readonly SeedRecord[],
    version: RecordVersion,
    { removed = none }: { readonly removed?: ReadonlySet<string> } = {},
  ): RecordSet {
    return set.advance(this.with(set, captured, removed), version).filter(({ id }) => !removed.has(id));
  }
}

interface DecoyChanges {
  readonly records: readonly SeedRecord[];
  /** Fingerprints. */
  readonly removals: ReadonlySet<string>;
  /** Takes all away, whatever else is said. */
  readonly purge: boolean;
}

/** The phrases of decoy wallets. */
class DecoySeedsSectionCodec extends SeedEntriesCodec {
  constructor() {
    super('decoy_seeds');
  }

  advance(set: RecordSet, { records, removals, purge }: DecoyChanges, version: RecordVersion): RecordSet {
    const next = set.advance(purge ? new Map() : this.with(set, records, removals), version);
    // Also of those that aren't in there: a backup that hasn't arrived here yet may hold them.
    return next.with([...removals].map((fingerprint) => new BackupRecord(fingerprint, version, null)));
  }
}

export const seedsSection = new SeedsSectionCodec();
export const decoySeedsSection = new DecoySeedsSectionCodec();
