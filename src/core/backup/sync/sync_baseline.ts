import { letPageDraw } from '#/toolkit/let_page_draw';
import { Value } from '#/toolkit/value';
import { isJsonObject, type JsonObject } from '../../utils/json_object';
import { JsonRecord } from '../../utils/json_record';
import { BackupCrypto } from '../format/backup_crypto';
import { canonicalJsonBytes } from '../format/json/canonical_json';
import type { BackupRecord } from '../format/records/backup_record';
import type { RecordSet } from '../format/records/record_set';
import type { RecordVersion } from '../format/records/record_version';
import { textMapIn } from './texts_in_json';

/** By their ids. Behind a space follows the lamport of the record's version, where it is known. */
export type RecordDigests = ReadonlyMap<string, string>;

interface SyncBaselineFields {
  /** The generation whose records were applied here last. */
  readonly generationId: string | null;
  /** That of the generation, where it matters. */
  readonly lamport: number | null;
  readonly sections: ReadonlyMap<string, RecordDigests>;
  /** Whether no record stands here that this device refused. */
  readonly listsOnlyApplied: boolean;
  /** The wallets of this device, by their fingerprints. */
  readonly walletIds: ReadonlyMap<string, string>;
}

/**
 * What this device and the backup last agreed on, as the digest of each record. What still equals it was not changed
 * here; what is missing here but stands in it was deleted here.
 */
export class SyncBaseline extends Value<SyncBaselineFields> {
  static readonly empty = new SyncBaseline({ generationId: null, sections: new Map() });

  constructor(fields: Pick<SyncBaselineFields, 'generationId' | 'sections'> & Partial<SyncBaselineFields>) {
    super({ lamport: null, listsOnlyApplied: true, walletIds: new Map(), ...fields });
  }

  /** Throws a `FormatException` for anything but what `toJson` made. */
  static fromJson(json: unknown): SyncBaseline {
    const record = new JsonRecord(json);
    const { listsOnlyApplied, sections, walletIds } = json as JsonObject;
    const read = isJsonObject(sections)
      ? Object.entries(sections).filter(([, set]) => isJsonObject(set))
      : [];
    return new SyncBaseline({
      generationId: record.textOrNull('generationId'),
      lamport: record.integerOrNull('lamport'),
      sections: new Map(read.map(([name, set]) => [name, textMapIn(set)])),
      listsOnlyApplied: listsOnlyApplied === true,
      walletIds: textMapIn(walletIds),
    });
  }

  /** Of a record's data. Null: a deleted one. */
  static digestOf(data: JsonObject | null, version?: RecordVersion): string {
    const digest = data ? BackupCrypto.sha256Hex(canonicalJsonBytes(data)) : 'tombstone';
    return version ? `${digest} ${version.lamport}` : digest;
  }

  /** Of all records, also the deleted ones. */
  static async digestsOf({ records }: RecordSet): Promise<RecordDigests> {
    const digests = new Map<string, string>();
    for (const [id, { data }] of records) {
      digests.set(id, SyncBaseline.digestOf(data));
      await letPageDraw();
    }
    return digests;
  }

  /**
   * Whether the record is what it was. Never for one that the baseline doesn't know. It hashes the data: let the page draw
   * between many of them.
   */
  sawUnchanged(section: string, recordId: string, data: JsonObject | null): boolean {
    const [digest] = knownOf(this.sections.get(section), recordId);
    return digest !== undefined && digest === SyncBaseline.digestOf(data);
  }

  /** Whether both agreed on something newer than this record: the backup that held it is lost. */
  sawNewer(section: string, { id, version }: BackupRecord): boolean {
    const [, lamport] = knownOf(this.sections.get(section), id);
    return lamport !== undefined && Number(lamport) > version.lamport;
  }

  /** The same, for a record that this device is known to have held: only such a one can have been deleted here. */
  heldUnchanged(section: string, recordId: string, data: JsonObject | null): boolean {
    return this.listsOnlyApplied && this.sawUnchanged(section, recordId, data);
  }

  /** For sections whose data this device has lost: nothing in them counts as deleted here, and all comes back. */
  without(names: ReadonlySet<string>): SyncBaseline {
    return this.copyWith({ sections: new Map([...this.sections].filter(([name]) => !names.has(name))) });
  }

  toJson(): JsonObject {
    const { generationId, lamport, listsOnlyApplied, walletIds } = this;
    const sections = [...this.sections].map(
      ([name, digests]) => [name, Object.fromEntries(digests)] as const,
    );
    return {
      generationId,
      lamport,
      sections: Object.fromEntries(sections),
      listsOnlyApplied,
      walletIds: Object.fromEntries(walletIds),
    };
  }
}

/** The digest and the lamport of a record. */
function knownOf(digests: RecordDigests | undefined, recordId: string): readonly string[] {
  return digests?.get(recordId)?.split(' ') ?? [];
}
